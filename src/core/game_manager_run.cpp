// A run's life: how it is entered, what a battle leaves behind, death and the end.
#include "app/popup_manager.h"
#include "app/scene_transition_manager.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/flow/encounter_data.h"
#include "city/pet_scriptable.h"
#include "classes/class_scriptable.h"
#include "core/asset_data_manager.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/game_state_controller.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "core/quest_events.h"
#include "core/run_dialogs.h"
#include "core/save_manager.h"
#include "core/seed_manager.h"
#include "items/item_data.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"
#include "map/zone_manager.h"
#include "services/game_analytics_manager.h"

namespace {

template <class T> void DispatchOn(LiveScene* scene, const T& event) {
    if (scene) scene->GameEventSystem.Dispatch(event);
}
LiveScene* BattleOrMap() {
    auto* battle = LiveScene::Find(LiveScene::Kind::Battle);
    return battle ? battle : LiveScene::Find(LiveScene::Kind::Map);
}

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
    if (weapon && PlayerState::CheckIfCanAddItem(*weapon, *state.currentInventory, slot))
        state.AddItem(*weapon, slot, true);
    else state.currentInventory->Init(PlayerState::inventorySize, items);
}

void LevelUpOnce(PlayerState& state) {
    auto definition = state.currentClassData();
    if (!definition || definition->LevelThresholds.empty()) return;
    auto& thresholds = definition->LevelThresholds;
    int last = int(thresholds.size()) - 1, level = state.baseStats.Level;
    int threshold = thresholds[size_t(std::clamp(level - 1, 0, last))];
    if (state.EXP < threshold) return;
    state.baseStats.Level++;
    state.EXP -= threshold;
    state.PendingLevelUpSelectionCount++;
}

void CountRunInBestiary(GameState& account, const ZoneDefinition& zone, bool won) {
    auto& groups =
        account.BestiaryGameState.BestiaryAdventureZonesGameState.AllBestiaryZoneGameStateDataByZoneGroupNameMap;
    for (auto& group : ZoneManager::Instance()->allZones) {
        auto isThis = [&](auto& each) { return each.get() == &zone; };
        if (std::none_of(group->zones.begin(), group->zones.end(), isThis)) continue;
        auto* groupRecord = groups.Find(group->zoneGroupName);
        auto* record = groupRecord ? groupRecord->AllBestiaryZoneGameStateDataByZoneMap.Find(zone.zoneName) : nullptr;
        if (!record) return;
        record->Runs++;
        record->Wins += won;
        return;
    }
}

TowerState TowerOf(const GameState& account, const PlayerStateData& champion) {
    for (auto& tower : account.AllTowerStates)
        if (tower.Champion && tower.Champion->id == champion.id) return tower;
    return {};
}

} // namespace

void GameManager::ContinueGame(HeroRecord state, bool goToMap) {
    saveManager->InitBaseState(state);
    if (goToMap) {
        if (auto* seeds = SeedManager::Instance()) seeds->StartNewRun(state->GameSeed);
        if (state->IsStoryHero()) {
            CurrentGameState()->currentDeravState = state;
            saveManager->SaveGameState(); // the menu continues from there, also after a crash
        }
    }
    ChangeScene(goToMap ? Scene::MapV2 : Scene::City);
    SetupState(state);
}

void GameManager::SetupState(HeroRecord state) {
    playerState = std::make_shared<PlayerState>(std::move(state));
    runEnded = false;
}

void GameManager::ChangeScene(Scene scene) {
    if (sceneTrantitionManager) sceneTrantitionManager->ChangeScene(scene);
}
void GameManager::GoToCity() { ChangeScene(Scene::City); }
void GameManager::GoToMenu() { ChangeScene(Scene::Menu); }

void GameManager::StartBattle() {
    if (playerState && playerState->playerClass == "WARRIOR_TUTORIAL") ArmTutorialHero(*playerState);
    ChangeScene(Scene::Battle);
}

