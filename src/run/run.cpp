/*
 * Carries a run from its first map to its end. The static functions work on a saved record and
 * lead into the game or give the run up; the others work on the living hero, who is written back
 * into that record by Save. Save is also where a fall is noticed: it either ends the run or starts
 * the task that asks about rising. Finish settles a run once, and the flag it sets stops later
 * saves, time counting and pending answers until Begin takes the next hero.
 */
#include "run/run.h"

#include "app/popup_manager.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/pet_scriptable.h"
#include "battle/flow/encounter_data.h"
#include "city/city_manager.h"
#include "city/pets_manager.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "classes/class_scriptable.h"
#include "core/account.h"
#include "core/asset_data_manager.h"
#include "core/current_run.h"
#include "core/game_events.h"
#include "core/game_state_controller.h"
#include "core/live_scene.h"
#include "core/quest_events.h"
#include "core/run_dialogs.h"
#include "core/save_manager.h"
#include "core/seed_manager.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "map/map.h"
#include "run/great_moment_popup.h"
#include "run/tally_screen_popup.h"
#include "services/game_analytics_manager.h"
#include "zones/tower_manager.h"
#include "zones/zone_manager.h"

namespace {

using Ways = std::vector<Shared<TownHallZoneUnlockScriptable>>;

Ways WaysOffered() {
    Ways offered;
    for (auto& upgrade : AssetDataManager::Instance()->townhallUpgradeScriptables)
        if (auto way = std::dynamic_pointer_cast<const TownHallZoneUnlockScriptable>(upgrade))
            if (way->CanBeShown() && !way->IsUnlocked()) offered.push_back(way);
    return offered;
}

// Returns what the town hall offers because of that.
Ways Complete(const ZoneDefinition& zone) {
    // The offers are taken before and after the zone is completed, and only the difference is
    // returned: A before, A and B after gives B. Completing first would leave nothing to compare
    // with.
    auto before = WaysOffered();
    ZoneManager::CompleteZone(zone);
    auto ways = WaysOffered();
    std::erase_if(ways, [&](auto& way) { return std::ranges::find(before, way) != before.end(); });
    return ways;
}

// Finds the zone's group by the address of the definition, then the counters by the names of group
// and zone. Where the account has no such record, nothing is counted.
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

// Returns a copy, empty when the champion has no tower, so the caller keeps these values whatever
// happens to the tower afterwards.
TowerState TowerOf(const PlayerStateData& champion) {
    auto* tower = TowerManager::TowerOf(champion);
    return tower ? *tower : TowerState();
}

int LevelOf(const PlayerStateData& hero) {
    return hero.Kind() == RunKind::Tower ? TowerOf(hero).CurrentFloor : hero.mapLevel;
}

void TellEnded(const PlayerStateData& hero, bool won, bool givenUp) {
    Game().persistentEventSystem.Dispatch(OnRunEndedEvent{.PlayerStateData = &hero,
                                                          .RunType = hero.Rules().eventName,
                                                          .Zone = hero.zoneLevel,
                                                          .HasWon = won,
                                                          .MapLevelIndex = LevelOf(hero),
                                                          .ManuallyDeleted = givenUp});
}

// Into the map that the record names.
void Enter(const HeroRecord& hero, bool isNew) {
    auto& game = Game();
    auto& rules = hero->Rules();
    bool isTutorial = rules.kind == RunKind::Tutorial;
    // A climb that goes on is announced with its floor less one, so floor 5 is told as 4. A new
    // climb and the other kinds tell the map level.
    int level = rules.kind == RunKind::Tower && !isNew ? LevelOf(*hero) - 1 : hero->mapLevel;
    game.persistentEventSystem.Dispatch(OnRunStartedEvent{
        {}, hero.get(), rules.eventName, isTutorial ? hero->currentMapData : hero->zoneLevel, isNew, level});
    Run::Choose(hero);
    game.ContinueGame(hero, true);
    GameAnalyticsManager::TriggerProgressionEvent("run_start", hero->zoneLevel, hero->mapLevel);
    GameAnalyticsManager::TriggerPlayerState(*hero, Account().totalRuns);
}

} // namespace

// ---- In, and out before the end

