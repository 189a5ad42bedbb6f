/*
 * Shows the map of a climb and takes the hero from node to node. Setup turns a plan into floors
 * and nodes, and ShowClimb lays the saved tower state over them. A tap walks the icon to its node,
 * closes the popup and lets LoadNextLevel take the damage, advance and save the climb and change
 * the scene. CurrentFloor equals the number of visited nodes, so it is at once the index of the
 * floor to choose from and one more than that of the floor where the hero stands.
 */
#include "modes/tower_map_popup.h"

#include <set>

#include "app/popups_overlays_handler.h"
#include "app/scene_transition_manager.h"
#include "core/current_run.h"
#include "core/game_events.h"
#include "core/live_scene.h"
#include "core/quest_events.h"
#include "core/run_mode_records.h"
#include "core/save_manager.h"
#include "engine/date.h"
#include "engine/motion/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/pointer_system.h"
#include "engine/ui/scroll_view.h"
#include "map/map.h"
#include "modes/tower_map_views.h"
#include "perks/modifiers/modifier.h"
#include "tutorials/tutorial_manager.h"
#include "zones/tower_manager.h"
#include "zones/tower_map_definition.h"

REFLECTION_TYPE(TowerMapPopup, BasePopUp, floorTemplate, towerMapNodeTemplate, towerBossMapNodeTemplate, floorContainer,
                connectionsContainer, nodesContainer, scrollRect, outSideTower, playerIcon, eliteRemoveCurseLabel,
                legendContainer, legendButton)

static constexpr float heightOfFloor = 170, firstPlace = 160, betweenPlaces = 152, middle = 540;

static TowerState& Tower() { return *TowerManager::SelectedTowerState(); }

void TowerMapPopup::Awake() {
    BasePopUp::Awake();
    legendButton->OnClick.Add(this, &TowerMapPopup::OpenCloseLegend);
    legendContainer->GetTransform().SetLocalScale(0);
    eliteRemoveCurseLabel->SetActive(TowerManager::Instance()->CurrentTowerZone().EliteRemoveCurses);
}

void TowerMapPopup::ShowLegend(bool shown) {
    legendOn = shown;
    Tween::Scale(legendContainer, legendOn ? 1 : 0, 0.2f);
}

void TowerMapPopup::Close() {
    if (auto* overlays = PopupsOverlaysHandler::Instance()) {
        overlays->HideCharacterInfoOverlay();
        overlays->HideUserBackpackOverlay();
        overlays->HidePlayerSettingsOverlay();
    }
    BasePopUp::Close();
}

// ---- The map

int TowerMapPopup::GenerateNewMap() {
    int seed = int(Calendar::Now().time_since_epoch().count());
    Setup(seed);
    auto& tower = Tower();
    // The hero stands on the entrance, node 0 of floor 0, and chooses from floor 1. ShowClimb
    // reads both fields, so they are set before it.
    tower.CurrentFloor = 1;
    tower.VisitedNodes = {0};
    ShowClimb();
    TutorialManager::Introduce(TutorialType::Tower_Revamp_Step_1);
    return seed;
}

void TowerMapPopup::Load(int seed) {
    Setup(seed);
    // ShowClimb dereferences the node where the hero stands, so a bad position must be reset
    // before it.
    if (!IsPlayerPositionValid()) ResetTowerState();
    ShowClimb();
}

void TowerMapPopup::Setup(int seed) {
    auto plan = TowerMapPlan(seed);
    // All floors must stand before they are linked, as the ways point to nodes one floor up.
    for (auto& floor : plan.floors) MakeFloor(floor);
    for (size_t i = 0; i + 1 < plan.floors.size(); i++)
        for (auto* node : allFloors[i]->allNodes) {
            if (!node) continue;
            auto& next = plan.floors[i][size_t(node->index)].nextNodes;
            // The set joins steps that two paths share: 2, 1, 2 gives one way each to 1 and 2. No
            // node reached this way is hidden, so none is null.
            for (int index : std::set(next.begin(), next.end()))
                node->nextNodes.push_back(allFloors[i + 1]->allNodes[size_t(index)]);
        }
}

