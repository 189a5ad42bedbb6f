// The pet that walks over the run map at the hero's side.
#include "battle/combatants/pet_scriptable.h"
#include "core/account.h"
#include "core/game_events.h"
#include "engine/draw/sprite_renderer.h"
#include "map/map.h"
#include "map/map_pet_ui.h"
#include "map/npc_map_character_view.h"

namespace {

// Keeps one pet figure as a child of this object and looks again whenever the run's state changes,
// as another pet may come along or none.
class PlayerMapPetHandler : public Component {
    REFLECT_TYPE(PlayerMapPetHandler, Component, defaultPet)

    void Start() override {
        if (auto* map = Map::Instance())
            map->GameEventSystem.AddEventListener<OnStateModificatedEvent>(this, &PlayerMapPetHandler::SetupPet);
        if (TownHall().isPetHouseUnlocked()) SetupPet();
    }

private:
    void SetupPet() {
        auto pet = MapPetUI::PetAlong();
        // LoadBaseView gave the figure this name. The same pet keeps its figure, so a change of
        // state that has nothing to do with it doesn't start its animation anew.
        if (pet && CurrentMapPet && CurrentMapPet->GetObject().name == pet->deravName) return;
        ClearCurrentPet();
        if (!pet) return;
        TemplateRef own{"DeravViews/CharactersMapViews/" + pet->deravName};
        auto* figure = (Object::HasTemplate(own.path) ? own : defaultPet).Instantiate(&GetObject());
        // Must come before LoadBaseView, which gives parts still without a sprite an enemy's
        // picture. For the same reason a pet's template needs an NPCMapCharacterView.
        for (auto* part : figure->GetAllInChildren<SpriteRenderer>(true))
            if (!part->sprite) part->sprite = SpriteRef("pet-" + pet->deravName);
        CurrentMapPet = figure->Get<NPCMapCharacterView>();
        CurrentMapPet->LoadBaseView(pet->deravName);
    }
    void ClearCurrentPet() {
        if (CurrentMapPet) CurrentMapPet->GetObject().Destroy();
        CurrentMapPet = nullptr;
    }

    TemplateRef defaultPet; // for who needs no more than a picture
    Ref<NPCMapCharacterView> CurrentMapPet;
};

} // namespace