void Run::Choose(const HeroRecord& hero) {
    CityManager::GameModeCameFrom = hero->Rules().cameFrom;
    // A run that isn't saved leaves the save manager's base state as it was.
    if (hero->Rules().isSaved) Game().saveManager->InitBaseState(hero);
}

void Run::Start(const HeroRecord& hero, const Shared<ZoneDefinition>& zone) {
    hero->HasResurrectedGuardianAngelPerk = false; // a champion's was for the run before
    if (hero->Kind() == RunKind::Tower) TowerManager::Instance()->SetDifficulty(*hero, *zone);
    else hero->MarkStartingCards();                       // a champion keeps the marks of his first run
    SeedManager::Instance()->StartNewRun(hero->GameSeed); // it decides the first map as well
    // Zone and map have to be in the record before Enter, which announces them and then continues
    // the game from this same record.
    hero->zoneLevel = zone->name;
    hero->currentMapData = Map::GetMapDefinition(*zone, hero->mapLevel, {});
    Enter(hero, true);
    auto& pets = AssetDataManager::Instance()->AllPetsByItemID();
    for (auto& item : hero->Inventory)
        if (auto pet = pets.find(item.id); pet != pets.end())
            Game().persistentEventSystem.Dispatch(OnGameStartedWithPetEvent{{}, pet->second->id});
}

// He is held here: the list of runs by a word, where his record may stand, puts the run played last at its end.
void Run::Continue(HeroRecord hero) { Enter(hero, false); }

// Doesn't pass through Finish: there is no settlement and no tally, and the run isn't added to the
// account's totals. The events come before the record is forgotten, because they still read from
// it.
void Run::GiveUp(const HeroRecord& hero, const std::string& reason) {
    hero->DefeatedReason = reason;
    TellEnded(*hero, false, true);
    GameAnalyticsManager::TriggerProgressionEvent("run_restart", hero->zoneLevel, hero->mapLevel);
    GameAnalyticsManager::TriggerPlayerState(*hero, Account().totalRuns);
    hero->Rules().forget(hero);
    Game().saveManager->SaveGameState(); // it must not come back
}

// ---- While it lasts

void Run::Begin(std::shared_ptr<PlayerState> newHero) {
    hero = std::move(newHero);
    // Opens Save and Finish again after an earlier run. A death task still waiting for the former
    // hero sees that the hero has changed and ends without touching this one.
    ended = false;
}

void Run::TakeVictory(const PlayerState* fought, int experience, float gold) {
    auto& record = Game().CurrentPlayerState();
    if (!record || !hero) return;
    record->lastPopupOpened.reset();
    if (encounter)
        for (auto& enemy : encounter->EnemyBrainInstance) record->enemiesFighted.push_back(enemy->enemyName);
    record->MarkAsCompleted(record->playerTileIndex);

    auto played = hero->TotalRunTime; // the clock went on while the fighter had his copy of it
    // The fighter's state replaces the hero's, so gold and experience are added only afterwards;
    // added before, they could be overwritten by the copy. When the fighter is the hero himself
    // there is nothing to take over.
    if (fought && fought != hero.get()) hero->OverrideState(*fought);
    hero->TotalRunTime = played;
    hero->SavedEventData.clear();
    hero->Gold += gold;
    hero->baseStats.statusEffects.clear();
    hero->GainExperience(experience);
    Game().propagateFromLastCompletedMapTile = true;
    Save();
}

void Run::Save() {
    // After the end this does nothing, which is why Finish writes the objects and saves by itself.
    if (!hero || ended || !hero->Rules().isSaved || !Game().CurrentPlayerState()) return;
    // Counted before the objects are written, so that the time goes into the same save.
    CountTime();
    // Where each fight starts fresh, health is filled up before it is written and before the check
    // for a fall below.
    if (hero->Rules().fightsFresh) hero->baseStats.CurrentHP = hero->baseStats.MaxHP();
    hero->WriteObjects();
    Game().saveManager->SaveGameState();
    LiveScene::Tell(OnStateModificatedEvent());

    // The fall has been saved by now, before any question is asked. Saves that come while the
    // question is open don't start a second one.
    if (hero->baseStats.CurrentHP > 0 || IsRunning(deathFlow)) return;
    if (!hero->MayRise() && !hero->HasSpareDrop()) Finish(false);
    else deathFlow = Tasks::Start(this, DieAndShowResurrectPopup());
}