void TowerMapPopup::MakeFloor(const TowerMapPlan::Floor& plan) {
    auto number = allFloors.size();
    auto* floor = allFloors.emplace_back(floorTemplate.Instantiate<TowerMapFloor>(floorContainer.Get()));
    float height = (float(number) + 0.5f) * heightOfFloor;
    floor->GetObject().name = "Floor" + std::to_string(number + 1);
    floor->GetObject().GetRect()->SetAnchoredPosition({0, height});
    for (size_t i = 0; i < plan.size(); i++) {
        // A hidden node leaves null in its place, so positions here match the plan's and the saved
        // VisitedNodes.
        floor->allNodes.push_back(nullptr);
        if (plan[i].hidden) continue;
        bool isBoss = plan[i].NodeType == TowerNodeType::Boss;
        auto* made = (isBoss ? towerBossMapNodeTemplate : towerMapNodeTemplate).Instantiate(nodesContainer.Get());
        made->name = floor->GetObject().name + "Node" + std::to_string(i + 1);
        // Several nodes stand at 160, 312, 464 and so on; a single one stands in the middle.
        made->GetRect()->SetAnchoredPosition(
            {plan.size() > 1 ? firstPlace + betweenPlaces * float(i) : middle, height});
        auto* node = floor->allNodes.back() = made->Get<TowerMapNode>();
        node->Setup(int(i), plan[i], Hero().HasUnknownModifier());
        node->OnTapped.Add(this, &TowerMapPopup::OnNodeTapped);
    }
    bool hasCurse = TowerManager::Instance()->allFloorTowerMapDefinitions[number]->modifierFloor;
    floor->Setup(int(number) + 1, hasCurse);
    if (!hasCurse) floor->SetupProxyViews(firstPlace, betweenPlaces);
}

TowerMapNode* TowerMapPopup::NodeAt(int floor, int index) const {
    if (floor < 0 || floor >= int(allFloors.size())) return nullptr;
    auto& nodes = allFloors[size_t(floor)]->allNodes;
    return index < 0 || index >= int(nodes.size()) ? nullptr : nodes[size_t(index)];
}

// ---- The climb

// After the game's data have changed a champion may stand where no way leads on.
bool TowerMapPopup::IsPlayerPositionValid() const {
    auto& visited = Tower().VisitedNodes;
    // With visited nodes 0, 2, 3 the floor must be 3 and the hero on node 3 of floor 2. Earlier
    // steps aren't checked; the boss fails the last test, having no way on.
    if (visited.empty() || Tower().CurrentFloor != int(visited.size())) return false;
    auto* stands = NodeAt(Tower().CurrentFloor - 1, visited.back());
    return stands && !stands->nextNodes.empty();
}

void TowerMapPopup::ResetTowerState() {
    auto& hero = Hero();
    // The same map begins again from the entrance: the seed stays, while curses, gold and progress
    // go and health is filled up.
    hero.ReplaceModifiers({});
    hero.Gold = 0;
    hero.baseStats.CurrentHP = hero.baseStats.MaxHP();
    Record().lastPopupOpened.reset();
    Record().mapLevel = 0;
    auto& tower = Tower();
    tower.AcknowledgedNodifiersFloors.clear();
    tower.CurrentFloor = 1;
    tower.VisitedNodes = {0};
    Game().SavePlayerState();
    Game().saveManager->SaveGameState();
}

void TowerMapPopup::ShowClimb() {
    auto& tower = Tower();
    for (size_t i = 0; i < tower.VisitedNodes.size(); i++)
        if (NodeAt(int(i), tower.VisitedNodes[i])) allFloors[i]->MarkAsVisited(tower.VisitedNodes[i]);
    auto& stands = *NodeAt(tower.CurrentFloor - 1, tower.VisitedNodes.back());
    allFloors[size_t(tower.CurrentFloor)]->MarkAsCurrentFloor(stands);
    for (auto* floor : allFloors)
        for (auto* node : floor->allNodes)
            if (node) node->GenerateConnections(*connectionsContainer);
    playerIcon->Setup(Record().Class);
    playerIcon->MoveTo(stands, 0);
    stands.ShowIcon(false);

    if (auto* overlays = PopupsOverlaysHandler::Instance()) {
        overlays->ShowCharacterInfoOverlay(Hero());
        overlays->ShowUserBackpackOverlay(Hero());
        overlays->ShowPlayerSettingsOverlay();
    }
    Tween::Fade(outSideTower, 0, 0.5f).OnComplete(this, [this] { outSideTower->SetActive(false); });
    auto& content = *scrollRect->Content();
    content.SetHeight(heightOfFloor * float(allFloors.size()));
    float above = std::max(0.f, content.Size().y - scrollRect->Viewport().Size().y);
    // Keeps the hero's floor second from the bottom where it can, without scrolling past the top:
    // with 15 floors and a view of 1000, above is 1550, so floor 5 moves by 510 and floor 12 by
    // 1550 instead of 1700.
    float way = std::min(above, float(std::max(tower.CurrentFloor - 2, 0)) * heightOfFloor);
    Tween::MoveAnchoredY(&content, -way, 0.5f).Delay(0.1f);
}

