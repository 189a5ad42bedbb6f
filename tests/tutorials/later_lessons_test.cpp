// What a player is taught after the first run: the town, and each building, clock and arena when its time has come.
#include "app/popup_manager.h"
#include "arena/arena_manager.h"
#include "city/city_manager.h"
#include "city/city_ui.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "core/player_state.h"
#include "core/quest_events.h"
#include "core/run_mode_records.h"
#include "engine/script/names.h"
#include "engine/ui/pointer_system.h"
#include "modes/tower_map_popup.h"
#include "modes/tower_map_views.h"
#include "support/battle_player.h"
#include "tutorials/tutorial_data.h"
#include "tutorials/tutorial_manager.h"
#include "tutorials/tutorial_popup.h"
#include "tutorials/tutorial_steps.h"

using enum TutorialType;

namespace {

class LaterLessonsTest : public BattlePlayerTest {
protected:
    void PlayOn(const std::string& locale, int width, int height) {
        options.locale = locale;
        options.width = width;
        options.height = height;
    }
    // After the first run, or with more lessons than that.
    void Arrive(std::vector<TutorialType> completed = {}, const std::function<void(GameState&)>& prepare = nullptr) {
        StartGame();
        TutorialManager::isOn = true;
        Account().lastDailyRewardClaimTime = DateText(Calendar::UtcNow());
        TutorialManager::Instance()->CompleteFirstTutorials();
        for (auto lesson : completed) TutorialManager::Instance()->CompleteTutorial(lesson);
        if (prepare) prepare(Account());
        Saves().SaveGameState();
        GoIn();
    }
    void GoIn() {
        TutorialManager::isOn = true;
        Tap("TapToStart");
        Run(4);
    }
    static TutorialPopup* Lesson() {
        auto* lesson = Scenes::FindFirst<TutorialPopup>();
        return lesson && !lesson->IsClosing() ? lesson : nullptr;
    }
    static bool Knows(TutorialType lesson) { return TutorialManager::HasCompletedTutorial(lesson); }
    static std::string OpenPanel() { return CityManager::Instance()->UI().CurrentOpenFeature()->name; }