// Moves the elapsed time into the run and sets the clock to zero, so no stretch is counted twice:
// 10 minutes played and 2 on the clock become 12 and 0. A clock that stood still stays so.
void Run::CountTime() {
    auto& played = Game().TimeSpentPlayingFromLastPlayerSave;
    if (hero && !ended && played.Elapsed() > TimeSpan(0))
        hero->TotalRunTime = SavedTimeSpan(ParseTimeSpan(hero->TotalRunTime) + played.Elapsed());
    bool isRunning = played.IsRunning();
    played.Reset();
    if (isRunning) played.Start();
}

// Holds on to the hero it was started for and compares him with the current one after each wait. A
// spare drop is used at once, without a question, and brings him back with full health.
Task<> Run::DieAndShowResurrectPopup() {
    auto state = hero;
    if (state->HasSpareDrop()) {
        state->Rise(Rising::BySpareDrop);
        Revive(state->baseStats.MaxHP());
        co_return;
    }
    // In front of whatever else this moment opens: first the hero gets up.
    co_await EndOfFrame();
    // During the wait another run may have begun, this one may have ended, or the hero may have
    // been healed; then there is nothing left to ask.
    if (state != hero || ended || state->baseStats.CurrentHP > 0) co_return;
    // An answer that is neither yes nor no changes nothing. The hero stays down, and the next Save
    // starts the question again.
    auto response = co_await WaitForResurrectResponse();
    if (state != hero || ended) co_return; // the player has gone on with something else
    if (response == ResurrectResponse::YES) {
        state->Rise(Rising::ByWish);
        Revive(HPAfterRising(state->baseStats.MaxHP()));
    } else if (response == ResurrectResponse::NO) Finish(false);
}

// The map is told the new health itself, not the difference to the old one. Health has to be above
// zero here, or Save would take him for fallen again.
void Run::Revive(float health) {
    hero->baseStats.CurrentHP = health;
    LiveScene::Tell(LiveScene::Kind::Map, PlayerReceivedMapEventHealth{.HealAmount = health});
    Save();
}