std::vector<TowerMapNode*> TowerMapPopup::Choices() const {
    std::vector<TowerMapNode*> choices;
    for (auto* node : allFloors.at(size_t(Tower().CurrentFloor))->allNodes)
        if (node && node->CanBeSelected()) choices.push_back(node);
    return choices;
}

void TowerMapPopup::OnNodeTapped(TowerMapNode* node) {
    // The first tap is final: the walk takes 0.8 seconds, and a second one would advance the climb
    // twice.
    if (NodeSelected || !node->CanBeSelected()) return;
    NodeSelected = true;
    ShowLegend(false);
    legendButton->SetInteractable(false);
    NodeAt(Tower().CurrentFloor - 1, Tower().VisitedNodes.back())->ShowIcon(true);
    playerIcon->MoveTo(*node, 0.8f);
    // Subscribed before Select, so its end can't be missed. LoadNextLevel still uses the popup and
    // the node, so Close mustn't destroy them at once.
    node->OnSelectionEnded.Add(this, [this, node] {
        Close();
        LoadNextLevel(*node);
    });
    node->Select();
}

// What the floor has cost rises over the hero before the scene is covered.
static Task<> LeaveAfterTheHurt() {
    // Held until the coroutine ends, so it covers the wait and the call that changes the scene.
    PointerSystem::Pause pause;
    co_await Seconds(0.8f);
    if (auto& transitions = Game().sceneTrantitionManager) transitions->ChangeScene(Scene::MapV2);
}

void TowerMapPopup::LoadNextLevel(const TowerMapNode& node) {
    auto& game = Game();
    // Damage comes first: a hero who dies of it doesn't advance.
    if (!TakeFloorDamage()) return game.SavePlayerState(); // sees to the fallen champion
    QuestEvents::Instance()->OnNextTowerLevelReached.Raise();
    auto& tower = Tower();
    tower.CurrentFloor++;
    // Grows together with CurrentFloor, or IsPlayerPositionValid would reject the climb at the
    // next Load.
    tower.VisitedNodes.push_back(node.index);
    game.saveManager->SaveGameState();

    auto& record = Record();
    auto& zone = TowerManager::Instance()->CurrentTowerZone();
    record.HasRerolledModifiers = false;
    record.PendingModifiersToSelect.clear();
    record.zoneLevel = zone.name;
    record.currentMapData = Map::GetMapDefinition(zone, 0, {});
    record.mapData.tilesData = {node.NodeData};
    game.SavePlayerState();
    // Started on the map, since this popup has just been closed. Without the curse or a map the
    // scene changes at once.
    if (auto* map = Map::Instance(); map && Hero().FloorDamageModifier()) map->StartTask(LeaveAfterTheHurt());
    else if (game.sceneTrantitionManager) game.sceneTrantitionManager->ChangeScene(Scene::MapV2);
}

bool TowerMapPopup::TakeFloorDamage() {
    auto& hero = Hero();
    // No curse, or one of another type, gives null and costs nothing.
    auto curse = std::dynamic_pointer_cast<const MapModifierFloorDamage>(hero.FloorDamageModifier());
    if (!curse) return true;
    auto damage = float(curse->DamagePerFloor);
    hero.TakeDamage(damage, "Died by Tower Modifier: MapModifierFloorDamage");
    // Told even if the damage was fatal; health of exactly 0 counts as dead.
    LiveScene::Tell(LiveScene::Kind::Map, PlayerReceivedMapEventDamage{{}, damage});
    return hero.baseStats.CurrentHP > 0;
}