void GameManager::SaveBattleState(int earnedExp, float earnedGold) {
    auto& hero = CurrentPlayerState();
    if (!hero || !playerState) return;
    hero->lastPopupOpened.reset();
    if (EncounterData)
        for (auto& enemy : EncounterData->EnemyBrainInstance) hero->enemiesFighted.push_back(enemy->enemyName);
    hero->MarkAsCompleted(hero->playerTileIndex);

    auto* fought = RealCurrentPlayerState();
    if (fought && fought != playerState.get()) playerState->OverrideState(*fought);
    playerState->SavedEventData.clear();
    playerState->EXP += earnedExp;
    playerState->Gold += earnedGold;
    playerState->baseStats.statusEffects.clear();
    LevelUpOnce(*playerState);
    propagateFromLastCompletedMapTile = true;
    SavePlayerState();
}

void GameManager::FinishBattle(bool win, Scene onWinGoToScene) {
    if (win) {
        ChangeScene(onWinGoToScene);
        OnBattleWon.Raise();
    } else if (EncounterData && EncounterData->arenaMode) {
        features.arenaRoundLost.Raise();
        ChangeScene(Scene::ArenaShop);
    } else FinishRun(false);
}

void GameManager::AddPlayTime() {
    auto played = ParseTimeSpan(playerState->TotalRunTime) + TimeSpentPlayingFromLastPlayerSave.Elapsed();
    playerState->TotalRunTime = SavedTimeSpan(played);
    TimeSpentPlayingFromLastPlayerSave.Restart();
}

void GameManager::SavePlayerState() {
    if (!CurrentPlayerState() || !playerState || runEnded) return;
    AddPlayTime();
    saveManager->OverridePlayerState(playerState.get());
    DispatchOn(BattleOrMap(), OnStateModificatedEvent());

    if (playerState->baseStats.CurrentHP > 0 || IsRunning(deathFlow)) return;
    if (playerState->hasResurrected || playerState->isChampion) FinishRun(false);
    else deathFlow = StartTask(DieAndShowResurrectPopup());
}

Task<> GameManager::DieAndShowResurrectPopup() {
    auto state = playerState;
    float health = state->baseStats.MaxHP();
    if (CurrentPlayerState()->HasGuardianAngelPerk() && !state->HasResurrectedGuardianAngelPerk) {
        state->HasResurrectedGuardianAngelPerk = true;
        Revive(health);
        co_return;
    }
    auto response = co_await WaitForResurrectResponse();
    if (state != playerState || runEnded) co_return; // the player has gone on with something else
    if (response == ResurrectResponse::YES) {
        state->hasResurrected = true;
        Revive(std::ceil(health * ResurrectHPPercentage));
    } else if (response == ResurrectResponse::NO) FinishRun(false);
}

void GameManager::Revive(float health) {
    playerState->baseStats.CurrentHP = health;
    DispatchOn(LiveScene::Find(LiveScene::Kind::Map), PlayerReceivedMapEventHealth{.HealAmount = health});
    SavePlayerState();
}

