// Follows lessons as a player does who sees nothing but the hand: touches where its fingertip is.
#pragma once

#include "support/battle_player.h"
#include "tutorials/tutorial_data.h"
#include "tutorials/tutorial_popup.h"

class PupilTest : public BattlePlayerTest {
protected:
    static TutorialPopup* Lesson() {
        for (auto* lesson : Scenes::FindAll<TutorialPopup>())
            if (!lesson->IsClosing()) return lesson;
        return nullptr;
    }
    static bool IsShown(TutorialType lesson) { return Lesson() && Lesson()->Tutorial() == lesson; }
    static bool Knows(TutorialType lesson) { return TutorialManager::HasCompletedTutorial(lesson); }

    static std::vector<vec2> Fingertips() {
        std::vector<vec2> tips;
        for (auto* name : {"Hand", "Hand2", "Hand3"})
            if (auto* hand = Lesson() ? Lesson()->GetObject().FindBelow(name) : nullptr; hand && hand->IsActiveInTree())
                tips.emplace_back(hand->GetTransform().Position());
        return tips;
    }

    void TouchAt(vec2 point, float seconds = 0.05f) {
        Input::Press(0, point);
        Run(seconds);
        Input::Release(0);
    }

    // One touch: the one that the hand shows, or a tap on the arrow of the speech.
    void FollowTheHand() {
        ExpectSpeechBesideItsTarget();
        auto* step = Lesson()->CurrentStep();
        if (Fingertips().empty()) TouchAt(Part("Next").WorldBounds().Center());
        else if (!step->goal.empty()) DragLikeTheHand();
        else TouchAt(Fingertips()[0], step->hold ? 2 : 0.05f);
        Run(0.7f);
    }

    // From its coming to its end. No touch may be in vain: five of those would wave it away.
    void Follow(TutorialType lesson) {
        SCOPED_TRACE(NameOf(lesson));
        for (int i = 0; i < 60 && !Lesson(); i++) Run(0.1f);
        ASSERT_TRUE(Lesson());
        ASSERT_EQ(NameOf(Lesson()->Tutorial()), NameOf(lesson));
        Run(0.3f);
        for (int touches = 0; touches < 4 && IsShown(lesson); touches++) FollowTheHand();
        EXPECT_FALSE(IsShown(lesson)) << "it doesn't end";
    }

private:
    static RectTransform& Part(const char* name) { return *Lesson()->GetObject().FindBelow(name)->GetRect(); }

    static void ExpectSpeechBesideItsTarget() {
        auto &speech = Part("Speech"), &frame = Part("Frame");
        if (!speech.GetObject().IsActiveInTree() || !frame.GetObject().IsActiveInTree()) return;
        vec2 common = speech.WorldBounds().Intersect(frame.WorldBounds()).Size();
        EXPECT_TRUE(common.x <= 0 || common.y <= 0) << NameOf(Lesson()->Tutorial()) << " covers what it speaks of";
    }

    // The hand sweeps from the start to the goal and jumps back.
    void DragLikeTheHand() {
        vec2 start = Fingertips()[0], goal = start;
        for (int i = 0; glm::distance(start, goal) < 100; i++) {
            Run(0.05f);
            if (Fingertips().empty()) return;
            ASSERT_LT(i, 100) << "the hand shows no way";
            goal = std::exchange(start, Fingertips()[0]);
        }
        Input::Press(0, start);
        for (int i = 0; i <= 10; i++) {
            Run(0.03f);
            Input::Move(0, glm::mix(start, goal, float(i) / 10));
        }
        Run(0.03f);
        Input::Release(0);
    }
};
