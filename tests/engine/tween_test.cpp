/*
 * Checks easing, curves and tweens by stepping the time by hand and reading what was written. The
 * tweens work on one object whose transform, rect and lamp component receive the values; Run
 * advances the frames in which they do so. Completion callbacks count or record letters, which
 * shows how often and in what order they come. TearDown ends the frame after each tween test.
 */
#include "engine/motion/tween.h"

#include <gtest/gtest.h>

#include "engine/frame.h"
#include "engine/json.h"
#include "engine/scenes.h"

namespace {

class Lamp : public Component {
public:
    // Fill, Tint and Fade get at these fields through reflection even when they are given just the
    // object. The counter isn't listed, as no tween sets it.
    REFLECT_TYPE(Lamp, Component, color, alpha, fillAmount)
    Color color;
    float alpha = 1, fillAmount = 0;
    int calls = 0;
    void Ring() { calls++; }
};

class TweenTest : public testing::Test {
protected:
    void TearDown() override { Frame::End(); }
    static void Run(float seconds) {
        // The bound is a little above 0.05, so rounding leaves no tiny extra step: 0.2 makes three
        // steps here and a last one of 0.05 below.
        for (; seconds > 0.0501f; seconds -= 0.05f) Frame::Step(0.05f);
        Frame::Step(seconds);
    }

