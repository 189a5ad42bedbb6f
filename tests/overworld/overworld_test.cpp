// From the choice of a land into a run, and what the town hall opens.
#include "app/scene_transition_manager.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "core/asset_data_manager.h"
#include "core/game_events.h"
#include "core/game_state.h"
#include "core/game_test.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "overworld/overworld_manager.h"
#include "overworld/overworld_manager_townhall_upgrade.h"
#include "overworld/overworld_map.h"
#include "overworld/select_zone_button.h"
#include "overworld/zone_area.h"
#include "overworld/zone_selection_view.h"
#include "run/tutorial_run.h"

namespace {

struct RunListener : Referable {
    std::vector<std::string> runs; // that were announced
    void Note(const OnRunStartedEvent& run) { runs.push_back(run.RunType + " " + run.Zone); }
};

class OverworldTest : public GameTest {
protected:
    void SetUp() override { ASSERT_LT(StartGame(), 5); }

    // Clears the zone and map before the base state is made, so the hero arrives without a run
    // under way. A test that needs him in the account as well must put him there first and pass
    // the same record.
    void Open(HeroRecord hero = NewHero(), Scene scene = Scene::Overworld) {
        hero->zoneLevel.clear();
        hero->currentMapData.clear();
        Saves().InitBaseState(hero);
        Game().sceneTrantitionManager->ChangeScene(scene);
        Run(5);
    }
    // Finds the view anew at each call, so no pointer outlives a change of scene. It works only
    // while the overworld is showing.
    static std::string Selected() { return Scenes::FindFirst<ZoneSelectionView>()->SelectedZone()->name; }
    static vec3 CameraPlace() { return Camera::Main()->GetTransform().Position(); }

