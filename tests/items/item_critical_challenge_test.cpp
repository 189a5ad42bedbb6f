/*
 * Plays a swipe challenge with simulated fingers and checks how timing and direction decide its
 * result. The fixture sets one second to complete and a perfect limit of 0.3 seconds, and Swipe
 * waits, presses, moves and releases after the challenge was started.
 */
#include "items/item_critical_challenge.h"

#include "engine/input.h"
#include "engine/scenes.h"
#include "support/player.h"

namespace {

class SwipeChallengeTest : public PlayerTest {
protected:
    void SetUp() override {
        Start("Challenges/SwipeUp");
        Run(0.1f);
        swipe = Scenes::FindFirst<SwipeChallenge>();
        swipe->timeToComplete = 1;
        swipe->MinPerfectTime = 0.3f;
    }
    // After a while a finger comes down and moves.
    void Swipe(float after, vec2 by) {
        Run(after);
        Input::Press(0, {500, 900});
        Run(0.05f);
        Input::Move(0, vec2(500, 900) + by);
        Run(0.05f);
        Input::Release(0);
    }

    SwipeChallenge* swipe = nullptr;
};

} // namespace

TEST_F(SwipeChallengeTest, IsPerfectWhenQuick) {
    swipe->StartChallenge();
    Swipe(0.1f, {0, 300});
    EXPECT_TRUE(swipe->isComplete);
    EXPECT_EQ(swipe->ChallengeMultiplayer, 1);
}

TEST_F(SwipeChallengeTest, IsWorthLessTheLaterItComes) {
    swipe->StartChallenge();
    // The finger comes down at 0.45 and moves at 0.5 seconds, which leaves half of the second. The
    // tolerance of 0.06 covers the steps of 0.05 around the move.
    Swipe(0.45f, {0, 300});
    EXPECT_NEAR(swipe->ChallengeMultiplayer, 0.5f, 0.06f);
}

TEST_F(SwipeChallengeTest, FailsWithoutTheRightGesture) {
    // Neither a finger that was down before the start nor a swipe the other way completes the
    // challenge. It stays open until its second has run out and then ends with 0.
    Input::Press(0, {500, 900}); // a finger that lay there before
    Run(0.1f);
    swipe->StartChallenge();
    Run(0.1f);
    EXPECT_FALSE(swipe->isComplete);
    Input::Release(0);
    Swipe(0.1f, {0, -300});
    EXPECT_FALSE(swipe->isComplete);
    Run(1);
    EXPECT_TRUE(swipe->isComplete);
    EXPECT_EQ(swipe->ChallengeMultiplayer, 0);
}
