// Follows lessons as a player does who sees nothing but the hand: touches where its fingertip is.
#pragma once

#include "battle/view/battle_character_view.h"
#include "support/battle_player.h"
#include "support/finger.h"
#include "tutorials/tutorial_data.h"
#include "tutorials/tutorial_popup.h"

// Gives tests a finger that knows a lesson only by what is on the screen. Follow waits for a
// lesson, checks that it is the expected one and lets FollowTheHand touch until it is gone. Before
// each touch the speech is checked for covering its target or a fighter.
class PupilTest : public BattlePlayerTest {
protected:
    Finger finger{1};

    // Also one that a dialog covers.
    static TutorialPopup* Lesson() {
        for (auto* lesson : Scenes::FindAll<TutorialPopup>())
            if (!lesson->IsClosing()) return lesson;
        return nullptr;
    }
    static bool IsShown(TutorialType lesson) { return Lesson() && Lesson()->Tutorial() == lesson; }
    static bool Knows(TutorialType lesson) { return TutorialManager::HasCompletedTutorial(lesson); }

    void FollowTheHand() {
        ExpectSpeechBesideItsTarget();
        ExpectSpeechBesideTheFighters();
        finger.FollowLesson();
        Run(0.7f);
    }

    // From its coming to its end. No touch may be in vain: five of those would wave it away.
    void Follow(TutorialType lesson) {
        SCOPED_TRACE(NameOf(lesson));
        // Waits up to six seconds. A failed ASSERT below leaves only Follow; the test itself goes
        // on.
        for (int i = 0; i < 60 && !Lesson(); i++) Run(0.1f);
        ASSERT_TRUE(Lesson());
        ASSERT_EQ(NameOf(Lesson()->Tutorial()), NameOf(lesson));
        Run(0.3f);
        // Four touches at most, one fewer than would wave the lesson away.
        for (int touches = 0; touches < 4 && IsShown(lesson); touches++) FollowTheHand();
        EXPECT_FALSE(IsShown(lesson)) << "it doesn't end";
    }

private:
    static RectTransform& Part(const char* name) { return *Lesson()->GetObject().FindBelow(name)->GetRect(); }

    static void ExpectSpeechBesideItsTarget() {
        auto &speech = Part("Speech"), &frame = Part("Frame");
        if (!speech.GetObject().IsActiveInTree() || !frame.GetObject().IsActiveInTree()) return;
        // Bounds that merely touch have a common size of 0, which is allowed.
        vec2 common = speech.WorldBounds().Intersect(frame.WorldBounds()).Size();
        EXPECT_TRUE(common.x <= 0 || common.y <= 0) << NameOf(Lesson()->Tutorial()) << " covers what it speaks of";
    }

    static void ExpectSpeechBesideTheFighters() {
        auto* battle = BattleManager::Instance();
        // A dialog hides the fighters, so nothing is checked then.
        if (!battle || Finger::Dialog() || !Part("Speech").GetObject().IsActiveInTree()) return;
        for (auto* figure : Scenes::FindAll<BattleCharacterView>())
            EXPECT_FALSE(Part("Speech").WorldBounds().Contains(Finger::MiddleOf(figure->GetObject())))
                << NameOf(Lesson()->Tutorial()) << " covers " << figure->GetObject().name;
    }
};
