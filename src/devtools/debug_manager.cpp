/*
 * Runs the developer's panel, which lives on from scene to scene once Awake has claimed the single
 * instance. Start wires the gold slider, the offline switch and the list of map events; the other
 * public methods are actions that mostly close the panel and then act on the game. What they may
 * do depends on where the player is: gold goes to the account or the run, and levels are gained
 * only on the map.
 */
#include "devtools/debug_manager.h"

#include "app/scene_transition_manager.h"
#include "city/bulletin_board.h"
#include "core/account.h"
#include "core/asset_data_manager.h"
#include "core/current_run.h"
#include "core/game_events.h"
#include "core/live_scene.h"
#include "core/purse.h"
#include "core/save_manager.h"
#include "devtools/option_widgets.h"
#include "devtools/test_event_asset.h"
#include "engine/memory.h"
#include "engine/numbers.h"
#include "engine/ui/label.h"
#include "events/map_event_asset.h"
#include "perks/weighting/dynamic_weight_manager.h"
#include "platform/local/local_network.h"
#include "run/owed_choices.h"

REFLECTION_TYPE(DebugManager, Component, panelsObject, fpsCounter, giveCoinsSlider, eventOption, offlineOption,
                skinCamera)

// Whoever comes back to its scene finds the panel that is there already.
void DebugManager::Awake() {
    if (!ClaimInstance(this)) GetObject().Destroy();
}

static void GiveGold(int amount) {
    auto& game = Game();
    bool isCity = GameManager::InCity();
    // The purse and the save below must match: the account's gold is kept by the save manager, the
    // run's by the player state.
    auto purse = isCity ? Purse::OfAccount() : Purse::OfRun();
    purse.Earn({.gold = float(amount), .resources = {}});
    if (isCity) game.saveManager->SaveGameState();
    else game.SavePlayerState();
    LiveScene::Tell(OnStateModificatedEvent());
}

void DebugManager::Start() {
    GetObject().SurviveSceneChanges();
    giveCoinsSlider->Setup(100, 0, 10000, GiveGold);
    offlineOption->Setup([](bool isOffline) { LocalNetwork::offline = isOffline; });

    auto events = Definitions::Folder<MapEventAsset>(AssetDataManager::MAP_EVENTS_FOLDER);
    std::vector<std::string> names;
    for (auto& event : events) names.push_back(event->name);
    // The names are collected before the events are moved away, in the same order, so that each
    // name leads to its own event.
    eventOption->Setup<Shared<MapEventAsset>>(std::move(names), std::move(events), [this](auto& event) {
        // The panel is open when an event is picked, so this closes it and leaves the event in
        // view.
        OpenClose();
        TestEventAsset test;
        test.eventToTest = event;
        test.TryEvent();
    });
}

void DebugManager::Update() {
    // The text is rebuilt each frame only while it can be seen. Shifting by 20 divides by 1048576,
    // turning bytes into megabytes.
    if (panelsObject->IsActive())
        fpsCounter->text =
            NumberText(Game().AverageFPS(), 0) + " frames, " + std::to_string(Memory::InUse() >> 20) + " MB";
}

void DebugManager::OpenClose() { panelsObject->SetActive(!panelsObject->IsActive()); }

void DebugManager::GoTo(Scene scene) {
    OpenClose();
    Game().sceneTrantitionManager->ChangeScene(scene);
}
void DebugManager::GoToMenu() { GoTo(Scene::Menu); }
void DebugManager::ShowRuns() { GoTo(Scene::Data); }

void DebugManager::CopyNews() { BulletinBoardDataGathererScriptable::Instance().CopyLatestUpdateVersion(); }

void DebugManager::WeighPerks() {
    // Without a run there is nothing to weigh the perks for.
    if (Game().playerState) DynamicWeightManager::DebugRandomPerkWeights();
}

void DebugManager::LevelUp() {
    if (!GameManager::InMap()) return;
    OpenClose();
    // The level is raised before the popup is asked for, so the choice is made at the new level.
    Hero().baseStats.Level++;
    OwedChoices::AskForNewLevel("LevelUpPopup");
}

void DebugManager::TakeSkinPictures() { skinCamera.Instantiate(); }
