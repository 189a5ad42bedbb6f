/*
 * Puts the selected champion before the tower in the city and sends him in. City events bring the
 * panel's UI and each change of the selected tower state, from which the figure is built anew. A
 * click on the tower opens the champion's page, while the panel's begin button plays a short
 * entrance and then continues his climb or starts a new one.
 */
#include "modes/endless_tower.h"

#include "app/audio_system.h"
#include "app/popup_manager.h"
#include "app/scene_transition_manager.h"
#include "city/city_bus.h"
#include "city/city_manager.h"
#include "core/account.h"
#include "core/player_state.h"
#include "core/save_manager.h"
#include "core/seed_manager.h"
#include "cosmetics/character_skin_variation.h"
#include "engine/motion/tween.h"
#include "engine/rays.h"
#include "engine/ui/pointer_system.h"
#include "map/character_info.h"
#include "modes/endless_tower_ui.h"
#include "run/run.h"

REFLECTION_TYPE(EndlessTower, Component)

void EndlessTower::Awake() {
    CityBus().AddEventListener(this, &EndlessTower::OnEndlessTowerInitialized);
    CityBus().AddEventListener(this, &EndlessTower::OnSelectedTowerStateChanged);
}

void EndlessTower::OnEndlessTowerInitialized(const OnEndlessTowerInitializedEvent& event) {
    endlessTowerUI = event.EndlessTowerUI;
    endlessTowerUI->OnBeginTowerClickedHandler.Add(this, &EndlessTower::OnBeginTower);
}

void EndlessTower::OnSelectedTowerStateChanged(const OnSelectedTowerStateChangedEvent& event) {
    // The old figure goes first, also when the new selection has no champion and the place stays
    // empty.
    if (playerBattleCharacterView) playerBattleCharacterView->Destroy();
    champion = event.TowerState ? event.TowerState->Champion : nullptr;
    if (!champion) return;
    playerBattleCharacterView =
        CharacterSkinVariation::CreateHero(champion->Class, champion->playerDeravSkinSelection, &GetObject());
    auto* touch = playerBattleCharacterView ? playerBattleCharacterView->Get<Collider>() : nullptr;
    if (touch) touch->SetEnabled(false); // it belongs to battles
}

void EndlessTower::OnPointerClick(PointerEvent&) {
    auto* popups = PopupManager::Instance();
    // A click counts only with a champion present, the tower's panel in focus and no popup open.
    if (!champion || !endlessTowerUI->FeaturePanel().Focused() || popups->ArePopupsOpen()) return;
    popups->OpenPopup<CharacterInfo>("CharacterInfo")->Setup(PlayerState::CopyOf(*champion));
}

void EndlessTower::OnBeginTower() { StartTask(Enter()); }

Task<> EndlessTower::Enter() {
    constexpr float seconds = 0.6f;
    // Lives until this coroutine ends, so it spans the whole entrance and the start of the climb.
    PointerSystem::Pause pause;
    endlessTowerUI->FeaturePanel().Leave();
    AudioSystem::TriggerEvent("OnOpenTowerDoor");
    if (playerBattleCharacterView) {
        Tween::MoveLocalZ(playerBattleCharacterView, 0.6f, seconds).Jump(0.3f, 2);
        Tween::Scale(playerBattleCharacterView, 0, seconds).Ease(Ease::InQuad);
    }
    // As long as both tweens, so the figure has shrunk to nothing before the scene changes. The
    // wait is the same without a figure.
    co_await Seconds(seconds);
    StartTowerWithPlayer();
}

// One who has climbed already goes on; another one chooses the time of day first.
void EndlessTower::StartTowerWithPlayer() {
    auto& towers = Account().AllTowerStates;
    auto tower = std::ranges::find(towers, champion, &TowerState::Champion);
    // A champion without a tower state can't climb, and nothing is started.
    if (tower == towers.end()) return;
    if (tower->Initialized) return Run::Continue(champion);
    // Seed and choice are settled before the scene change, since the overworld is entered with
    // this champion's run.
    SeedManager::Instance()->StartNewRun(champion->GameSeed);
    Run::Choose(champion);
    Game().sceneTrantitionManager->ChangeScene(Scene::Overworld);
}
