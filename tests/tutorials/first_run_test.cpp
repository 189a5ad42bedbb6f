// The first ten minutes: somebody who has never seen the game does what the hand shows, or anything else.
#include <fstream>
#include <sstream>

#include "app/popup_manager.h"
#include "app/question_popup.h"
#include "core/game_state_controller.h"
#include "core/player_state.h"
#include "engine/assets.h"
#include "engine/script/names.h"
#include "engine/script/script.h"
#include "items/item_data.h"
#include "map/map.h"
#include "map/map_tile.h"
#include "tutorials/pupil.h"
#include "tutorials/tutorial_steps.h"

using enum TutorialType;

namespace {

// Plays the lessons as a pupil would: FollowUntil repeats GoOn until its goal is met, and GoOn
// looks each time at what is open now and does one thing about it. Nothing about the progress is
// remembered here, so a test can kill the game and set out again in the middle of a loop.
class FirstRunTest : public PupilTest {
protected:
    FirstRunTest() { TutorialManager::isOn = true; }

    static bool IsInCity() { return Scenes::Active().name == "City"; }

    // After a Kill this goes on from what was saved, as the data folder is still the same.
    void SetOut() {
        StartGame();
        Tap("TapToStart");
        Run(3);
    }

    // From the story map of somebody who knows all lessons, and whose winners become champions.
    void PlayItAgain() {
        EnterCity([](GameState& account) {
            account.zonesCompleted = {"TutorialZoneDefinition"};
            account.TownHallUpgrades.PurchasedUpgrades = {38618, 38614};
            for (auto& lesson : Definitions::Folder<TutorialData>("TutorialData"))
                account.TutorialsCompleted.push_back(lesson->tutorialID);
        });
        Tap("NewHero/Go");
        Run(4);
        Tap("Lands/Tab#1");
        Run(2);
        Tap("Start");
        Wait("MapV2/Hud");
        Run(3);
        // Shown although the account has completed every lesson. A failure here leaves only this
        // method, but FollowUntil then takes no step.
        ASSERT_TRUE(IsShown(Map_Start_Step_1));
    }

    // From the story map through a map into a battle, and back to the city.
    void ExpectARunWithoutLessons() {
        Tap("Start");
        Wait("MapV2/Hud");
        Run(5);
        EXPECT_FALSE(Game().IsPlayingTutorial());
        EXPECT_FALSE(Lesson());
        EXPECT_TRUE(ObjectsCalled("MapArrow").empty());
        // The enemy is set by hand, which spares the walk to one.
        Game().EncounterData = Meet({"PantryAnt"}, false);
        Game().StartBattle();
        Run(10);
        EXPECT_FALSE(Lesson());
        EXPECT_GE(Hero().hand->cardsInHand(), 3);
        for (auto* button : {"Settings", "Ways/Leave", "ReturnToMenuPopup/Panel/Content/Yes"}) {
            Tap(button);
            Run(2);
        }
        EXPECT_TRUE(IsInCity());
    }

    void FollowUntilTheCity(const std::function<void()>& afterEachStep = [] {}) {
        FollowUntil(IsInCity, afterEachStep);
    }
    void FollowUntil(TutorialType lesson) {
        FollowUntil([&] { return IsShown(lesson); });
    }
    void FollowUntil(const std::function<bool()>& isThere, const std::function<void()>& afterEachStep = [] {}) {
        // Also ends in the city, at the first failure or after 1000 steps. Whoever gets to the
        // city without meeting the goal fails at the check below.
        for (int steps = 0; steps < 1000 && !isThere() && !IsInCity() && !HasFailure(); steps++) {
            try {
                GoOn();
            } catch (const std::runtime_error&) {
                Run(0.5f); // it moves: a moment later then
            }
            // Not in the city: a callback that kills the game or plays at random could lead away
            // again before the goal is checked.
            if (!IsInCity()) afterEachStep();
        }
        EXPECT_TRUE(isThere());
    }

    // One thing at a time: what the hand points at, else the one step forward that there is.
    void GoOn() {
        // The order counts: a lesson may point into a dialog, and a dialog may lie over a battle
        // or the map. What lies on top has to be dealt with first.
        if (Finger::IsBetweenScenes()) return Run(0.5f);
        if (Finger::Lesson()) return FollowTheHand();
        if (Finger::Dialog()) return Answer();
        if (BattleManager::Instance()) return Fight();
        if (auto* map = ::Map::Instance()) return Walk(*map);
        Run(0.5f);
    }

