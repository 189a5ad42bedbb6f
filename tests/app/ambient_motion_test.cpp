#include "engine/draw/view.h"
#include "engine/frame.h"
#include "engine/json.h"
#include "engine/object.h"

namespace {

class AmbientMotionTest : public testing::Test {
protected:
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
    Frame::Step(0); // while the game stands still
    float most = 0;
    for (int i = 0; i < 20; i++) {
        Frame::Step(0.02f);
        most = std::max(most, tilt());
    }
    EXPECT_GT(most, 0.05f);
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
    rain->Destroy();
    Frame::Step(0.02f);
    EXPECT_EQ(Air::Now().fogStart, 5);
    sun->Destroy();
    Frame::Step(0.02f);
    EXPECT_EQ(Air::Now().fogStart, 0);
}

} // namespace
