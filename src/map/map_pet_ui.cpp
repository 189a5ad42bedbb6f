#include "map/map_pet_ui.h"

#include "city/pet_scriptable.h"
#include "core/asset_data_manager.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "core/player_state.h"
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

void MapPetUI::RefreshPetView() {
    petUIContainer->SetActive(false);
    auto& game = *GameManager::Instance();
    if (!game.playerState || !game.CurrentGameState()->TownHallUpgrades.isPetHouseUnlocked()) return;
    auto& pets = AssetDataManager::Instance()->AllPetsByItemID();
    auto& items = *game.playerState->currentInventory;
    for (auto& item : items.itemData) {
        auto pet = pets.find(item.id);
        if (pet == pets.end()) continue;
        PetItemData memory;
        if (auto state = items.FindState(item.slot)) FromSaveText(state->metadata, memory);
        playerPetUIView->sprite = SpriteRef("pet-" + pet->second->deravName);
        petUIContainer->SetActive(!memory.IsDead);
        return;
    }
}

void MapPetUI::OnPetTappedHandler() {
    auto* inventory = MapInventory::Instance();
    if (!inventory) return;
    inventory->RefreshInventory(); // it may have been closed since the pet came
    for (auto& [passive, item] : inventory->mainInventory->GetActiveAllyItems())
        if (auto* pet = dynamic_cast<ItemSummonPetPassive*>(passive)) return pet->OnInfoTapped();
}