void GameManager::FinishRun(bool win) {
    auto hero = CurrentPlayerState();
    if (!hero || !playerState || std::exchange(runEnded, true)) return;
    auto& account = *CurrentGameState();
    auto zone = CurrentZoneDefinition();
    int mapLevel = hero->mapLevel; // a new champion starts from the first map again
    bool seeded = hero->IsDailyRun || hero->IsCustomRun, isChampion = hero->isChampion;
    bool isAtTheTop = win && isChampion; // a climb's end is remembered in the hall of fame and nowhere else
    auto tower = TowerOf(account, *hero);

    persistentEventSystem.Dispatch(OnRunEndedEvent{.PlayerStateData = hero.get(),
                                                   .RunType = isChampion ? "Tower" : "Run",
                                                   .Zone = hero->zoneLevel,
                                                   .HasWon = win,
                                                   .MapLevelIndex = isChampion ? tower.CurrentFloor : mapLevel,
                                                   .ManuallyDeleted = false});
    if (hero->IsDailyRun)
        persistentEventSystem.Dispatch(
            OnDailyRunEndedEvent{.Seed = hero->GameSeed, .Won = win, .Time = hero->TotalRunTime});
    else if (hero->IsCustomRun)
        persistentEventSystem.Dispatch(
            OnCustomRunEndedEvent{.Seed = hero->GameSeed, .Won = win, .Time = hero->TotalRunTime});

    OpenTallyPopup(win);
    if (!seeded && !isAtTheTop) {
        if (zone) CountRunInBestiary(account, *zone, win);
        account.totalRuns++;
    }
    TransferResourcesFromPlayerToGameState(win);
    playerState->Gold = 0;
    saveManager->OverridePlayerState(playerState.get()); // a champion goes on with what is left

    if (isAtTheTop) GameStateController::AddOrSaveHallOfFameDerav(hero, tower.TowerDifficultyLevel, tower.TotalResets);
    if (!win || isAtTheTop) GameStateController::RemoveChampion(*hero);
    else if (!seeded) {
        account.totalRunsCompleted++;
        GameStateController::AddOrSaveChampion(hero);
        if (zone) account.zonesCompleted.push_back(zone->name);
    }
    if (win && !seeded && zone) QuestEvents::Instance()->OnZoneCompleted.Raise(*zone, playerState->playerClass);
    GameAnalyticsManager::TriggerProgressionEvent(win ? "run_complete" : "run_end", hero->zoneLevel, mapLevel);
    auto* scene = GameEventSystem();
    (scene ? *scene : persistentEventSystem).Dispatch(OnRunCompleted{.won = win});

    if (hero->IsDailyRun) saveManager->DeleteDailyPlayerState(features.dailySeed);
    else if (!hero->IsCustomRun) {
        if (!isChampion) account.summonedSlimesByClass.clear();
        saveManager->DeletePlayerState();
    }
    saveManager->SaveGameState();
}

void GameManager::OpenTallyPopup(bool win) {
    float coins = std::nearbyint(playerState->Gold);
    auto* popups = PopupManager::Instance();
    if (!popups || !Object::HasTemplate("Popups/TallyScreenPopup")) {
        CurrentGameState()->Gold += coins;
        return GoToCity();
    }
    auto* popup = popups->OpenPopup("TallyScreenPopup");
    auto& tally = dynamic_cast<ITallyDialog&>(*popup);
    tally.Setup(*playerState, coins, win);
    CurrentGameState()->Gold += tally.CoinsRewarded();
    popup->OnBeforeClose.Add(this, &GameManager::OnTallyClosing);
    popup->OnClose.Add(this, &GameManager::OnTallyClosed);
}
void GameManager::OnTallyClosing(BasePopUp*) {
    if (auto* popups = PopupManager::Instance()) popups->CloseAllPopups(true);
}
void GameManager::OnTallyClosed(BasePopUp*) { GoToCity(); }

void GameManager::TransferResourcesFromPlayerToGameState(bool won) {
    if (won) UnlockFreedPets();
    CurrentGameState()->resources.Transfer(CurrentPlayerState()->resources);
    CurrentPlayerState()->resources.Reset();
}

void GameManager::UnlockFreedPets() {
    auto* registry = AssetDataManager::Instance();
    if (!registry) return;
    auto& known = CurrentGameState()->PetsState.AllUnlockedPetsIDs;
    std::vector<std::string> unlocked;
    for (auto* grid : {playerState->currentInventory.get(), playerState->currentBackpack.get()}) {
        auto items = grid->itemData;
        for (auto item = items.rbegin(); item != items.rend(); ++item) {
            auto& pets = registry->AllPets;
            auto pet = std::find_if(pets.begin(), pets.end(), [&](auto& each) {
                return each->petItemHurt && each->petItemHurt->ItemID == item->id;
            });
            if (pet == pets.end()) continue;
            grid->RemoveItem(item->slot);
            if (std::find(known.begin(), known.end(), (*pet)->id) != known.end()) continue;
            known.push_back((*pet)->id);
            unlocked.push_back((*pet)->id);
            persistentEventSystem.Dispatch(OnPetUnlockedTrackEvent{.PetID = (*pet)->id});
        }
    }
    if (!unlocked.empty()) features.petsUnlocked.Raise(unlocked);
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
    return !zone || CurrentPlayerState()->mapLevel < int(zone->mapDefinitions.size());
}
