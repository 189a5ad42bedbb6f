// The ways into a run and its battles, and out of them.
#include "app/scene_transition_manager.h"
#include "battle/flow/encounter_data.h"
#include "classes/class_scriptable.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "core/save_manager.h"
#include "core/seed_manager.h"
#include "items/item_data.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"
#include "run/run.h"
#include "run/run_battle.h"
#include "zones/zone_definition.h"

namespace {

// Leads the hero between city, map and battle, while Run does the bookkeeping. ContinueGame makes
// a record the current hero through SetupState, saves it if he goes to the map, and changes the
// scene. StartBattle leads into the fight; after a victory SaveBattleState has to come before
// FinishBattle, since it reads the battle's copy of the hero, which needs the scene to be there
// still. A weapon here is an item with an action whose base damage is not zero.
bool HasWeapon(const ItemData& inventory) {
    for (auto& item : inventory.itemData)
        if (item.itemInfo)
            for (auto& action : item.itemInfo->baseStats.actions)
                if (action.DamageStat.BaseValue != 0) return true;
    return false;
}

// The tutorial cannot be won without its sword.
void ArmTutorialHero(PlayerState& state) {
    auto tutorialClass = state.currentClassData();
    if (!tutorialClass || !tutorialClass->startingInventory || HasWeapon(*state.currentInventory)) return;
    auto& items = tutorialClass->startingInventory->itemData;
    auto weapon = items.empty() ? nullptr : ItemManager::GetClone(items[0].id);
    vec2 slot;
    // The weapon is added to what he carries if there is room for it; otherwise the whole
    // inventory is replaced by the starting items.
    if (weapon && PlayerState::CheckIfCanAddItem(*weapon, *state.currentInventory, slot))
        state.AddItem(*weapon, slot, true);
    else state.currentInventory->Init(PlayerState::inventorySize, items);
}

} // namespace

void GameManager::ContinueGame(HeroRecord state, bool goToMap) {
    // SetupState gets its own copy of the record pointer, so state can still be used below.
    SetupState(state);
    if (goToMap) {
        if (auto* seeds = SeedManager::Instance()) seeds->StartNewRun(state->GameSeed);
        state->Rules().keep(state); // the menu or the mode continues from there, also after a crash
        saveManager->SaveGameState();
    }
    ChangeScene(goToMap ? Scene::MapV2 : Scene::City);
}

void GameManager::SetupState(HeroRecord state) {
    // A hero whose run is not saved leaves the record in saveManager untouched; having no hero is
    // passed on as well. This must precede the next line, which moves state away.
    if (!state || state->Rules().isSaved) saveManager->InitBaseState(state);
    run->Begin(state ? std::make_shared<PlayerState>(std::move(state)) : nullptr);
}

void GameManager::ChangeScene(Scene scene) {
    if (sceneTrantitionManager) sceneTrantitionManager->ChangeScene(scene);
}
void GameManager::GoToCity() { ChangeScene(Scene::City); }
void GameManager::GoToMenu() { ChangeScene(Scene::Menu); }

std::shared_ptr<BattlePurpose> GameManager::PurposeOfBattle() const {
    if (EncounterData && EncounterData->purpose) return EncounterData->purpose;
    return std::make_shared<RunBattle>();
}

void GameManager::StartBattle() {
    if (playerState && playerState->Rules().kind == RunKind::Tutorial) ArmTutorialHero(*playerState);
    ChangeScene(Scene::Battle);
}

void GameManager::SaveBattleState(int earnedExp, float earnedGold) {
    run->TakeVictory(RealCurrentPlayerState(), earnedExp, earnedGold);
}
void GameManager::SavePlayerState() { run->Save(); }
void GameManager::FinishRun(bool win) { run->Finish(win); }

void GameManager::FinishBattle(bool win, Scene onWinGoToScene) {
    // A defeat ends the run, and onWinGoToScene is not used.
    if (!win) return FinishRun(false);
    ChangeScene(onWinGoToScene);
    OnBattleWon.Raise();
}

void GameManager::ClearLastPopupData() {
    if (!CurrentPlayerState()) return;
    CurrentPlayerState()->lastPopupOpened.reset();
    SavePlayerState();
}

bool GameManager::LastPopupMustBeClear() const {
    auto& hero = CurrentPlayerState();
    if (!hero || !hero->lastPopupOpened) return false;
    return hero->lastPopupOpened->IsBattlePopup() || hero->lastPopupOpened->IsRestPopup();
}

bool GameManager::ShouldPlayNormalBattleSound() const {
    auto zone = CurrentZoneDefinition();
    // With three map definitions, levels 0 to 2 give true and level 3, the boss's, gives false.
    // The hero needs no check, because a zone is found only when there is one.
    return !zone || CurrentPlayerState()->mapLevel < int(zone->mapDefinitions.size());
}
