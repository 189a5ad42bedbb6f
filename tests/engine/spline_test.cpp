/*
 * Checks that a spline is walked at an even pace by length, and that objects fly to or hang on
 * another object. The object tests step the time by hand and compare positions, then end with
 * Frame::End.
 */
#include "engine/motion/spline.h"

#include <gtest/gtest.h>

#include "engine/frame.h"
#include "engine/motion/follow.h"
#include "engine/motion/tween.h"

namespace {

TEST(SplineTest, RunsEvenlyThroughItsPoints) {
    Spline straight({{0, 0, 0}, {1, 0, 0}, {10, 0, 0}});
    EXPECT_NEAR(straight.Length(), 10, 1e-3f);
    // A quarter of the length 10 is 2.5, although the middle point already lies at 1.
    EXPECT_NEAR(straight.Point(0.25f).x, 2.5f, 0.05f);
    EXPECT_EQ(straight.Tangent(0.5f), vec3(1, 0, 0));

    Spline bend({{0, 0, 0}, {4, 3, 0}, {8, 0, 0}});
    float nearest = 9;
    for (int i = 0; i <= 100; i++)
        nearest = std::min(nearest, glm::distance(bend.Point(float(i) / 100), vec3(4, 3, 0)));
    // The samples lie about 0.1 apart on a path a little over 10 long, so the nearest may miss the
    // point by about 0.05.
    EXPECT_LT(nearest, 0.06f);
    EXPECT_EQ(bend.Point(-1), vec3(0));
    EXPECT_NEAR(glm::distance(bend.Point(2), vec3(8, 0, 0)), 0, 1e-5f);

    // No points, or two equal ones, have no length to divide by and must give zero, not NaN.
    EXPECT_EQ(Spline().Point(0.5f), vec3(0));
    EXPECT_EQ(Spline({{1, 1, 0}, {1, 1, 0}}).Tangent(0.5f), vec3(0));
}

TEST(FlightTest, ReachesAGoalThatMovesAndTheLastPlaceOfOneThatIsGone) {
    auto* token = Object::Create("Token");
    auto* slot = Object::Create("Slot");
    auto& place = token->GetTransform();
    Tween::Fly(token, slot, {0, 5, 0}, {0, 5, 0}, 1);
    Frame::Step(0.5f);
    EXPECT_GT(place.Position().y, 2);
    slot->GetTransform().SetPosition({7, 0, 0});
    Frame::Step(0.1f);
    slot->Destroy();
    // Comes to 1.1 seconds in all, past the flight's one second.
    Frame::Step(0.5f);
    EXPECT_EQ(place.Position(), vec3(7, 0, 0));
    Frame::End();
}

TEST(FollowTest, KeepsItsOffsetAsIfItHungOnTheOther) {
    auto* arm = Object::Create("Arm");
    auto* sword = Object::Create("Sword");
    sword->GetTransform().SetPosition({2, 0, 0});
    sword->Add<Follow>().SetTarget(arm);
    // Moved only after SetTarget, so the offset to keep is (2, 0, 0). The quarter turn makes it
    // (0, 2, 0), and adding (1, 1, 0) gives (1, 3, 0).
    arm->GetTransform().SetPosition({1, 1, 0});
    arm->GetTransform().SetRotation(quat(vec3(0, 0, glm::radians(90.f))));
    Frame::Step(0.1f);
    EXPECT_NEAR(glm::distance(sword->GetTransform().Position(), vec3(1, 3, 0)), 0, 1e-5f);
    Frame::End();
}

} // namespace