    // Must stay first: members are initialized in order of declaration, and the two below use it.
    Object* object = Object::CreateRect("Lamp");
    Lamp& lamp = object->Add<Lamp>();
    Transform& place = object->GetTransform();
};

TEST(EaseTest, EveryOneLeadsFromZeroToOne) {
    // The null pointer is never read; its type alone says which enum is meant.
    for (auto& entry : EnumNames(static_cast<Ease*>(nullptr))) {
        auto ease = Ease(entry.value);
        EXPECT_NEAR(Apply(ease, 0), 0, 1e-3f) << entry.name;
        EXPECT_NEAR(Apply(ease, 1), 1, 1e-3f) << entry.name;
        if (entry.name.starts_with("InOut")) {
            EXPECT_NEAR(Apply(ease, 0.5f), 0.5f, 1e-3f) << entry.name;
        }
        float before = Apply(ease, 0);
        for (int i = 1; i <= 1000; i++) { // no jumps
            float now = Apply(ease, float(i) / 1000);
            // Eases may be steep, up to 50 times the even pace, but a break in the formula would
            // show as a larger step.
            EXPECT_LT(std::abs(now - before), 0.05f) << entry.name << " at " << i;
            before = now;
        }
    }
    // 1 - (1 - 0.5)² is 0.75.
    EXPECT_NEAR(Apply(Ease::OutQuad, 0.5f), 0.75f, 1e-5f);
    EXPECT_GT(Apply(Ease::OutBack, 0.7f), 1);
    EXPECT_NEAR(Apply(Ease::OutBounce, 0.5f), 0.765625f, 1e-4f);
}

TEST(CurveTest, GoesThroughItsKeysWithoutOvershooting) {
    AnimationCurve curve;
    ReadValue(Json::parse("[[0, 0], [1, 1], [2, 1], [3, 0, 0, 0]]"), curve);
    // Before the first key and after the last, the curve holds their values, and between two equal
    // keys it stays flat.
    for (auto& [time, value] : std::map<float, float>{{-1, 0}, {0, 0}, {1, 1}, {1.5f, 1}, {2, 1}, {3, 0}, {9, 0}})
        EXPECT_NEAR(curve.Evaluate(time), value, 1e-5f) << time;
    for (float t = 0; t < 3; t += 0.1f) EXPECT_LE(curve.Evaluate(t), 1.00001f);
    // 3t² - 2t³ at 0.25 is 0.1875 - 0.03125.
    EXPECT_NEAR(AnimationCurve::EaseInOut().Evaluate(0.25f), 0.15625f, 1e-5f);

    AnimationCurve copy;
    ReadValue(Json::parse(WriteValue(curve)), copy);
    EXPECT_EQ(copy.Evaluate(0.3f), curve.Evaluate(0.3f));
    // Instead of keys, a curve can be given by the name of an ease.
    ReadValue(Json("OutBack"), copy);
    EXPECT_EQ(copy.Evaluate(0.3f), Apply(Ease::OutBack, 0.3f));
    // Keys must be in order of time.
    EXPECT_THROW(ReadValue(Json::parse("[[1, 0], [0, 1]]"), copy), std::runtime_error);

    Gradient gradient;
    // Six digits mean an opaque colour; with eight, the last two are the alpha.
    ReadValue(Json::parse(R"([[0, "000000"], [0.5, "FF0000"], [1, "FFFFFF00"]])"), gradient);
    // Halfway from black at 0 to red at 0.5.
    EXPECT_EQ(gradient.Evaluate(0.25f), (Color{0.5f, 0, 0, 1}));
    EXPECT_EQ(gradient.Evaluate(2).a, 0);
}

TEST_F(TweenTest, MovesWhatItIsToldTo) {
    object->SetParent(Object::CreateRect("Parent"));
    object->Parent()->GetTransform().SetLocalPosition({100, 0, 0});
    Tween::Move(object, {10, 20}, 0.2f);
    Run(0.2f);
    // Move takes a place in the world: 10 less the parent's 100 is -90.
    EXPECT_EQ(place.LocalPosition(), vec3(-90, 20, 0));
    Tween::MoveLocalX(object, 5, 0.2f);
    // Runs beside the tween for x; neither may overwrite the other's axis.
    Tween::MoveLocalY(object, 7, 0.1f);
    Run(0.2f);
    EXPECT_EQ(object->GetRect()->AnchoredPosition(), vec2(5, 7));
    // Relative adds to where it is: (5, 7) becomes (6, 8).
    Tween::MoveAnchored(object, {1, 1}, 0.2f).Relative();
    Tween::Size(object, {40, 30}, 0.2f);
    Tween::Scale(object, 2, 0.2f);
    Tween::Tint(object, {0, 0.5f, 1, 1}, 0.2f);
    Tween::Fill(object, 1, 0.2f).Ease(Ease::Linear);
    Run(0.1f);
    EXPECT_NEAR(lamp.fillAmount, 0.5f, 1e-4f);
    Run(0.1f);
    EXPECT_EQ(object->GetRect()->AnchoredPosition(), vec2(6, 8));
    EXPECT_EQ(object->GetRect()->Size(), vec2(40, 30));
    EXPECT_EQ(place.LocalScale(), vec3(2));
    EXPECT_EQ(lamp.color, (Color{0, 0.5f, 1, 1}));
    // These two can run together because they write different fields, alpha and the colour's own
    // alpha.
    Tween::Fade(object, 0, 0.1f);   // all of it
    Tween::Fade(lamp, 0.25f, 0.1f); // only the picture
    Run(0.1f);
    EXPECT_EQ(lamp.alpha, 0);
    EXPECT_EQ(lamp.color.a, 0.25f);
    EXPECT_FALSE(Tween::IsAnyPlaying(object));
}

TEST_F(TweenTest, RotatesTheShortestWayOrAllTheTurns) {
    auto right = [&] { return place.Right(); };
    place.SetLocalRotation(quat(vec3(0, 0, glm::radians(170.f))));
    // From 170 to -170 is 20 degrees by way of 180, not 340 back; halfway it stands at 180 and its
    // right side points to -x.
    Tween::Rotate(object, -170, 0.1f).Ease(Ease::Linear);
    Run(0.05f);
    EXPECT_NEAR(right().x, -1, 1e-4f);
    Run(0.05f);
    EXPECT_NEAR(right().y, std::sin(glm::radians(-170.f)), 1e-4f);

    place.SetLocalRotation(quat(1, 0, 0, 0));
    // Start and end look alike after two full turns, so the angle itself must be counted: a
    // quarter of the time makes 180 degrees, half of it 360.
    Tween::Turn(object, 720, 0.2f).Ease(Ease::Linear);
    Run(0.05f);
    EXPECT_NEAR(right().x, -1, 1e-4f);
    Run(0.05f);
    EXPECT_NEAR(right().x, 1, 1e-4f);
    Run(0.1f);
    EXPECT_NEAR(right().x, 1, 1e-4f);
}

TEST_F(TweenTest, StartsFromAGivenValueAtOnceAndAfterItsDelay) {
    Tween::Scale(object, 1, 0.1f).From(0).Ease(Ease::Linear).Delay(0.1f);
    // The start value is set at once, before any frame and in spite of the delay, so the object
    // doesn't flash up at full size.
    EXPECT_EQ(place.LocalScale(), vec3(0));
    Run(0.1f);
    EXPECT_EQ(place.LocalScale(), vec3(0));
    Run(0.05f);
    EXPECT_NEAR(place.LocalScale().x, 0.5f, 1e-4f);
    Run(0.05f);
    EXPECT_EQ(place.LocalScale(), vec3(1));
}

TEST_F(TweenTest, Loops) {
    struct Case {
        Loop loop;
        float afterHalf, atEnd;
    };
    // At 0.15 the second round is half done: Restart is at 5 again, YoYo is at 5 on its way back,
    // and Incremental has gone on from 10 to 15.
    for (auto& [loop, afterHalf, atEnd] :
         {Case{Loop::Restart, 5, 10}, {Loop::YoYo, 5, 0}, {Loop::Incremental, 15, 20}}) {
        place.SetLocalPosition(vec3(0));
        Tween::MoveLocalX(object, 10, 0.1f).Ease(Ease::Linear).Loops(2, loop).OnComplete(&lamp, &Lamp::Ring);
        Run(0.15f);
        EXPECT_NEAR(place.LocalPosition().x, afterHalf, 1e-3f) << NameOf(loop);
        Run(0.05f);
        EXPECT_NEAR(place.LocalPosition().x, atEnd, 1e-3f) << NameOf(loop);
    }
    // Once for each of the three tweens, not for each round.
    EXPECT_EQ(lamp.calls, 3);
    auto endless = Tween::Scale(object, 1.2f, 0.3f).Loops(Endless, Loop::YoYo);
    Run(1000);
    EXPECT_TRUE(endless.IsPlaying());
    // Must end it although an endless tween has no last round.
    endless.Complete();
    EXPECT_FALSE(endless.IsPlaying());
}

TEST_F(TweenTest, EndsInTheFrameOfAWaitOfTheSameLength) {
    struct Script {
        // A static function, because a coroutine keeps its parameters but not the captures of a
        // lambda that is gone.
        static Task<> Play(Lamp& lamp) {
            Tween::Fill(lamp, 1, 0.3f);
            co_await Seconds(0.3f);
            // When the wait is over, the tween must already have written its last value in that
            // same frame.
            EXPECT_EQ(lamp.fillAmount, 1);
            co_await Tween::Fill(lamp, 0, 0.3f);
            EXPECT_EQ(lamp.fillAmount, 0);
            lamp.Ring();
        }
    };
    lamp.StartTask(Script::Play(lamp));
    for (int i = 0; i < 50; i++) Frame::Step(1 / 60.f);
    // Shows that the script ran to its end; otherwise its own checks might never have been
    // reached.
    EXPECT_EQ(lamp.calls, 1);
}

TEST_F(TweenTest, IsKilledOrCompletedByTarget) {
    auto start = [&] {
        place.SetLocalPosition(vec3(0));
        lamp.fillAmount = 0;
        Tween::MoveLocalX(object, 10, 1).Ease(Ease::Linear).OnComplete(&lamp, &Lamp::Ring);
        Tween::Fill(object, 1, 1).Ease(Ease::Linear);
        Run(0.5f);
    };
    start();
    // Started on the object, the fill still belongs to the lamp and the move to the transform, so
    // this stops just the fill, which stays at 0.5.
    Tween::KillAll(lamp);
    Run(0.1f);
    EXPECT_NEAR(lamp.fillAmount, 0.5f, 1e-4f);
    EXPECT_TRUE(Tween::IsAnyPlaying(place));
    Tween::KillAll(object);
    EXPECT_FALSE(Tween::IsAnyPlaying(object));
    // Killing, unlike completing, doesn't call the callback.
    EXPECT_EQ(lamp.calls, 0);

    start();
    Tween::CompleteAll(object);
    EXPECT_EQ(place.LocalPosition().x, 10);
    EXPECT_EQ(lamp.fillAmount, 1);
    EXPECT_EQ(lamp.calls, 1);
    // Runs on to see that a completed tween isn't completed a second time.
    Run(1);
    EXPECT_EQ(lamp.calls, 1);
}

TEST_F(TweenTest, CompletingItInsideItsOwnCompletionDoesNothing) {
    Tween tween;
    // Completes the tween from within its own callback. It has to count as finished before the
    // callback is called, or this would never return.
    auto again = [&] {
        lamp.Ring();
        tween.Complete();
        Tween::CompleteAll(object);
    };
    tween = Tween::Fill(object, 1, 0.1f).OnComplete(&lamp, again);
    Run(0.2f);
    EXPECT_EQ(lamp.calls, 1);
    tween = Tween::Value(lamp, 0.f, 1, 0.1f, [&](float) { again(); }).OnComplete(&lamp, again);
    // Even a step of no length starts the tween, which adds three calls to the one from before.
    Frame::Step(0);
    EXPECT_EQ(lamp.calls, 4); // set at the start and at the end, then completed
}

TEST_F(TweenTest, EndsWithItsTargetAndCallsNobodyWhoIsGone) {
    auto* listener = Object::Create("Listener");
    auto& other = listener->Add<Lamp>();
    int calls = 0;
    // The callback belongs to the other lamp. Once that is destroyed the fill still runs to 1, but
    // calls nobody.
    Tween::Fill(object, 1, 0.2f).OnComplete(&other, [&] { calls++; });
    listener->Destroy();
    // Here the target goes instead, so the tween stops without completing, though its listener is
    // still there.
    auto orphan = Tween::MoveLocal(Object::Create("Short"), {1, 1}, 0.2f).OnComplete(&lamp, [&] { calls++; });
    Scenes::Roots()[0]->Find("Short")->Destroy();
    Run(0.3f);
    EXPECT_FALSE(orphan.IsPlaying());
    EXPECT_EQ(lamp.fillAmount, 1);
    EXPECT_EQ(calls, 0);
}

TEST_F(TweenTest, FollowsTheTimeScaleUnlessToldOtherwise) {
    Clock::timeScale = 0.5f;
    Tween::Fill(object, 1, 1).Ease(Ease::Linear);
    Tween::Fade(object, 0, 1).Ease(Ease::Linear).Unscaled();
    Run(0.5f);
    // Shared by the whole program, so it is put back before the checks. At half speed 0.5 seconds
    // fill 0.25, while the unscaled fade gets to 0.5.
    Clock::timeScale = 1;
    EXPECT_NEAR(lamp.fillAmount, 0.25f, 1e-4f);
    EXPECT_NEAR(lamp.alpha, 0.5f, 1e-4f);
}

TEST_F(TweenTest, PunchesAndShakesSwingAroundTheStartAndComeBack) {
    place.SetLocalPosition({3, 4, 5});
    float most = 0, least = 0, farthest = 0;
    Tween::PunchPosition(object, {10, 0}, 1, 10, 0.5f);
    for (int i = 0; i < 60; i++) {
        Frame::Step(1 / 60.f);
        most = std::max(most, place.LocalPosition().x - 3);
        least = std::min(least, place.LocalPosition().x - 3);
        EXPECT_EQ(place.LocalPosition().y, 4);
    }
    // The first swing goes nearly the full 10, the swing back a little less than half as far.
    EXPECT_NEAR(most, 10, 0.6f);
    EXPECT_NEAR(least, -4.5f, 0.6f);
    // Sixty steps of 1/60 may add up to just under a second, so a little more time makes sure it
    // has ended.
    Run(0.1f);
    EXPECT_EQ(place.LocalPosition(), vec3(3, 4, 5));

    Tween::ShakePosition(object, 40, 1, 30);
    for (int i = 0; i < 30; i++) {
        Frame::Step(1 / 60.f);
        farthest = std::max(farthest, glm::distance(place.LocalPosition(), vec3(3, 4, 5)));
    }
    EXPECT_GT(farthest, 25);
    EXPECT_LT(farthest, 40.1f);
    Run(0.6f);
    EXPECT_EQ(place.LocalPosition(), vec3(3, 4, 5));
}

TEST_F(TweenTest, JumpsOnItsWay) {
    // Height 3, two jumps: the top of the first is at a quarter of the time, the ground between
    // them at half.
    Tween::MoveLocal(object, {10, 0}, 1).Ease(Ease::Linear).Jump(3, 2);
    Run(0.25f);
    EXPECT_NEAR(place.LocalPosition().y, 3, 1e-3f);
    Run(0.25f);
    EXPECT_NEAR(place.LocalPosition().y, 0, 1e-3f);
    Run(0.5f);
    EXPECT_EQ(place.LocalPosition(), vec3(10, 0, 0));
}

TEST_F(TweenTest, SequencesPlayTheirPartsInOrderAndThereAndBack) {
    std::string calls;
    // The letter is captured by value, as the parameter is gone when the callback runs.
    auto say = [&](char what) { return [&calls, what] { calls += what; }; };
    auto build = [&] {
        place.SetLocalPosition(vec3(0));
        lamp.fillAmount = 0;
        // Lasts 0.5 seconds: a at 0, the way out until 0.2 with the fill beside it until 0.1, b at
        // 0.2, the wait until 0.3, the way back until 0.5, then c.
        return Sequence(object)
            .Call(&lamp, say('a'))
            .Append(Tween::MoveLocalX(object, 10, 0.2f).Ease(Ease::Linear).OnComplete(&lamp, say('b')))
            .Join(Tween::Fill(object, 1, 0.1f))
            .Wait(0.1f)
            .Append(Tween::MoveLocalX(object, 0, 0.2f).Ease(Ease::Linear))
            .Call(&lamp, say('c'));
    };
    build();
    Run(0.1f);
    EXPECT_NEAR(place.LocalPosition().x, 5, 1e-3f);
    EXPECT_EQ(lamp.fillAmount, 1);
    // At 0.4 it is halfway back.
    Run(0.3f);
    EXPECT_NEAR(place.LocalPosition().x, 5, 1e-3f);
    EXPECT_EQ(calls, "ab");
    Run(0.1f);
    EXPECT_EQ(calls, "abc");

    calls.clear();
    build().Loops(3, Loop::YoYo).OnComplete(&lamp, say('!'));
    // The second round runs backwards, so at 0.9 it stands where the first stood at 0.1. The
    // callbacks are silent on the way back.
    Run(0.9f);
    EXPECT_EQ(calls, "abc");
    EXPECT_NEAR(place.LocalPosition().x, 5, 1e-2f);
    // At 1.51 the third round, forwards again, has just ended.
    Run(0.61f);
    EXPECT_EQ(calls, "abcabc!");

    calls.clear();
    build().Loops(3).OnComplete(&lamp, say('!'));
    // Gets the sequence under way, so that the long frame has to finish the first round and play
    // two whole ones.
    Frame::Step(0.01f);
    Frame::Step(5); // one long frame loses nothing
    EXPECT_EQ(calls, "abcabcabc!");

    calls.clear();
    build().Complete();
    // Completing calls the callbacks still to come in their order, and leaves x where the last
    // part puts it.
    EXPECT_EQ(calls, "abc");
    EXPECT_EQ(place.LocalPosition().x, 0);
}

} // namespace
