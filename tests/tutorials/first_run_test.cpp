// The first ten minutes: somebody who has never seen the game does what the hand shows, or anything else.
#include "app/popup_manager.h"
#include "app/question_popup.h"
#include "app/scene_transition_manager.h"
#include "engine/draw/screen.h"
#include "engine/script/names.h"
#include "engine/ui/canvas.h"
#include "map/map.h"
#include "map/map_tile.h"
#include "support/battle_player.h"
#include "tutorials/tutorial_data.h"
#include "tutorials/tutorial_popup.h"
#include "tutorials/tutorial_steps.h"

namespace {

class FirstRunTest : public BattlePlayerTest {
protected:
    FirstRunTest() { TutorialManager::isOn = true; }

    static BasePopUp* Dialog() {
        auto* dialogs = PopupManager::Instance();
        return dialogs ? dialogs->CurrentActivePopup() : nullptr;
    }
    static bool IsInCity() { return Scenes::Active().name == "City"; }

    void SetOut() {
        StartGame();
        Tap("TapToStart");
        Run(3);
    }

    void FollowUntilTheCity(const std::function<void()>& afterEachStep = [] {}) {
        for (int steps = 0; steps < 1000 && !IsInCity() && !HasFailure(); steps++) {
            try {
                GoOn();
            } catch (const std::runtime_error&) {
                Run(0.5f); // it moves: a moment later then
            }
            if (!IsInCity()) afterEachStep();
        }
        EXPECT_TRUE(IsInCity());
    }

    // One thing at a time: what the hand points at, else the one step forward that there is.
    void GoOn() {
        auto hits = Canvas::Raycast(Screen::Size() / 2.f);
        if (!hits.empty() && hits[0].object->IsBelow(Game().sceneTrantitionManager->GetObject())) return Run(0.5f);
        auto* lesson = Scenes::FindFirst<TutorialPopup>();
        if (lesson && !lesson->IsClosing()) return Follow(lesson->CurrentStep());
        if (Dialog()) return Answer();
        if (BattleManager::Instance()) return Fight();
        if (auto* map = ::Map::Instance()) return Walk(*map);
        Run(0.5f);
    }

    void Follow(const TutorialAction* step) {
        auto* target = step ? TutorialSteps::Find(step->point) : nullptr;
        if (!target || step->until == TutorialUntil::Tap) {
            Input::Press(0, {540, 1000});
            Run(0.05f);
            Input::Release(0);
        } else if (!step->goal.empty()) {
            Drag(NumberedPath(*target), NumberedPath(*TutorialSteps::Find(step->goal)));
        } else if (step->hold) {
            Press(NumberedPath(*target));
            Run(2);
            Release();
        } else {
            Tap(NumberedPath(*target));
        }
        Run(0.6f);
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
        for (auto* button : {"\"Take it\"", "Yes", "Continue", "Fight", "Close", "Confirm"})
            for (auto* found : ObjectsCalled(button))
                if (Dialog() && found->IsBelow(Dialog()->GetObject()) && TryTap(NumberedPath(*found))) return Run(1);
        Run(0.5f);
    }

    void Fight() {
        Run(1.5f); // a new hand flies in
        if (Scenes::FindFirst<TutorialPopup>() || !BattleManager::Instance() || IsOver()) return;
        if (!Hero().isCurrentTurn || !Hero().CanEndTurn()) return;
        auto* energy = TutorialSteps::Find("Energy");
        auto* card = TutorialSteps::Find("Card");
        if (energy && card) Drag(NumberedPath(*energy), NumberedPath(*card));
        else Tap("Hero/Tray/EndTurn");
        Run(0.5f);
    }

    void Walk(const ::Map& map) {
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
        try {
            GoOn();
        } catch (const std::runtime_error&) {
            Run(0.5f);
        }
    }
    EXPECT_TRUE(TownHall().isArmoryUnlocked());
    EXPECT_TRUE(TutorialManager::HasCompletedTutorial(TutorialType::City_ArmoryUpgrade));
    Run(3);
    while (Scenes::FindFirst<TutorialPopup>()) GoOn();
    Tap("Start");
    Wait("MapV2/Hud");
}

TEST_F(FirstRunTest, IsFinishedByWhoeverIsInterruptedAllTheTime) {
    SetOut();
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
            if (++steps % 8 != 0) return;
            PlayRestlessly(100 * number + steps, 4);
            if (Application::quitting || Scenes::Active().name == "Menu") SetOut();
        });
        Kill();
        SaveManager::DeleteAllData();
    }
}

} // namespace
