/*
 * Follows heroes through battles, deaths and the end of their runs, and checks what reaches the
 * account and the disk. Begin hands a hero record to the game, which plays it as the live
 * PlayerState; SavePlayerState carries changes of the live state into the record and also notices
 * a death. FinishRun then moves the gains to the account and lets go of the hero. Tests about
 * kills either restart the game or read the save after each frame, since that is what a restart
 * would find.
 */
#include "app/popup_manager.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/pet_scriptable.h"
#include "battle/combatants/player.h"
#include "battle/flow/automatic_battle.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/encounter_data.h"
#include "classes/class_scriptable.h"
#include "core/asset_data_manager.h"
#include "core/game_events.h"
#include "core/game_test.h"
#include "core/live_scene.h"
#include "core/seed_manager.h"
#include "core/seeded_systems.h"
#include "engine/numbers.h"
#include "engine/storage/preferences.h"
#include "gifts/gift_popup.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "modes/daily_run_manager.h"
#include "run/battle_rewards.h"
#include "run/run.h"
#include "zones/zone_manager.h"

namespace {

// With this upgrade bought, a won story run turns its hero into a champion with a tower of his
// own.
constexpr int shrineUpgrade = 38614;

class RunTest : public GameTest {
protected:
    void SetUp() override { ASSERT_LT(StartGame(), 5); }