void Run::Finish(bool won) {
    auto& game = Game();
    auto record = game.CurrentPlayerState();
    // The flag is set last, so a call without record or hero doesn't use up the one chance to
    // finish. A second call stops here, and nothing is paid or counted twice.
    if (!record || !hero || std::exchange(ended, true)) return;
    auto& account = Account();
    auto& rules = hero->Rules();
    auto zone = game.CurrentZoneDefinition();
    int mapLevel = record->mapLevel; // a new champion starts from the first map again
    bool isClimb = rules.kind == RunKind::Tower;
    bool isAtTheTop = won && isClimb; // a climb's end is remembered in the hall of fame and nowhere else
    bool isForNothing = RunResult::IsForNothing(*record);
    // A climb that is won never counts here, while a lost one does if its rules say so and it
    // wasn't for nothing.
    bool countsForStory = rules.countsForStory && !isForNothing && !isAtTheTop;
    // Copied before the settlement; the entry in the hall of fame is made from it further down.
    auto tower = TowerOf(*record);

    // Told before the settlement, so that listeners find the record as it was played.
    TellEnded(*record, won, false);
    auto time = record->TotalRunTime;
    if (rules.kind == RunKind::Daily)
        game.persistentEventSystem.Dispatch(OnDailyRunEndedEvent{.Seed = record->GameSeed, .Won = won, .Time = time});
    else if (rules.kind == RunKind::Custom)
        game.persistentEventSystem.Dispatch(OnCustomRunEndedEvent{.Seed = record->GameSeed, .Won = won, .Time = time});

    auto result = RunResult::Settle(*hero, won);
    // Has to be asked before Complete, after which the zone would no longer pass as newly freed.
    bool isFreed = zone && !ZoneManager::IsZoneCompleted(*zone);
    if (won && countsForStory && zone) result.ways = Complete(*zone);
    ShowTally(result);
    if (countsForStory) {
        if (zone) CountRunInBestiary(account, *zone, won);
        account.totalRuns++;
    }
    // Comes before WriteObjects, so that the pets taken out of the bags are missing from the
    // record too.
    if (won) UnlockFreedPets();
    record->resources.Reset(); // of a run that paid nothing
    hero->Gold = 0;
    hero->WriteObjects(); // a champion goes on with what is left

    if (isClimb) account.LastTowerStateSelectedIndex = 0;
    std::vector<GreatMomentPopup::Moment> moments;
    auto addHero = [&](const char* what) {
        if (auto heroClass = hero->currentClassData())
            moments.push_back(
                {{}, {"Popups", what}, heroClass->localizedClassName, std::string(NameOf(heroClass->Class))});
    };
    if (isAtTheTop) {
        GameStateController::AddOrSaveHallOfFameDerav(record, tower.TowerDifficultyLevel, tower.TotalResets);
        addHero("moment_fame");
    }
    if (won && countsForStory) {
        if (isFreed) moments.push_back({zone->zoneView, {"Popups", "moment_land"}, zone->zoneTitle});
        // Looked up before the champion is added: the great moment is only for the first, when the
        // list was empty before and isn't afterwards.
        bool hadChampions = !account.AllTowerStates.empty();
        account.totalRunsCompleted++;
        GameStateController::AddOrSaveChampion(record);
        if (!hadChampions && !account.AllTowerStates.empty()) addHero("moment_champion");
    }
    if (GreatMomentPopup::Show(std::move(moments))) PopupManager::Instance()->HideCovered(); // the tally comes after
    // Wider than the condition above: the top of a climb isn't excluded here, so it can raise this
    // quest as well.
    if (won && rules.countsForStory && !isForNothing && zone)
        QuestEvents::Instance()->OnZoneCompleted.Raise(*zone, hero->playerClass);
    GameAnalyticsManager::TriggerProgressionEvent(won ? "run_complete" : "run_end", record->zoneLevel, mapLevel);
    // Only one of the two gets the event: the scene's own system if there is one, otherwise the
    // persistent one.
    auto* scene = game.GameEventSystem();
    (scene ? *scene : game.persistentEventSystem).Dispatch(OnRunCompleted{.won = won});

    if (isForNothing) game.saveManager->DeletePlayerState(); // whoever waits in the Basin meanwhile stays there
    else rules.forget(record);
    game.saveManager->SaveGameState();
}

// The way to the city hangs on the closing of the tally, and other popups are closed just before
// it. Without a popup manager the game goes there directly.
void Run::ShowTally(const RunResult& result) {
    auto* popups = PopupManager::Instance();
    if (!popups) return Game().GoToCity();
    auto* popup = popups->OpenPopup<TallyScreenPopup>("TallyScreenPopup");
    popup->Setup(*hero, result);
    popup->OnBeforeClose.Add(this, [](BasePopUp*) { PopupManager::Instance()->CloseAllPopups(true); });
    popup->OnClose.Add(this, [](BasePopUp*) { Game().GoToCity(); });
}

void Run::UnlockFreedPets() {
    auto* registry = AssetDataManager::Instance();
    if (!registry) return;
    auto& known = Account().PetsState.AllUnlockedPetsIDs;
    std::vector<std::string> unlocked;
    for (auto* grid : {hero->currentInventory.get(), hero->currentBackpack.get()}) {
        // A copy, because RemoveItem changes the grid while the loop is still going through its
        // items.
        auto items = grid->itemData;
        for (auto item = items.rbegin(); item != items.rend(); ++item) {
            auto& pets = registry->AllPets;
            auto pet = std::find_if(pets.begin(), pets.end(), [&](auto& each) {
                return each->petItemHurt && each->petItemHurt->ItemID == item->id;
            });
            if (pet == pets.end()) continue;
            // The item leaves the grid even if its pet is already known. Of two items for the same
            // new pet both go, but the pet is unlocked and shown once.
            grid->RemoveItem(item->slot);
            if (std::find(known.begin(), known.end(), (*pet)->id) != known.end()) continue;
            known.push_back((*pet)->id);
            unlocked.push_back((*pet)->id);
            Game().persistentEventSystem.Dispatch(OnPetUnlockedTrackEvent{.PetID = (*pet)->id});
        }
    }
    if (!unlocked.empty()) PetsManager::ShowFreed(unlocked);
}
