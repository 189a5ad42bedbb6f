// Animals that live where they can be tamed, once there is a house for them.
#include "battle/combatants/pet_scriptable.h"
#include "core/account.h"
#include "engine/draw/sprite_renderer.h"
#include "events/map_event_asset.h"

namespace {

// On a run that is the same for all nobody meets more than others.
bool ArePetsAbout() {
    auto& hero = Game().CurrentPlayerState();
    return TownHall().isPetHouseUnlocked() && !(hero && hero->Rules().sameForEverybody);
}

// On the story map.
class HasToTurnOnIfPetCanBeUnlock : public Component {
    REFLECT_TYPE(HasToTurnOnIfPetCanBeUnlock, Component, petScriptable)

    Shared<PetScriptable> petScriptable;

    void Awake() override { Need<SpriteRenderer>().sprite = petScriptable->icon; }
    void Start() override {
        bool isTamed = std::ranges::count(Account().PetsState.AllUnlockedPetsIDs, petScriptable->id) > 0;
        if (isTamed || !ArePetsAbout()) GetObject().SetActive(false);
    }
};

// Hurt, on a run's map. One on a map is enough to carry.
class PetTameMapEventAsset : public MapEventAsset {
    REFLECT_TYPE(PetTameMapEventAsset, MapEventAsset)

    bool Unlocked() const override { return ArePetsAbout(); }
    bool InMapRequirementCheck(const std::vector<Shared<MapEventAsset>>& currentEvents) const override {
        return std::none_of(currentEvents.begin(), currentEvents.end(),
                            [](auto& event) { return dynamic_cast<const PetTameMapEventAsset*>(event.get()); });
    }
};

} // namespace