    bool TryTap(const std::string& name) {
        try {
            Tap(name);
            Run(0.5f);
            return true;
        } catch (const std::runtime_error&) {
            return false; // it isn't there, or not yet
        }
    }
    // Whatever there is to choose, then the button that leads on.
    void Answer() {
        TryTap("Options/LevelUpEnergy#1");
        TryTap("Cards/PerkView#1");
        // Only buttons inside the open dialog count, as others may have the same name. The first
        // tap that works ends the round, since the objects found before it may be gone.
        for (auto* button : {"\"Take it\"", "Yes", "Continue", "Fight", "Close", "Confirm"})
            for (auto* found : ObjectsCalled(button))
                if (Finger::Dialog() && found->IsBelow(Finger::Dialog()->GetObject()) && TryTap(NumberedPath(*found)))
                    return Run(1);
        Run(0.5f);
    }

    void Fight() {
        Run(1.5f); // a new hand flies in
        // Asked after the wait, in which the battle may have ended or a lesson begun.
        if (Scenes::FindFirst<TutorialPopup>() || !BattleManager::Instance() || IsOver()) return;
        if (!Hero().isCurrentTurn || !Hero().CanEndTurn()) return;
        auto* energy = TutorialSteps::Find("Energy");
        auto* card = TutorialSteps::Find("Card");
        // One energy for one card, then back to GoOn, which notices a lesson that this has brought
        // up. The turn ends once either of them is missing.
        if (energy && card) Drag(NumberedPath(*energy), NumberedPath(*card));
        else Tap("Hero/Tray/EndTurn");
        Run(0.5f);
    }