    // The record returned is the one the game goes on working with, so a test can hold it and see
    // what has been written into it.
    HeroRecord Begin(HeroRecord hero = NewHero()) {
        Game().ContinueGame(hero, true);
        return hero;
    }
    // Sets up the encounter by hand instead of walking to it. Tile 4 is where the hero stands, and
    // it is the tile that must be marked as completed after the victory.
    void MeetASnail() {
        Begin();
        Run(3);
        ASSERT_EQ(Scenes::Active().name, "MapV2");
        std::vector<Shared<EnemyAIBase>> enemies{Definitions::Find<EnemyAIBase>("Enemies/MossSnail")};
        ASSERT_TRUE(enemies[0]);
        Game().EncounterData = std::make_shared<EncounterData>(enemies, "RuinsEnviroment", false, false, 1);
        Game().CurrentPlayerState()->playerTileIndex = 4;
        Game().StartBattle();
        Run(3);
        ASSERT_TRUE(Game().InBattle());
    }
    static PlayerState& Live() { return *Game().playerState; }
    // Life at 0 does nothing by itself; the save that follows notices it and starts whatever a
    // death brings.
    static void Die() {
        Live().baseStats.CurrentHP = 0;
        Game().SavePlayerState();
    }
};

TEST_F(RunTest, GoesOnFromTheLastStepAfterTheGameWasKilled) {
    auto id = Begin()->id;
    Live().EXP = 1;
    Live().Gold = 12;
    Game().SavePlayerState();
    Kill();

    ASSERT_LT(StartGame(), 5);
    Run(1);
    ASSERT_TRUE(Game().playerState);
    EXPECT_EQ(Live().id, id);
    EXPECT_EQ(Live().Gold, 12);
    EXPECT_EQ(Live().GameSeed, "123");
    // After loading, the account and the game must share one record. With two equal copies, later
    // changes would reach only one of them.
    EXPECT_EQ(Account().currentDeravState, Game().CurrentPlayerState());
}

TEST_F(RunTest, IsLeftAloneByBattlesBesideIt) {
    Begin();
    Run(3);
    auto hero = Game().playerState;
    auto saved = ToSaveText(*Game().CurrentPlayerState());
    // Draws from a copy of the generator, which tells the next number without using it up. If a
    // battle beside the run took even one number from the original, the draw at the end would
    // differ.
    auto next = SeededRandom(*SeedManager::Instance()->RunRandom).Next();
    for (auto* enemy : {"MossSnail", "GnomeKing"}) {
        std::vector<Shared<EnemyAIBase>> enemies{Definitions::Find<EnemyAIBase>("Enemies/" + std::string(enemy))};
        auto battle = AutomaticBattle::Play(std::make_shared<EncounterData>(enemies, "", false, false, 1),
                                            PlayerState::NewHero(*Game().GetDeravClass(PlayerClass::THIEF)), 5);
        EXPECT_TRUE(battle.ended);
        // Compares texts, not pointers. The new thief beats the snail and loses to the GnomeKing,
        // so both outcomes are shown to leave the run alone.
        EXPECT_EQ(battle.won, enemy == std::string("MossSnail"));
    }
    EXPECT_EQ(Game().playerState, hero);
    EXPECT_FALSE(Game().EncounterData);
    EXPECT_EQ(ToSaveText(*Game().CurrentPlayerState()), saved);
    EXPECT_EQ(SeedManager::Instance()->RunRandom->Next(), next);
}

// From the map into a battle, out of it as the winner, and on after the game was killed.
TEST_F(RunTest, LeadsThroughABattleAndBack) {
    MeetASnail();
    auto snail = Game().EncounterData->EnemyBrainInstance[0]->enemyName;
    // During a battle the current state is another object than the hero of the map, so what
    // happens in the fight has to be carried back at its end.
    EXPECT_NE(Game().RealCurrentPlayerState(), &Live());
    auto& battle = *BattleManager::Instance();
    // A small wound that must still be there after the battle and the restart, when life is
    // compared with its maximum. The 1000 on the next line is meant to fell the snail in one blow.
    battle.Player->CalculateAndApplyDamage(5, Element::normal, false, true, false);
    battle.Enemy()->CalculateAndApplyDamage(1000, Element::normal, false, true, false);
    Wait("VictoryPopup", 20);
    Run(4);
    Tap("VictoryPopup/Panel/Content/Continue");
    for (int i = 0; i < 10 && Game().InBattle(); i++) Run(1);
    Run(1);
    ASSERT_EQ(Scenes::Active().name, "MapV2");

    Kill();
    ASSERT_LT(StartGame(), 5);
    Run(1);
    auto& hero = *Game().CurrentPlayerState();
    EXPECT_EQ(hero.enemiesFighted, std::vector{snail});
    EXPECT_EQ(hero.completedTile, std::vector{4});
    // Experience may have been turned into a level, so the two are added: either way the sum must
    // be above the 1 of a hero who has gained nothing.
    EXPECT_GT(hero.EXP + hero.currentStats.Level, 1);
    EXPECT_LT(hero.currentStats.CurrentHP, hero.currentStats.MaxHP());
}

// Whatever is on the disk after a frame of a victory: the hero before the battle, or all that it has brought.
TEST_F(RunTest, AKillFindsABattleUnfoughtOrWonWhole) {
    MeetASnail();
    // Reduces a hero to the values that a victory changes, so that two states can be compared as a
    // whole. Inventory and backpack are counted together, since a card may land in either.
    auto inDisk = [](const PlayerStateData& hero) {
        return std::tuple(hero.EXP, hero.currentStats.Level, hero.Gold, hero.Inventory.size() + hero.backPack.size(),
                          hero.currentStats.CurrentHP, hero.enemiesFighted.size(), hero.completedTile.size());
    };
    auto before = inDisk(*Game().CurrentPlayerState());
    auto& battle = *BattleManager::Instance();
    battle.Player->CalculateAndApplyDamage(5, Element::normal, false, true, false);
    battle.Enemy()->CalculateAndApplyDamage(1000, Element::normal, false, true, false);
    // Equal states fall together in the set, so its size tells how many different ones a kill
    // could have found. A third would be a victory written in part.
    std::set<decltype(before)> states;
    for (int frame = 0; frame < 200; frame++, Frame::Step(0.05f)) {
        SaveManager::Records saved;
        ASSERT_TRUE(SaveManager::GetStateFromLocalSave(saved));
        ASSERT_TRUE(saved.playerStateData);
        states.insert(inDisk(*saved.playerStateData));
        // The hero is in the save twice, by himself and within the account, and both must tell the
        // same at each frame.
        EXPECT_EQ(inDisk(*saved.GameState->currentDeravState), inDisk(*saved.playerStateData));
        // Five steps of 0.05 make a quarter of a second. By then the victory must have been
        // written, long before its popup is answered.
        if (frame == 5) {
            EXPECT_EQ(states.size(), 2u) << "the foe still falls, but the victory should be safe";
        }
    }
    EXPECT_EQ(states.size(), 2u);
    EXPECT_TRUE(states.contains(before));
    EXPECT_TRUE(states.contains(inDisk(*Game().CurrentPlayerState())));
}

TEST_F(RunTest, TakesExperienceOfABattleAndOneLevelAtMost) {
    auto& thresholds = Game().GetDeravClass(PlayerClass::WARRIOR)->LevelThresholds;
    int last = thresholds.back();
    struct Case {
        int level, exp, earned, levelAfter, expAfter;
    };
    // With t as the first threshold: t - 1 and nothing earned stays at level 1; t - 1 + 3 gives
    // level 2 with 2 left over; 1000 gives a single level and keeps 1000 - t, however many levels
    // that might pay for. At level 99 the last threshold of the list applies and is used up
    // exactly.
    for (auto& test : {Case{1, thresholds[0] - 1, 0, 1, thresholds[0] - 1}, Case{1, thresholds[0] - 1, 3, 2, 2},
                       Case{1, 0, 1000, 2, 1000 - thresholds[0]}, Case{99, 0, last, 100, 0}}) {
        auto hero = Begin();
        hero->SavedEventData = Live().SavedEventData = "an event";
        hero->playerTileIndex = 4;
        Live().baseStats.Level = test.level;
        Live().EXP = test.exp;
        Game().SaveBattleState(test.earned, 2.5f);
        EXPECT_EQ(Live().baseStats.Level, test.levelAfter);
        EXPECT_EQ(hero->EXP, test.expAfter);
        EXPECT_EQ(hero->pendingLevelUpSelectionCount, test.levelAfter - test.level);
        EXPECT_EQ(hero->Gold, 2.5f);
        EXPECT_EQ(hero->completedTile, std::vector{4});
        EXPECT_EQ(hero->SavedEventData, "");
        // Reads the flag and clears it in one go, so that the next case can't pass on what this
        // one has set.
        EXPECT_TRUE(std::exchange(Game().propagateFromLastCompletedMapTile, false));
    }
}

TEST_F(RunTest, IsPaidInWholeCoins) {
    Begin();
    Live().AddPerk(AssetDataManager::Instance()->AllPerksByID().at(639816), false); // greedy
    EncounterData encounter({Definitions::Find<EnemyAIBase>("Enemies/MossSnail")}, "", false, false, 1);
    for (int seed = 0; seed < 10; seed++) {
        SeedSubSystem random(seed);
        bool hasRoom = true;
        float extra = BattleRewards::Take(encounter, Live(), random, hasRoom).extraEarnedGold;
        EXPECT_GT(extra, 0);
        // Only a whole number equals its own rounding. Ten seeds are tried because the extra gold
        // may depend on chance.
        EXPECT_EQ(extra, Round(extra));
    }
}

TEST_F(RunTest, EndsOnceAndBanksWhatWasGathered) {
    for (bool won : {false, true})
        for (bool shrine : {false, true}) {
            // Each of the four combinations starts with a new account, or the totals of the one
            // before would be added.
            Account() = *SaveManager::GetNewGameState();
            if (shrine) Account().TownHallUpgrades.PurchasedUpgrades = {shrineUpgrade};
            Account().resources.ResourcesMap() = {{"Wood", 10}};
            Account().summonedSlimesByClass = {NewHero()};
            auto hero = Begin();
            hero->mapLevel = 2;
            hero->completedTile = {1, 2};
            hero->resources.ResourcesMap() = {{"Wood", 4}};
            Live().Gold = 13.5f;
            Live().baseStats.CurrentHP = 5;

            // Ending the run a second time, and saving after it, must change nothing: the run is
            // counted and paid once.
            for (int again = 0; again < 2; again++) Game().FinishRun(won);
            Game().SavePlayerState();
            EXPECT_EQ(Account().totalRuns, 1);
            EXPECT_EQ(Account().Gold, 14 + 4); // and the tally's share on top
            // The 10 wood of the account and the 4 of the run make 14, and the tally adds 1. The
            // gold above works the same way: 13.5 is banked as 14.
            EXPECT_EQ(Account().resources.ResourcesMap()[0].amount, 14 + 1);
            EXPECT_EQ(Account().totalRunsCompleted, won);
            EXPECT_EQ(Account().zonesCompleted,
                      won ? std::vector<std::string>{"Ruins_Easy"} : std::vector<std::string>{});
            EXPECT_TRUE(Account().summonedSlimesByClass.empty());
            EXPECT_FALSE(Account().currentDeravState);
            EXPECT_FALSE(Game().CurrentPlayerState());
            Saves().WriteNow();
            EXPECT_FALSE(Preferences::Has(SaveManager::CHARACTER_SAVE_PATH));

            // Only a victory with the shrine makes a champion, so one of the four combinations
            // goes on to the checks below.
            ASSERT_EQ(Account().AllTowerStates.size(), size_t(won && shrine));
            EXPECT_EQ(Account().TownHallUpgrades.isEndlessTowerUnlocked, won && shrine);
            if (Account().AllTowerStates.empty()) continue;
            // The champion starts his tower afresh: gold and completed tiles are gone, and life is
            // full although the run ended with 5.
            auto& champion = *Account().AllTowerStates[0].Champion;
            EXPECT_TRUE(champion.isChampion);
            EXPECT_EQ(champion.mapLevel, 0);
            EXPECT_TRUE(champion.completedTile.empty());
            EXPECT_EQ(champion.Gold, 0);
            EXPECT_EQ(champion.currentStats.CurrentHP, champion.currentStats.MaxHP());
        }
}

// What is on the disk after each frame is what a kill would leave.
TEST_F(RunTest, AKillNeitherLosesNorDoublesWhatARunBrings) {
    for (bool won : {false, true}) {
        Account() = *SaveManager::GetNewGameState();
        auto hero = Begin();
        Run(3);
        hero->resources.ResourcesMap() = {{"Wood", 4}};
        Live().Gold = 20;
        Game().SavePlayerState();
        // Gives the save time to reach the disk, so that the run with its 20 gold is there before
        // it ends.
        Run(0.1f);
        Game().FinishRun(won);
        auto gold = Account().Gold, wood = Account().resources.ResourcesMap()[0].amount;
        int withRun = 0, ended = 0;
        for (int frame = 0; frame < 20; frame++, Frame::Step(0.05f)) {
            SaveManager::Records saved;
            ASSERT_TRUE(SaveManager::GetStateFromLocalSave(saved));
            // A hero in the save means that the run goes on after a kill. The account must then
            // have none of the gains; without him it must have them all. Anything between would
            // lose the gold or pay it twice.
            bool goesOn = saved.playerStateData != nullptr;
            (goesOn ? withRun : ended)++;
            EXPECT_EQ(saved.GameState->currentDeravState != nullptr, goesOn);
            EXPECT_EQ(saved.GameState->Gold, goesOn ? 0 : gold);
            EXPECT_EQ(saved.GameState->totalRuns, !goesOn);
            auto& resources = saved.GameState->resources.ResourcesMap();
            EXPECT_EQ(resources.empty() ? 0 : resources[0].amount, goesOn ? 0 : wood);
            EXPECT_EQ(goesOn ? saved.playerStateData->Gold : 20, 20);
        }
        EXPECT_GT(ended, 0);
        // The first look is taken before any frame has passed, so it may still find the run. From
        // the first frame on, the end must be on the disk.
        EXPECT_LE(withRun, 1);
        Gone("GreatMomentPopup");
        Tap("TallyScreenPopup/Panel/Bottom/Continue");
        Run(3);
    }
}

TEST_F(RunTest, AnotherHeroTakesNothingFromTheStory) {
    auto story = Begin();
    // Not saved on purpose: the story's hero must be written when the daily one takes his place,
    // or these 9 would be lost with the kill.
    Live().EXP = 9;
    auto daily = NewHero(PlayerClass::THIEF);
    daily->IsDailyRun = true;
    Begin(daily);
    Kill();
    ASSERT_LT(StartGame(), 5);
    ASSERT_TRUE(Account().currentDeravState);
    EXPECT_EQ(Account().currentDeravState->id, story->id);
    EXPECT_EQ(Account().currentDeravState->EXP, 9);
}

TEST_F(RunTest, AFallenChampionLeavesTheStoryAlone) {
    auto story = Begin(), champion = NewHero(PlayerClass::THIEF);
    Account().summonedSlimesByClass = {NewHero()};
    champion->isChampion = true;
    Account().AllTowerStates = {{.Champion = champion}};
    Begin(champion);
    EXPECT_EQ(Account().currentDeravState, story);
    Die();
    EXPECT_TRUE(Account().AllTowerStates.empty());
    EXPECT_EQ(Account().currentDeravState, story);
    // The end of a story run empties this list; the fall of a champion must not.
    EXPECT_EQ(Account().summonedSlimesByClass.size(), 1u);
    EXPECT_FALSE(Game().CurrentPlayerState());
}

TEST_F(RunTest, WhoeverReachesTheTopOfTheTowerIsRememberedForEver) {
    auto champion = NewHero(PlayerClass::THIEF);
    champion->isChampion = true;
    champion->zoneLevel = "Tower_Medium";
    champion->resources.ResourcesMap() = {{"Wood", 4}};
    // The shrine is there, yet a champion who wins gets no new tower: his entry moves from the
    // towers to the hall of fame with its difficulty and resets.
    Account().TownHallUpgrades.PurchasedUpgrades = {shrineUpgrade};
    Account().AllTowerStates = {
        {.Champion = champion, .CurrentFloor = 15, .TowerDifficultyLevel = 1, .TotalResets = 2}};
    Begin(champion);
    Game().FinishRun(true);
    Kill();
    ASSERT_LT(StartGame(), 5);
    EXPECT_TRUE(Account().AllTowerStates.empty());
    ASSERT_EQ(Account().HallOfFameSlimes.size(), 1u);
    auto& entry = Account().HallOfFameSlimes[0];
    EXPECT_EQ(entry.Champion->id, champion->id);
    EXPECT_EQ(entry.TowerDifficultyLevel, 1);
    EXPECT_EQ(entry.TotalResets, 2);
    EXPECT_EQ(Account().resources.ResourcesMap()[0].amount, 4);
    // Neither count can be negative, so a sum of 0 means that both are 0: a climb is not counted
    // as a run.
    EXPECT_EQ(Account().totalRuns + Account().totalRunsCompleted, 0);
    EXPECT_TRUE(Account().zonesCompleted.empty());
    EXPECT_FALSE(Game().CurrentPlayerState());
}

TEST_F(RunTest, SeededRunsCountForNothingElse) {
    for (bool daily : {false, true}) {
        auto hero = NewHero();
        (daily ? hero->IsDailyRun : hero->IsCustomRun) = true;
        // Both kinds of run have an entry under the same seed. Only the end of the daily run may
        // take it away, which the last check of the loop tells apart.
        DailyRunManager::Instance()->dailySeed = "123";
        Account().DailyRunState.LatestDailyRunStatesBySeed["123"].RunData = hero;
        Begin(hero);
        EXPECT_FALSE(Account().currentDeravState);
        Game().FinishRun(true);
        EXPECT_EQ(Account().totalRuns, 0);
        EXPECT_TRUE(Account().zonesCompleted.empty());
        EXPECT_TRUE(Account().AllTowerStates.empty());
        EXPECT_EQ(Account().DailyRunState.LatestDailyRunStatesBySeed.Contains("123"), !daily);
    }
}

TEST_F(RunTest, AGuardianAngelSavesOnce) {
    auto hero = NewHero();
    hero->CurrentPerks = {370580};
    Begin(hero);
    ASSERT_TRUE(hero->HasGuardianAngelPerk());
    Die();
    EXPECT_EQ(Live().baseStats.CurrentHP, Live().baseStats.MaxHP());
    EXPECT_TRUE(hero->HasResurrectedGuardianAngelPerk);
    // The perk is still there, but its flag is set, so the second death is not undone and life
    // doesn't come back to full.
    Die();
    Run(0.1f);
    EXPECT_NE(Live().baseStats.CurrentHP, Live().baseStats.MaxHP());
}

// Whoever has got up already, and champions, whom nobody asks.
TEST_F(RunTest, AGuardianAngelSavesWhoMayNotRise) {
    for (bool champion : {true, false}) {
        auto hero = NewHero();
        hero->CurrentPerks = {370580};
        if (champion) {
            Account().TownHallUpgrades.PurchasedUpgrades = {shrineUpgrade};
            Begin(hero);
            // The angel is used up before the victory. The champion made from this hero must have
            // it again, which his first death in the tower shows.
            Die(); // it is spent in the story
            Game().FinishRun(true);
            Run(1);
            hero = Account().AllTowerStates.at(0).Champion;
            ::Run::Start(hero, ZoneManager::Instance()->GetZoneByName("Tower_Easy"));
        } else {
            // He can't be offered the question again, so the angel has to step in without it.
            hero->hasResurrected = true;
            Begin(hero);
        }
        Run(3);
        Die();
        EXPECT_EQ(Live().baseStats.CurrentHP, Live().baseStats.MaxHP());
        EXPECT_EQ(Game().CurrentPlayerState(), hero);
        Die();
        EXPECT_FALSE(Game().CurrentPlayerState()) << "once";
        Kill();
        StartGame();
    }
}

TEST_F(RunTest, AFallenHeroGetsUpOnce) {
    auto hero = Begin();
    Run(3);
    // With 50 as the base, the 15 expected below are 30 percent of it.
    Live().baseStats.BaseMaxHp = 50;
    Die();
    Game().SavePlayerState(); // asks no second time
    Wait("ResurrectPopup");
    // Fifteen rounds of 0.2 make 3 seconds in which a tap on No must do nothing, lest a finger
    // still busy with the game give the hero up.
    for (int i = 0; i < 15; i++) { // the question has not been read yet
        Run(0.2f);
        Tap("ResurrectPopup/Panel/Content/No");
    }
    Tap("ResurrectPopup/Panel/Content/Yes");
    Gone("ResurrectPopup");
    EXPECT_EQ(hero->currentStats.CurrentHP, 15);
    EXPECT_TRUE(hero->hasResurrected);
    EXPECT_EQ(Account().totalRuns, 0);
    // The one chance is taken, so this death ends the run at once and counts it.
    Die();
    EXPECT_EQ(Account().totalRuns, 1);
    Wait("TallyScreenPopup");
}

TEST_F(RunTest, WoundedPetsStayInTheCityWhenTheRunIsWon) {
    auto& pets = AssetDataManager::Instance()->AllPets;
    auto pet = std::find_if(pets.begin(), pets.end(), [](auto& each) { return !!each->petItemHurt; });
    ASSERT_NE(pet, pets.end());
    for (bool won : {false, true}) {
        Begin();
        Run(3);
        // An empty inventory has room for both items, side by side in its first row, and holds no
        // others.
        Live().currentInventory->Init(PlayerState::inventorySize, {});
        // Two of the same pet are carried, yet its id may be listed only once. The lost run comes
        // first, so its empty list is checked before anything is unlocked.
        for (int i = 0; i < 2; i++) Live().AddItem(*(*pet)->petItemHurt, {i, 0}, true);
        Game().FinishRun(won);
        std::vector<std::string> expected;
        if (won) expected.push_back((*pet)->id);
        EXPECT_EQ(Account().PetsState.AllUnlockedPetsIDs, expected);
        auto open = PopupManager::Instance()->AllActivePopups();
        auto isGift = [](auto* popup) { return dynamic_cast<GiftPopup*>(popup); };
        EXPECT_EQ(std::ranges::any_of(open, isGift), won); // after the freed land
    }
    Wait("GiftPopup");
    Run(1);
    Gone("GreatMomentPopup");
    Tap("GiftPopup/Panel/More");
    Gone("GiftPopup");
}

TEST_F(RunTest, TheTutorialNeverStartsABattleUnarmed) {
    Begin(NewHero(PlayerClass::WARRIOR_TUTORIAL));
    // Takes the weapons away; StartBattle has to put the starting ones of the class back.
    Live().currentInventory->Init(PlayerState::inventorySize, {});
    Game().StartBattle();
    auto& items = Live().currentInventory->itemData;
    ASSERT_FALSE(items.empty());
    EXPECT_EQ(items[0].id, Live().currentClassData()->startingInventory->itemData[0].id);
}

TEST_F(RunTest, TellsTheSceneThatIsPlayed) {
    struct Listener : Referable {
        int heard = 0;
        void Hear() { heard++; }
    } map, battle;
    Begin();
    // Before any live scene exists there is nobody to tell, and saving must cope with that.
    EXPECT_FALSE(Game().GameEventSystem());
    Game().SavePlayerState();
    struct AScene : LiveScene {
        using LiveScene::LiveScene;
    };
    AScene city(LiveScene::Kind::City), mapScene(LiveScene::Kind::Map);
    // City and map are both alive here, and the map, made last, is the one that gets the events.
    EXPECT_EQ(Game().GameEventSystem(), &mapScene.GameEventSystem);
    EXPECT_EQ(Game().RealCurrentPlayerState(), &Live());
    mapScene.GameEventSystem.AddEventListener<OnStateModificatedEvent>(&map, &Listener::Hear);
    Game().SavePlayerState();
    AScene battleScene(LiveScene::Kind::Battle);
    battleScene.GameEventSystem.AddEventListener<OnStateModificatedEvent>(&battle, &Listener::Hear);
    Game().SavePlayerState();
    // The battle scene takes over from the map while that is still alive: the first save is heard
    // by the map alone, the second by the battle alone.
    EXPECT_EQ(map.heard, 1);
    EXPECT_EQ(battle.heard, 1);
}

TEST_F(RunTest, ASeedMeansTheSameForEverybody) {
    auto& seeds = *SeedManager::Instance();
    std::set<std::string> classes, zones;
    // Two hundred seeds are enough to bring up each class and zone at least once. As the texts are
    // fixed, the counts below don't vary from one test run to the next.
    for (int seed = 0; seed < 200; seed++) {
        auto text = std::to_string(seed);
        auto run = seeds.GenerateCustomRunData(text), again = seeds.GenerateCustomRunData(text);
        EXPECT_EQ(ToSaveText(run), ToSaveText(again));
        classes.insert(run.ClassName);
        zones.insert(run.ZoneName);
    }
    // A new class or zone that can be drawn changes these counts. The tutorial's class must stay
    // out of the draw.
    EXPECT_EQ(classes.size(), 8u);
    EXPECT_FALSE(classes.count("WARRIOR_TUTORIAL"));
    EXPECT_EQ(zones.size(), 18u);
}

} // namespace