    RunListener listener;
    // Called after Open, so the list holds only what is announced from then on.
    void ListenToRuns() { Game().persistentEventSystem.AddEventListener(&listener, &RunListener::Note); }
};

TEST_F(OverworldTest, LeadsIntoARunOfTheChosenZone) {
    Account().TownHallUpgrades.PurchasedUpgrades = {5102}; // the way to the Patch
    Account().summonedSlimesByClass = {NewHero()};
    Open(Account().summonedSlimesByClass[0]);
    ListenToRuns();
    EXPECT_EQ(Selected(), "Patch_Easy");
    Tap("Patch_Medium"); // closed: says what is missing
    Run(0.5f);
    Wait("\"The Basin must be deeper first.\"");
    EXPECT_EQ(Selected(), "Patch_Easy");
    Drag("Patch_Easy", "Start", 0.5f); // a drag that begins on a stone moves the map
    Run(1);
    EXPECT_EQ(Selected(), "Patch_Easy");

    // No stone is tapped after this: changing the land must by itself move the choice to a zone of
    // that land.
    Tap("Lands/Tab#2");
    Run(2);
    EXPECT_EQ(Selected(), "Ruins_Easy") << "the land on the screen";
    Tap("Start");
    // The second tap must not begin a second run; the list below allows exactly one announcement.
    Tap("Start");
    Run(3);
    EXPECT_EQ(Scenes::Active().name, "MapV2");
    EXPECT_EQ(listener.runs, std::vector<std::string>{"Run Ruins_Easy"});
    auto& hero = *Game().CurrentPlayerState();
    EXPECT_EQ(hero.zoneLevel, "Ruins_Easy");
    EXPECT_THAT(hero.currentMapData, testing::HasSubstr("Map_"));
    // Compares addresses: the account must hold the very record that is being played, not an equal
    // copy.
    EXPECT_EQ(Account().currentDeravState.get(), &hero);
    EXPECT_TRUE(Account().summonedSlimesByClass.empty()) << "what the armory sells isn't for him any more";
}

TEST_F(OverworldTest, ShowsWhichPetsCanStillBeTamed) {
    Account().TownHallUpgrades.PurchasedUpgrades = {5102, 32964}; // the stable
    // With the dog already unlocked its sign on the map must be gone, while the porcupine, not in
    // the list, still shows.
    Account().PetsState.AllUnlockedPetsIDs = {"dog"};
    Open();
    EXPECT_FALSE(Find("Patch/Dog").IsActiveInTree());
    EXPECT_TRUE(Find("Patch/Porcupine").IsActiveInTree());
}

TEST_F(OverworldTest, TheDoorstepBeginsAnewWithItsOwnHero) {
    Open();
    ListenToRuns();
    Tap("Lands/Tab#1");
    Run(2);
    Tap("Row/First");
    Tap("Start");
    Run(3);
    auto& hero = *Game().CurrentPlayerState();
    EXPECT_EQ(hero.Class, "WARRIOR_TUTORIAL");
    EXPECT_EQ(hero.GameSeed, "123");
    EXPECT_EQ(hero.currentMapData, "Tutorial_Zone");
    // One start announces two runs, and their order counts: first the definition, then the zone
    // itself.
    EXPECT_EQ(listener.runs, (std::vector<std::string>{"Run TutorialZoneDefinition", "Run Tutorial_Zone"}));
}

TEST_F(OverworldTest, TheFirstLessonPaysAndCountsOnce) {
    // Ends the current run as won and returns what it changed: gold and runs as differences, but
    // the tower states as their full number. The hero's gold is set to 40 each time, so both runs
    // end with the same purse.
    auto finish = [this] {
        auto& account = Account();
        float gold = account.Gold;
        int runs = account.totalRuns;
        Game().playerState->Gold = 40;
        Game().SavePlayerState();
        Game().FinishRun(true);
        Wait("TallyScreenPopup");
        Run(1);
        return std::tuple{account.Gold - gold, account.totalRuns - runs, account.AllTowerStates.size()};
    };
    Account().TownHallUpgrades.PurchasedUpgrades = {38614}; // the deeper Basin, which makes champions
    StartTutorialRun("4711");
    Run(3);
    EXPECT_EQ(finish(), (std::tuple{50, 1, 1}));
    // The first run left one tower state, and finish counts them all; without this the second
    // result would show 1 even if nothing was added.
    Account().AllTowerStates.clear();
    // Puts a hero in the armory and opens the map with him. The lesson is played by a hero of its
    // own, so this one must still be in the list at the end, unlike the hero who sets out for the
    // Ruins.
    Account().summonedSlimesByClass = {NewHero()};
    Open(Account().summonedSlimesByClass[0]);
    Tap("Lands/Tab#1");
    Run(2);
    Tap("Row/First");
    Tap("Start");
    Run(3);
    EXPECT_EQ(finish(), (std::tuple{0, 0, 0}));
    Wait("\"The first lesson pays only once.\"");
    EXPECT_EQ(Account().summonedSlimesByClass.size(), 1u) << "he still waits";
}

TEST_F(OverworldTest, ChampionsChooseADifficultyOfTheTower) {
    auto champion = NewHero();
    champion->isChampion = true;
    // Both are set before the map opens: the hero's flag and the unlocked tower together make the
    // tower the land on offer.
    Account().TownHallUpgrades.isEndlessTowerUnlocked = true;
    Open(champion);
    ListenToRuns();
    EXPECT_EQ(Selected(), "Tower_Easy");
    Tap("Tower_Medium"); // the town hall doesn't sell it yet
    Run(0.5f);
    Wait("\"First reach the Clock's top at an easier hour.\"");
    Tap("Start");
    EXPECT_EQ(listener.runs, std::vector<std::string>{"Tower Tower_Easy"});
    EXPECT_EQ(Game().CurrentPlayerState()->currentMapData, "Tower_Floor");
}

TEST_F(OverworldTest, TheCameraStaysOverTheMap) {
    Open();
    float before = CameraPlace().z;
    for (int i = 0; i < 12; i++) {
        Drag("Hud/Safe", "Back", 0.1f);
        Run(0.2f);
    }
    // Twelve short drags must carry the camera more than 500 along z, and the button must still
    // answer a tap afterwards.
    EXPECT_GT(CameraPlace().z, before + 500);
    Tap("Back");
    Run(3);
    EXPECT_EQ(Scenes::Active().name, "City");
}

TEST_F(OverworldTest, AFingerReachesEveryStoneOfTheChosenLand) {
    // Buys every upgrade there is, so that no stone is closed and each tap has to change the
    // choice.
    for (auto& upgrade : AssetDataManager::Instance()->townhallUpgradeScriptables)
        Account().TownHallUpgrades.PurchasedUpgrades.push_back(upgrade->upgradeID);
    // The shapes run from 3:4 (1536 x 2048) to 9:20 (1080 x 2400); 1080 x 1920 and 720 x 1280
    // share one shape at two resolutions.
    const struct {
        int width, height;
    } screens[] = {{1080, 1920}, {1080, 2400}, {720, 1280}, {1536, 2048}};
    for (bool isChampion : {false, true}) {
        auto hero = NewHero();
        hero->isChampion = isChampion;
        Open(hero);
        for (auto& [width, height] : screens) {
            SCOPED_TRACE(std::to_string(width) + " x " + std::to_string(height));
            Screen::Resize(width, height);
            // Asked for again inside the loops, since Open changes the scene for each hero and
            // brings its own map.
            auto& lands = OverworldManager::Instance()->currentMapInstance->Areas();
            for (size_t i = 0; i < lands.size(); i++) {
                // Tabs count from one, so land 0 is Tab#1; a champion's tab is addressed without a
                // number.
                Tap(isChampion ? "Lands/Tab" : "Lands/Tab#" + std::to_string(i + 1));
                Run(2);
                // The camera follows the chosen one: both ends must be in reach of each other.
                auto stones = lands[i]->ZoneLevel;
                // Stones A, B, C become A, B, C, A, C: from the last one the finger must reach the
                // first, and from there the last again.
                stones.insert(stones.end(), {stones.front(), stones.back()});
                for (auto& stone : stones) {
                    Tap(stone->GetObject().name);
                    Run(1.5f);
                    EXPECT_EQ(Selected(), stone->zoneDefinition->name);
                }
            }
        }
    }
}

TEST_F(OverworldTest, ShowsWhatTheTownHallHasOpened) {
    struct Case {
        std::vector<int> purchases;
        bool opensLand;
    };
    // With 5102 alone the new land is shown and its popup has to be closed. With 5202 bought as
    // well nobody closes anything, so the scene must go on to the city unaided.
    for (auto& test : {Case{{5102}, true}, Case{{5102, 5202}, false}}) {
        Account().TownHallUpgrades.PurchasedUpgrades = test.purchases;
        Game().sceneTrantitionManager->ChangeScene(Scene::OverworldTownHallUpgrade);
        Run(3);
        if (test.opensLand) {
            Wait("NewItemsUnlockPopup");
            Run(1);
            Tap("NewItemsUnlockPopup/Panel/Close");
        }
        Run(5);
        EXPECT_EQ(Scenes::Active().name, "City");
    }

    Account().TownHallUpgrades.PurchasedUpgrades = {38618}; // no way to anywhere
    Game().sceneTrantitionManager->ChangeScene(Scene::OverworldTownHallUpgrade);
    Run(3);
    EXPECT_EQ(Scenes::Active().name, "City");
    // Exactly one error belongs to this case; the scene still has to leave for the city.
    EXPECT_EQ(TakeErrors().size(), 1);
}

TEST_F(OverworldTest, ShowsANewLandAlsoAfterAKill) {
    Open();
    Account().TutorialsCompleted = {1000};
    Definitions::Find<TownHallUpgradeScriptable>("TownHallUpgrades/PathToThePatch")->ApplyUpgrade(TownHall());
    // The purchase must be saved before the first kill, or the restarted game would know nothing
    // of the new land.
    Saves().SaveGameState();
    // The popup is killed while open, twice, and must return after each start. Only closing it, on
    // the third showing, settles what is owed.
    for (int times : {1, 2}) {
        Wait("NewItemsUnlockPopup");
        EXPECT_EQ(Get("NewItemsUnlockPopup/Panel/Content/Name.Label.text"), "\"The Wild Patch\"");
        Kill();
        Start("Menu");
        Wait("TapToStart");
        Run(times);
        Tap("TapToStart");
    }
    Wait("NewItemsUnlockPopup");
    Run(1);
    Tap("NewItemsUnlockPopup/Panel/Close");
    Wait("ShrinePanel");
    EXPECT_FALSE(OverworldManagerTownhallUpgrade::IsOwed());
}

} // namespace
