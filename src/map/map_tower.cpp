// Climbing the endless tower: from one floor's door to the next floor, to its top, and perhaps on from the bottom.
#include "app/popup_manager.h"
#include "app/question_popup.h"
#include "core/current_run.h"
#include "core/run_mode_records.h"
#include "core/save_manager.h"
#include "map/map.h"
#include "modes/tower_map_popup.h"
#include "zones/tower_manager.h"
#include "zones/tower_map_definition.h"
#include "zones/zone_definition.h"

// On some floors, once: it is owed from then on.
void Map::OfferFloorCurse() {
    auto* tower = TowerManager::SelectedTowerState();
    auto& floors = TowerManager::Instance()->allFloorTowerMapDefinitions;
    int floor = tower ? tower->CurrentFloor - 1 : -1;
    if (floor < 0 || floor >= int(floors.size()) || !floors[size_t(floor)]->modifierFloor) return;
    auto& offered = tower->AcknowledgedNodifiersFloors;
    if (std::find(offered.begin(), offered.end(), floor) != offered.end()) return;
    offered.push_back(floor);
    auto& game = Game();
    auto& record = Record();
    if (record.PendingModifiersToSelect.empty())
        record.PendingModifiersToSelect = TowerManager::Instance()->GetCurrentFloorModifiers({});
    record.PendingNoCursesToSelect = record.PendingModifiersToSelect.empty();
    game.SavePlayerState();
    game.saveManager->SaveGameState();
}

// Its door has been opened, and what comes next is still to be chosen.
bool Map::HasLeftFloor() const {
    auto* tower = TowerManager::SelectedTowerState();
    return currentMap->isTower && tower && tower->Initialized && Record().mapData.tilesData.empty();
}

void Map::ClimbOn() {
    Game().SavePlayerState(); // he stands at the door, whatever becomes of the choice
    auto* tower = TowerManager::SelectedTowerState();
    auto& manager = *TowerManager::Instance();
    if (!tower || tower->CurrentFloor >= int(manager.allFloorTowerMapDefinitions.size())) {
        StartTask(ReachTheTop());
        return;
    }
    auto* popup = PopupManager::Instance()->OpenPopup<TowerMapPopup>("TowerMapPopup");
    if (tower->Initialized) return popup->Load(tower->MapSeed);
    tower->MapSeed = popup->GenerateNewMap();
    tower->Initialized = true;
    Game().saveManager->SaveGameState();
}

// Who has climbed the hardest tower may begin anew, against stronger enemies and without gold.
Task<> Map::ReachTheTop() {
    auto& zone = TowerManager::Instance()->CurrentTowerZone();
    auto& hardest = TowerManager::Instance()->allTowerZonesByDifficulty.back();
    auto* tower = TowerManager::SelectedTowerState();
    std::vector<TextArgument> facts{tower ? tower->TotalResets : 0, Hero().Gold};
    bool goesOn = zone.zoneName == hardest->zoneName;
    if (goesOn) goesOn = co_await Ask("EndlessRunPopup", facts);
    if (!goesOn) {
        Game().FinishRun(true);
        co_return;
    }
    Hero().Gold = 0;
    TowerManager::Instance()->AddAResetToTheCurrentTower();
    ClimbOn();
}
