/*
 * Drives components frame by frame with chosen step lengths and compares what they leave behind: a
 * liquid's tilt, which lamps are active, the fog in force, and the look of a picture over fifteen
 * minutes. Objects are built from JSON without a parent, so the tests hold plain pointers and let
 * Frame::Step do the updating. A change made between two steps is read after the next one.
 */
#include "engine/draw/sprite_renderer.h"
#include "engine/draw/view.h"
#include "engine/frame.h"
#include "engine/json.h"
#include "engine/object.h"

namespace {

class AmbientMotionTest : public testing::Test {
protected:
    // Runs even when an ASSERT has left the test body early.
    ~AmbientMotionTest() override { Frame::End(); }
};

TEST_F(AmbientMotionTest, LiquidSwingsAndComesToRest) {
    auto* vessel = Object::Build(
        {{"LiquidSimulation", {{"liquid", "Liquid"}, {"fillAmount", 0.5}}}, {"children", {{{"name", "Liquid"}}}}},
        nullptr);
    auto& liquid = vessel->Find("Liquid")->GetTransform();
    auto tilt = [&] { return std::abs(liquid.LocalRotation().z); };
    for (int i = 0; i < 10; i++) Frame::Step(0.02f);
    EXPECT_EQ(tilt(), 0);
    EXPECT_EQ(liquid.LocalScale(), vec3(1, 0.5f, 1));

    vessel->GetTransform().SetPosition({3, 0, 0});
    // A vessel 3 units further on after 0 seconds has no finite speed; the swing expected below
    // must survive such a frame.
    Frame::Step(0); // while the game stands still
    float most = 0;
    for (int i = 0; i < 20; i++) {
        Frame::Step(0.02f);
        most = std::max(most, tilt());
    }
    EXPECT_GT(most, 0.05f);
    // Ten seconds in all, after which the tilt may differ from rest by 0.001 at most.
    for (int i = 0; i < 500; i++) Frame::Step(0.02f);
    EXPECT_NEAR(tilt(), 0, 0.001f);
}

TEST_F(AmbientMotionTest, LightsTakeTurns) {
    auto* chain = Object::Build(
        {{"XmasLights",
          {{"rendererRBon", "Red"},
           {"rendererRBoff", "RedOff"},
           {"rendererGon", "Green"},
           {"rendererGoff", "GreenOff"}}},
         {"children", {{{"name", "Red"}}, {{"name", "RedOff"}}, {{"name", "Green"}}, {{"name", "GreenOff"}}}}},
        nullptr);
    // Each entry names the lamps lit for 30 fixed steps. The checks follow the first step of a
    // phase, so they fall on steps 1, 31, 61 and 91.
    for (std::string lit : {"Green", "Red", "Red Green", "Green"}) {
        Frame::Step(Clock::fixedStep);
        for (std::string lamp : {"Red", "Green"}) {
            EXPECT_EQ(chain->Find(lamp)->IsActive(), lit.find(lamp) != lit.npos) << lit;
            EXPECT_NE(chain->Find(lamp)->IsActive(), chain->Find(lamp + "Off")->IsActive());
        }
        for (int i = 1; i < 30; i++) Frame::Step(Clock::fixedStep);
    }
}

TEST_F(AmbientMotionTest, TheNewestWeatherCounts) {
    auto make = [](float fogStart) { return Object::Build({{"Weather", {{"fogStart", fogStart}}}}, nullptr); };
    auto* rain = make(3);
    Frame::Step(0.02f);
    auto* sun = make(5);
    Frame::Step(0.02f);
    // The older one goes first, so 5 has to stay in force; with the last one gone the value falls
    // back to 0.
    rain->Destroy();
    Frame::Step(0.02f);
    EXPECT_EQ(Air::Now().fogStart, 5);
    sun->Destroy();
    Frame::Step(0.02f);
    EXPECT_EQ(Air::Now().fogStart, 0);
}

// What a picture looks like at each second of a quarter of an hour.
std::vector<float> Watch(const std::string& motion, int framesPerSecond, float& longestStep) {
    auto* picture = Object::Build(
        {{"Weather", Json::object()}, {"SpriteRenderer", {{"size", {1, 1}}}}, {motion, Json::object()}}, nullptr);
    auto& shown = *picture->Get<SpriteRenderer>();
    std::vector<float> seen;
    float before = 0;
    // Runs one frame past the last full second. At 60 frames a second the samples come from frames
    // 59, 119 and so on to 53999, which makes 900, as many as at 30.
    for (int frame = 0; frame <= 900 * framesPerSecond; frame++) {
        Frame::Step(1 / float(framesPerSecond));
        float now = shown.lean + shown.drift + shown.color.a;
        // The remainder takes out whole turns: from 0.99 to 0.01 counts as 0.02, not 0.98. The
        // first frame has no predecessor to compare with.
        if (frame > 0) longestStep = std::max(longestStep, std::abs(std::remainder(now - before, 1.f)));
        before = now;
        if ((frame + 1) % framesPerSecond == 0) seen.push_back(now);
    }
    Frame::End();
    return seen;
}

TEST_F(AmbientMotionTest, SceneryNeverJumpsAndKeepsItsPaceAtAnyFrameRate) {
    for (std::string motion : {"SwaysInWind", "Drifts", "Flickers"}) {
        float step = 0, longerStep = 0;
        // Sample i is taken after i + 1 seconds at both rates, so equal indexes mean equal times.
        auto seen = Watch(motion, 60, step), slower = Watch(motion, 30, longerStep);
        EXPECT_GT(*std::ranges::max_element(seen) - *std::ranges::min_element(seen), 0.05f) << motion;
        EXPECT_LT(step, 0.05f) << motion;
        ASSERT_EQ(seen.size(), slower.size());
        for (size_t i = 0; i < seen.size(); i++)
            ASSERT_NEAR(std::remainder(seen[i] - slower[i], 1.f), 0, 0.01f) << motion << " after " << i;
    }
}

} // namespace