    void Walk(const ::Map& map) {
        // The arrow hangs below the tile that it marks, so the tile is found among its parents.
        // With no arrow, or while the map isn't ready, this only waits.
        auto* arrow = ObjectsCalled("MapArrow").empty() ? nullptr : ObjectsCalled("MapArrow")[0];
        auto* tile = arrow ? arrow->GetInParents<MapTile>() : nullptr;
        if (tile && map.MapIsReady()) Tap(NumberedPath(tile->GetObject()));
        Run(2);
    }
};

TEST_F(FirstRunTest, IsFinishedByFollowingTheHand) {
    SetOut();
    FollowUntilTheCity();
    for (auto lesson : {TutorialType::Battle_Victory_Step_3, TutorialType::Battle_Real_Step_1,
                        TutorialType::Map_Key_Step_1, TutorialType::Map_Door_Step_1})
        EXPECT_TRUE(TutorialManager::HasCompletedTutorial(lesson)) << NameOf(lesson);
    EXPECT_GT(Account().Gold, 0);

    // On through the town, and out into a run of one's own.
    for (int steps = 0; steps < 60 && IsInCity(); steps++) {
        // FollowUntil is no help here, as it stops in the city.
        try {
            GoOn();
        } catch (const std::runtime_error&) {
            Run(0.5f);
        }
    }
    EXPECT_TRUE(TownHall().isArmoryUnlocked());
    EXPECT_TRUE(TutorialManager::HasCompletedTutorial(TutorialType::City_ArmoryUpgrade));
    // Gives a late lesson time to appear; it is followed to its end before the run begins.
    Run(3);
    while (Scenes::FindFirst<TutorialPopup>()) GoOn();
    Tap("Start");
    Wait("MapV2/Hud");
}

TEST_F(FirstRunTest, BeginsAsTheScriptInTheDocumentSays) {
    std::ifstream document(std::filesystem::canonical(AssetFolder()).parent_path() / "docs/scripts.md");
    std::stringstream script;
    std::string line;
    // Skips to the first line that is exactly three backticks; the script lasts until the next
    // such line. "shot a.png" gets the path of the data folder before its name, so that pictures
    // land there.
    while (std::getline(document, line) && line != "```") {}
    while (std::getline(document, line) && line != "```")
        script << (line.starts_with("shot ") ? "shot " + (data / line.substr(5)).string() : line) << '\n';
    Start();
    EXPECT_TRUE(RunScript(script, "docs/scripts.md"));
    EXPECT_TRUE(Finger::Dialog());
}

TEST_F(FirstRunTest, DealsTheFirstHandOnce) {
    SetOut();
    FollowUntil([] { return Finger::Dialog(); });
    Run(1);
    Tap("Fight");
    WaitFor([] { return BattleManager::Instance() && Hero().isCurrentTurn; });
    EXPECT_EQ(Hero().hand->cardsInHand(), 2);
    // Must stay the same until the lesson begins: otherwise the first hand was thrown away and
    // another dealt.
    int discarded = Hero().hand->DiscardedHandsThisTurn;
    FollowUntil([] { return Lesson() && Lesson()->CurrentStep(); });
    EXPECT_EQ(Hero().hand->DiscardedHandsThisTurn, discarded);
}

TEST_F(FirstRunTest, HelpsWhoeverIdlesAndRescuesWhoeverFalls) {
    SetOut();
    FollowUntil(Battle_Real_Step_1);
    Follow(Battle_Real_Step_1);
    // Each time, three idle seconds must bring the hint, and following it must use up one card:
    // from 2 to 1, then to 0.
    for (int cards = Hero().hand->cardsInHand(); cards > 0 && TutorialSteps::Find("Card"); cards--) {
        Run(3);
        Follow(Warrior_Tutorial_Idle_Use_Energy);
        EXPECT_EQ(Hero().hand->cardsInHand(), cards - 1);
    }
    Run(1); // the last card may bring a shield
    // With one point left and no shield, the coming turn of the enemy threatens the hero's life,
    // whatever the cards were.
    Hero().currentStats->CurrentHP = 1;
    Hero().currentStats->CurrentShield = 0;
    Run(3);
    Follow(Warrior_Tutorial_Idle_End_Turn);
    Follow(Warrior_Tutorial_Battle_Heal);
    EXPECT_GT(Hero().currentStats->CurrentHP, 1);
}

TEST_F(FirstRunTest, GoesOnAfterAKillAtTheFirstVictory) {
    SetOut();
    FollowUntil(Battle_Victory_Step_2);
    Kill();
    SetOut();
    // The killed battle isn't resumed at its victory: its lesson about the item has to come up
    // again first.
    for (auto lesson : {Battle_Start_Step_ItemInfo, Battle_Victory_Step_1, Battle_Victory_Step_2}) FollowUntil(lesson);
    Follow(Battle_Victory_Step_2);
    EXPECT_FALSE(Lesson()) << "this victory brings no card to speak of";
    // Passed over without being shown, it still counts as known.
    EXPECT_TRUE(Knows(Battle_Victory_Step_3));
    FollowUntil(Map_Inventory_Step_1);
}

TEST_F(FirstRunTest, LetsAHastyHeroArriveFirst) {
    SetOut();
    FollowUntil(Map_Inventory_Step_1);
    Kill();
    StartGame();
    Tap("TapToStart");
    WaitFor([] { return ::Map::Instance(); });
    auto& map = *::Map::Instance();
    // Taps until the hero is on the way, which the blocked input tells.
    for (int i = 0; i < 100 && !map.BlockInput; i++) {
        try {
            Tap("Tiles/start");
        } catch (const std::runtime_error&) {
            Run(0.02f); // the cover is still leaving
        }
    }
    // Without this, the next loop might not run at all and would prove nothing.
    ASSERT_TRUE(map.BlockInput);
    for (; map.BlockInput; Run(0.02f)) EXPECT_FALSE(Lesson());
    Run(0.5f);
    EXPECT_TRUE(IsShown(Map_Inventory_Step_1));
}

TEST_F(FirstRunTest, LetsNothingButTheLessonBeDoneInTheBackpack) {
    SetOut();
    FollowUntil(Map_Inventory_Step_2);
    Run(1);
    for (auto* name : {"Inventory/Close", "Inventory/Absorb", "Backpack/Button"}) EXPECT_FALSE(TryTap(name)) << name;
    // The first drag is the one the lesson asks for; the second tries to undo it and must fail, so
    // one item stays in the backpack.
    Drag("Inventory/Items/Item#1", "Inventory/Backpack");
    Drag("Inventory/Backpack/Item", "Inventory/Items/Item#1");
    Run(1);
    EXPECT_EQ(::Hero().currentBackpack->itemData.size(), 1u);
    ASSERT_TRUE(IsShown(Map_Inventory_Step_2));

    // Waved away, it gives the backpack back and comes again.
    for (int i = 0; i < 5 && Lesson(); i++) {
        finger.Tap(vec2(540, 20));
        Run(0.5f);
    }
    EXPECT_FALSE(Lesson());
    Tap("Inventory/Close");
    // The lesson that was waved away must not count as learned: after the restart all its steps
    // come again.
    Kill();
    SetOut();
    for (auto lesson : {Map_Inventory_Step_1, Map_Inventory_Step_2, Map_Inventory_Step_4}) Follow(lesson);
    EXPECT_TRUE(::Hero().currentBackpack->itemData.empty());
}

TEST_F(FirstRunTest, LeftInTheMiddleTeachesNoOtherHero) {
    PlayItAgain();
    Kill();
    SetOut();
    // The killed run is left unfinished, and the lessons must not pass from it to the next hero.
    Tap("NewHero/Go");
    Run(4);
    ExpectARunWithoutLessons();
}

TEST_F(FirstRunTest, IsLeftWhileItsKeyIsNext) {
    PlayItAgain();
    // Stops when the arrow is on the tile of the key and neither a lesson nor a dialog is in the
    // way of the buttons below.
    FollowUntil([] {
        auto arrows = ObjectsCalled("MapArrow");
        return !arrows.empty() && arrows[0]->GetInParents<KeyMapTile>() && !Finger::Lesson() && !Finger::Dialog();
    });
    for (auto* button : {"Settings", "Ways/Leave", "ReturnToMenuPopup/Panel/Content/Yes"}) {
        Tap(button);
        Run(2);
    }
    // The same buttons lead from a run without lessons to the city, but from this one to the menu.
    EXPECT_EQ(Scenes::Active().name, "Menu");
}

TEST_F(FirstRunTest, PaysNothingTheSecondTimeAndMakesNoChampion) {
    PlayItAgain();
    // Noted before the run, since the account may already own some.
    float gold = Account().Gold;
    FollowUntilTheCity();
    EXPECT_EQ(Account().Gold, gold);
    EXPECT_TRUE(Account().AllTowerStates.empty());

    // It once did: who became one then is no pupil any more.
    GameStateController::AddOrSaveChampion(
        SaveManager::CreateStateData(*Game().GetDeravClass(PlayerClass::WARRIOR_TUTORIAL)));
    // Has to happen before the Kill, which gives the game no chance to save.
    Saves().SaveGameState();
    TutorialManager::Instance()->ResetFirstTutorials(); // as if somebody else had begun it since
    Kill();
    SetOut();
    Tap("Bar/EndlessTower");
    Run(2);
    Tap("Some/Climb");
    Run(4);
    ExpectARunWithoutLessons();
}

TEST_F(FirstRunTest, IsFinishedByWhoeverIsInterruptedAllTheTime) {
    SetOut();
    // Killed after 1 step, then after 4 more, then 7, 10 and so on. The growing stretches let the
    // pupil get from one save to the next, however far apart they are; 1000 steps have room for 25
    // kills.
    int steps = 0, patience = 1;
    FollowUntilTheCity([&] {
        if (++steps < patience) return;
        steps = 0;
        patience += 3;
        Kill();
        SetOut();
    });
}

TEST_F(FirstRunTest, IsFinishedByWhoeverTouchesEverything) {
    for (int number : {1, 11, 12}) {
        SCOPED_TRACE(number);
        SetOut();
        int steps = 0;
        FollowUntilTheCity([&] {
            // Every eighth step somebody else takes over for four seconds, with a seed made of the
            // round and the step: 1108 for round 11 at step 8.
            if (++steps % 8 != 0) return;
            PlayRestlessly(100 * number + steps, 4);
            // The restless player may have quit the game or gone back to the menu, where GoOn
            // finds no way forward.
            if (Application::quitting || Scenes::Active().name == "Menu") SetOut();
        });
        Kill();
        // The rounds share one data folder. Without this the second would begin with the lessons
        // of the first already learned.
        SaveManager::DeleteAllData();
    }
}

} // namespace
