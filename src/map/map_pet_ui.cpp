#include "map/map_pet_ui.h"

#include "battle/combatants/pet_scriptable.h"
#include "core/account.h"
#include "core/asset_data_manager.h"
#include "core/current_run.h"
#include "core/game_events.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "items/backpack_inventory.h"
#include "items/item_data.h"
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

std::shared_ptr<const PetScriptable> MapPetUI::PetAlong() {
    if (!Game().playerState) return nullptr;
    auto& pets = AssetDataManager::Instance()->AllPetsByItemID();
    auto& items = *Hero().currentInventory;
    for (auto& item : items.itemData) {
        auto pet = pets.find(item.id);
        if (pet == pets.end()) continue;
        PetItemData memory;
        if (auto state = items.FindState(item.slot)) FromSaveText(state->metadata, memory);
        if (memory.IsDead) return nullptr;
        return pet->second;
    }
    return nullptr;
}

void MapPetUI::RefreshPetView() {
    bool hasHouse = TownHall().isPetHouseUnlocked();
    auto pet = hasHouse ? PetAlong() : nullptr;
    petUIContainer->SetActive(!!pet);
    if (pet) playerPetUIView->sprite = SpriteRef("pet-" + pet->deravName);
}

void MapPetUI::OnPetTappedHandler() {
    auto* inventory = MapInventory::Instance();
    if (!inventory) return;
    for (auto& [passive, item] : inventory->mainInventory->GetActiveAllyItems())
        if (auto* pet = dynamic_cast<ItemSummonPetPassive*>(passive)) return pet->OnInfoTapped();
}
