/*
 * Shows the pet that is along and opens the info of its card on a tap. The view is refreshed at
 * the start and, where there is a Map, whenever OnStateModificatedEvent comes. Picture and tap
 * both look the card up anew, so no pet is kept here that could be out of date.
 */
#include "map/map_pet_ui.h"

#include "battle/combatants/pet_scriptable.h"
#include "core/account.h"
#include "core/game_events.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "items/backpack_inventory.h"
#include "items/item.h"
#include "items/item_passive.h"
#include "items/map_inventory.h"
#include "map/map.h"

REFLECTION_TYPE(MapPetUI, Component, petUIContainer, playerPetUIView, petInfoButton)

void MapPetUI::Start() {
    petInfoButton->OnClick.Add(this, &MapPetUI::OnPetTappedHandler);
    if (auto* map = Map::Instance())
        map->GameEventSystem.AddEventListener<OnStateModificatedEvent>(this, &MapPetUI::RefreshPetView);
    RefreshPetView();
}

// Among those who would fight: helpers whose cards lie before its own may have taken its place.
static ItemSummonPetPassive* CardOfPetAlong() {
    auto* cards = MapInventory::Instance();
    if (!cards) return nullptr;
    // The first pet in the list decides: if it is dead the answer is none, even if another pet
    // follows.
    for (auto& [passive, card] : cards->mainInventory->GetActiveAllyItems()) {
        auto* pet = dynamic_cast<ItemSummonPetPassive*>(passive);
        if (!pet) continue;
        PetItemData memory;
        FromSaveText(card->persistanData().metadata, memory);
        return memory.IsDead ? nullptr : pet;
    }
    return nullptr;
}

Shared<PetScriptable> MapPetUI::PetAlong() {
    auto* card = CardOfPetAlong();
    return card ? card->Pet() : nullptr;
}

void MapPetUI::RefreshPetView() {
    bool hasHouse = TownHall().isPetHouseUnlocked();
    // Without the pet house the corner stays hidden, whatever cards the hero carries.
    auto pet = hasHouse ? PetAlong() : nullptr;
    petUIContainer->SetActive(!!pet);
    if (pet) playerPetUIView->sprite = SpriteRef("pet-" + pet->deravName);
}

void MapPetUI::OnPetTappedHandler() {
    if (auto* card = CardOfPetAlong()) card->OnInfoTapped();
}