    // What the hand points at, and nothing else, until another lesson is there or none.
    void Follow(TutorialType tutorial) {
        for (int i = 0; i < 60 && !Lesson(); i++) Run(0.1f);
        ASSERT_TRUE(Lesson()) << NameOf(tutorial);
        ASSERT_EQ(Lesson()->Tutorial(), tutorial);
        for (int taps = 0; taps < 12 && Lesson() && Lesson()->Tutorial() == tutorial; taps++) {
            auto* step = Lesson()->CurrentStep();
            auto* target = step && !step->onlyLook ? TutorialSteps::Find(step->point) : nullptr;
            ExpectSpeechBesideItsTarget();
            if (target) Tap(NumberedPath(*target));
            else TapAnywhere();
            Run(0.8f);
        }
        EXPECT_FALSE(Lesson() && Lesson()->Tutorial() == tutorial) << NameOf(tutorial) << " doesn't end";
    }
    void ExpectSpeechBesideItsTarget() {
        auto& speech = Find("Lesson/Content/Speech");
        auto& frame = Find("Lesson/Content/Frame");
        if (!frame.IsActiveInTree()) return;
        Rect common = speech.GetRect()->WorldBounds().Intersect(frame.GetRect()->WorldBounds());
        EXPECT_TRUE(common.Size().x <= 0 || common.Size().y <= 0) << NameOf(Lesson()->Tutorial());
    }
    void TapAnywhere() {
        Input::Press(0, {540, 700});
        Run(0.05f);
        Input::Release(0);
    }
};

const std::vector<TutorialType> town = {City_IntroTutorial_Step_1, City_BuildArmory_Step_1, City_ArmoryUpgrade,
                                        City_IntroTutorial_Step_2};

TEST_F(LaterLessonsTest, LeadFromTheFirstArrivalIntoTheFirstFreeRun) {
    Arrive({}, [](auto& account) {
        account.Gold = 10;
        account.lastDailyRewardClaimTime = ""; // gifts have to wait
    });
    Follow(City_IntroTutorial_Step_1);
    EXPECT_EQ(OpenPanel(), "TownHall");
    Follow(City_BuildArmory_Step_1);
    EXPECT_TRUE(TownHall().isArmoryUnlocked());
    EXPECT_EQ(Account().Gold, 0);
    Follow(City_ArmoryUpgrade);
    EXPECT_EQ(Account().Gold, 0);
    Follow(City_IntroTutorial_Step_2);
    Run(3);
    Follow(ZoneSelection_Tutorial);
    Tap("Start");
    Wait("MapV2/Hud");
    for (auto lesson : town) EXPECT_TRUE(Knows(lesson)) << NameOf(lesson);
}

TEST_F(LaterLessonsTest, WaitForWhoeverLooksAroundFirst) {
    Arrive({City_IntroTutorial_Step_1});
    Follow(City_BuildArmory_Step_1);
    while (OpenPanel() != "Armory" || !PointerSystem::IsEnabled()) Run(0.1f);
    Tap("Bar/Shrine");
    EXPECT_EQ(OpenPanel(), "Shrine");
    Follow(City_ArmoryUpgrade);
    EXPECT_TRUE(Knows(City_ArmoryUpgrade));
}

TEST_F(LaterLessonsTest, LeaveWhoeverDressesUpInPeace) {
    auto known = town;
    known.push_back(Stylist_Step_1);
    Arrive(known, [](auto& account) { account.TownHallUpgrades.PurchasedUpgrades = {38618}; });
    Tap("NewHero/DressUp");
    Run(1);
    TutorialManager::Instance()->Forget(City_IntroTutorial_Step_2);
    QuestEvents::Instance()->OnReachedCity.Raise();
    Run(3);
    EXPECT_FALSE(Lesson());
    Tap("StylistPanel/Safe/Close");
    Follow(City_IntroTutorial_Step_2);
}

// Before a lesson is followed and right after it.
TEST_F(LaterLessonsTest, GoOnWhereTheGameWasKilled) {
    PlayOn("es", 1080, 2400);
    Arrive();
    auto killed = [&] {
        Kill();
        StartGame();
        GoIn();
    };
    for (auto lesson : town) {
        killed();
        Follow(lesson);
        if (lesson != town.back()) killed();
    }
    EXPECT_TRUE(TownHall().isArmoryUnlocked());
}

TEST_F(LaterLessonsTest, ReachWhoeverTouchesEverything) {
    PlayOn("en", 1536, 2048);
    Arrive();
    for (int seed = 1; seed < 40 && !Knows(town.back()); seed++) {
        PlayRestlessly(seed, 5);
        if (!Application::quitting && Scenes::Active().name == "City") continue;
        Kill();
        StartGame();
        GoIn();
    }
    for (auto lesson : town) EXPECT_TRUE(Knows(lesson)) << NameOf(lesson);
}

TEST_F(LaterLessonsTest, ExplainTheBasinOnceAndWhenAsked) {
    Arrive(town, [](auto& account) { account.TownHallUpgrades.PurchasedUpgrades = {38618, 38614}; });
    Follow(City_ShrineUpgrade_Step_1);
    Follow(Stylist_Step_1);
    Wait("StylistPanel");
    Kill();
    StartGame();
    GoIn();
    EXPECT_FALSE(Lesson());
    Tap("Modes/Help");
    Run(0.5f);
    Follow(City_ShrineUpgrade_Step_1);
    EXPECT_TRUE(Knows(City_ShrineUpgrade_Step_1));
}

TEST_F(LaterLessonsTest, ExplainTheClockToTheFirstChampion) {
    PlayOn("es", 1536, 2048);
    auto known = town;
    known.push_back(ZoneSelection_Tutorial);
    Arrive(known, [](auto& account) {
        auto champion = NewHero();
        champion->isChampion = true;
        champion->playerTileIndex = -1;
        account.AllTowerStates.push_back({.Champion = champion});
        account.TownHallUpgrades.isEndlessTowerUnlocked = true;
    });
    EXPECT_EQ(OpenPanel(), "EndlessTower");
    Follow(City_Tower_Step_1);
    Tap("Some/Climb");
    Run(4);
    EXPECT_FALSE(Lesson());
    Tap("Start");
    Wait("MapV2/Hud");
    Run(3);
    auto leaveTheHall = [] {
        auto* climb = PopupManager::Instance()->OpenPopup<TowerMapPopup>("TowerMapPopup");
        climb->GenerateNewMap();
        return climb;
    };
    auto& way = leaveTheHall()->Choices()[0]->GetObject();
    Run(0.6f);
    Tap(NumberedPath(way)); // sooner than anybody can explain it
    Run(5);
    EXPECT_FALSE(Knows(Tower_Revamp_Step_1));
    leaveTheHall();
    Run(1);
    Follow(Tower_Revamp_Step_1);
    EXPECT_TRUE(Knows(Tower_Revamp_Step_1));
}

TEST_F(LaterLessonsTest, LetTheOldChampionSpeakEachTime) {
    Arrive(town);
    for (int time : {1, 2}) {
        SCOPED_TRACE(time);
        Kill();
        Fight({"tower_warrior_unlock_enemy_derav"});
        Follow(Battle_Warrior_Final);
    }
}

TEST_F(LaterLessonsTest, BringThePlayerBackFromTheCardsOfAFoe) {
    Arrive(town);
    Kill();
    Fight({"PantryAnt"}, false, PlayerClass::THIEF);
    auto& looksAtFoe = BattleManager::Instance()->enemyBattleManager->playerOpensEnemyInventory;
    Run(0.4f);
    Tap("Places/Enemy1/PantryAnt");
    ASSERT_TRUE(looksAtFoe);
    while (!Knows(Thief_Tutorial)) {
        TapAnywhere();
        Run(0.8f);
    }
    EXPECT_FALSE(looksAtFoe);
}

TEST_F(LaterLessonsTest, ExplainTheArenaWithoutSpendingAnything) {
    PlayOn("es", 720, 1280);
    Arrive(town, [](auto& account) { account.TownHallUpgrades.PurchasedUpgrades = {38618, 34868}; });
    ArenaManager::StartRun(*Game().GetArenaDeravClass(PlayerClass::WARRIOR), false);
    ArenaManager::Instance()->ContinueRun();
    Wait("ArenaShop/Shop/Screen");
    for (int time : {1, 2}) {
        float gold = Game().playerState->Gold;
        for (int lesson = int(Arena_Intro_Step_1); lesson <= int(Arena_Intro_Step_12); lesson++)
            Follow(TutorialType(lesson));
        Run(1);
        EXPECT_FALSE(Lesson());
        EXPECT_TRUE(Knows(Arena_Intro_Step_12));
        EXPECT_EQ(Game().playerState->Gold, gold);
        if (time == 1) Tap("Safe/Help");
    }
}

} // namespace
