// What a save costs after a change, with records as they are after years of play.
#include "benchmark.h"
#include "core/save_manager.h"
#include "engine/device.h"

namespace {

// Builds a new hero with an id of its own at each call, so records that hold several of them share
// nothing. The texts are filler: their lengths and numbers give the save its size.
HeroRecord FullGrownHero() {
    auto hero = std::make_shared<PlayerStateData>();
    hero->id = NewGuid();
    hero->Class = "NECROMANCER";
    hero->SavedEventData = std::string(2000, 'e');
    hero->currentStats.EnergyDeckStored.resize(30);
    // The first 6 of 15 items go into the inventory and the other 9 into the backpack. Their
    // places run on through both, three to a row: item 7 lies at {1, 2}.
    for (int i = 0; i < 15; i++) {
        (i < 6 ? hero->Inventory : hero->backPack)
            .push_back({"Sword of the Swamp", {i % 3, i / 3}, 100000 + i, nullptr});
        // Uses the same places as the items above, so the data and the order below match them.
        hero->itemPersistantData.push_back({{i % 3, i / 3}, 0, 3});
        hero->itemPersistantData.back().metadata.assign(150, 'm');
        hero->ItemPriorityOrder.push_back({i % 3, i / 3});
    }
    for (int i = 0; i < 40; i++) {
        auto number = std::to_string(i);
        hero->mapData.tilesData.push_back({"Tile " + number, std::string(200, 'd'), 1234567 * i, MapTileType::EVENT});
        hero->CompletedEvents.push_back({.eventName = "An event in the swamp " + number, .decisionMade = "Leave"});
        hero->EventsMetadata["Event " + number] = std::string(100, 'm');
        hero->FilledShops["The swamp " + number] = i;
        hero->completedTile.push_back(i);
        hero->CurrentPerks.push_back(370580 + i);
    }
    for (int i = 0; i < 200; i++) hero->enemiesFighted.push_back("Slime of the swamp " + std::to_string(i));
    // A copy, so the 200 names are in the record twice.
    hero->enemiesSeen = hero->enemiesFighted;
    return hero;
}

// Holds 39 full-grown heroes: the current one, 8 summoned, 10 in towers, 10 in the hall of fame,
// and 5 each in daily and custom runs.
std::unique_ptr<GameState> FullGrownAccount() {
    auto account = SaveManager::GetNewGameState();
    account->currentDeravState = FullGrownHero();
    for (int i = 0; i < 8; i++) account->summonedSlimesByClass.push_back(FullGrownHero());
    for (int i = 0; i < 10; i++) account->AllTowerStates.push_back({.Champion = FullGrownHero()});
    for (int i = 0; i < 10; i++) account->HallOfFameSlimes.push_back({.Champion = FullGrownHero()});
    for (int i = 0; i < 5; i++) {
        auto seed = std::to_string(i);
        account->DailyRunState.LatestDailyRunStatesBySeed[seed].RunData = FullGrownHero();
        account->CustomRunStates.CustomRunsStatesBySeed[seed].RunData = FullGrownHero();
    }
    auto& bestiary = account->BestiaryGameState;
    for (int i = 0; i < 500; i++) {
        // The quotation marks are part of the value, which is kept as JSON text.
        auto id = std::to_string(100000 + i), date = std::string("\"2025-03-07T14:05:09.0000000+01:00\"");
        bestiary.BestiaryItemsGameState.ItemsStateByItemID[id].FirstAcknowledgedDateTimeJSON = date;
        if (i < 250) bestiary.BestiaryPerksGameState.PerksStateByPerkID[id].FirstAcknowledgedDateTimeJSON = date;
        // Of 500 ids all are items, the first 250 also perks, and the first 150 also enemies with
        // three quests each. That makes 1350 dates.
        if (i >= 150) continue;
        auto& enemy = bestiary.BestiaryAdventureZonesGameState.EnemiesDatabaseByEnemyIDMap[id];
        enemy.FirstAcknowledgedDateTimeJSON = date;
        for (auto* quest : {"Defeat", "Capture", "Survive"})
            enemy.LoreQuestStatesByQuestID[quest].CompletedTimeDateJSON = date;
        account->unlockedSkinDictonary["headgear_" + id].styleIndexUnlocks = {0, 1, 2};
    }
    return account;
}

// The hero is built once outside the measured part. Each of the 50 rounds changes his experience
// first, so that no save finds the record as the last one left it.
const Benchmark hero{"saving a full-grown hero", "ms", AtMost(0.3), [] {
                         RunningGame game;
                         SaveManager saves;
                         saves.GameState = SaveManager::GetNewGameState();
                         saves.playerStateData = FullGrownHero();
                         return MiddleTime(50, [&] {
                             saves.playerStateData->EXP++;
                             // Both calls are measured together, so the writing is in the time as
                             // well as its preparation.
                             saves.SaveGameState();
                             saves.WriteNow();
                         });
                     }};

// Goes in through loading, with the account as the first of the pair and nothing as the second.
// Building and loading are done before the time is taken.
const Benchmark account{"saving a full-grown account", "ms", AtMost(3), [] {
                            RunningGame game;
                            SaveManager saves;
                            saves.LoadLocalData({FullGrownAccount(), nullptr});
                            return MiddleTime(50, [&] {
                                saves.SaveGameState();
                                saves.WriteNow();
                            });
                        }};

} // namespace
