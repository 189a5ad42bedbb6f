/*
 * Checks where rays meet colliders and planes, in which order and on which layers, and how bodies
 * fall, rest and fly. Objects are built from JSON trees, and time passes only through Frame::Step,
 * so the results don't depend on the machine's speed.
 */
#include "engine/rays.h"

#include <gtest/gtest.h>

#include "engine/body.h"
#include "engine/frame.h"
#include "engine/json.h"

namespace {

class RaysTest : public testing::Test {
protected:
    // Rays::All is given no scene to look in, so colliders of an earlier test could turn up among
    // its hits; the frame is ended between tests.
    void TearDown() override { Frame::End(); }
    static Object* Build(const char* tree) { return Object::Build(Json::parse(tree), nullptr); }
};

struct ShapeCase {
    const char* name;
    const char* component;
    float hit; // from (0.2, 0, -10) straight ahead
    vec3 boundsSize;
};

// All of them twice as large as they say, and turned by a right angle around z.
class ShapeTest : public RaysTest, public testing::WithParamInterface<ShapeCase> {};

TEST_P(ShapeTest, AnswersInTheWorld) {
    auto& shape = GetParam();
    auto* object = Object::Build(
        Json::parse(std::string(R"({"Transform": {"scale": [2, 2, 2], "rotation": 90}, )") + shape.component + "}"),
        nullptr);
    auto* collider = object->Get<Collider>();
    auto hit = collider->Hit({{0.2f, 0, -10}, {0, 0, 1}});
    ASSERT_TRUE(hit);
    // The box of 1 by 3 by 1 doubles to 2 by 6 by 2 and, turned, spans 6 by 2 by 2. Its front is
    // at z = -1, which is 9 from the start at -10. The sphere's radius becomes 2, and at x = 0.2
    // its surface is at z = -√(4 - 0.04), about -1.99, hence 8.01.
    EXPECT_NEAR(*hit, shape.hit, 1e-3f);
    EXPECT_NEAR(glm::distance(collider->GetBounds().Size(), shape.boundsSize), 0, 1e-4f);
    EXPECT_FALSE(collider->Hit({{0.2f, 9, -10}, {0, 0, 1}})) << "beside it";
    EXPECT_FALSE(collider->Hit({{0.2f, 0, 10}, {0, 0, 1}})) << "behind the ray";
}

INSTANTIATE_TEST_SUITE_P(All, ShapeTest,
                         testing::Values(ShapeCase{"Box", R"("BoxCollider": {"size": [1, 3, 1]})", 9, {6, 2, 2}},
                                         ShapeCase{"Sphere", R"("SphereCollider": {"radius": 1})", 8.01f, {4, 4, 4}}),
                         [](auto& shape) { return shape.param.name; });

TEST_F(RaysTest, HitsComeNearestFirstAndByLayer) {
    Build(R"({"children": [
        {"name": "Far", "Transform": {"position": [0, 0, 9]}, "BoxCollider": {}},
        {"name": "Near", "Transform": {"position": [0, 0, 3]}, "SphereCollider": {}},
        {"name": "Tile", "layer": "MapTile", "Transform": {"position": [0, 0, 6]}, "BoxCollider": {}},
        {"name": "Off", "active": false, "Transform": {"position": [0, 0, 1]}, "BoxCollider": {}}]})");
    std::vector<std::string> names;
    for (auto& hit : Rays::All({})) names.push_back(hit.collider->GetObject().name);
    EXPECT_EQ(names, (std::vector<std::string>{"Near", "Tile", "Far"}));
    EXPECT_EQ(Rays::First({}, Layers::Mask(Layers::Find("MapTile")))->collider->GetObject().name, "Tile");
    // Within a distance of 4 there is just the sphere around z = 3.
    EXPECT_EQ(Rays::All({}, Layers::All, 4).size(), 1u);
}

TEST_F(RaysTest, PlanesAreHitFromBothSidesButNotBehind) {
    // The plane is y = 1. From y = 4 downwards it is 3 away, and from y = 0 upwards 1. A ray that
    // leads away from it or runs along it has no hit.
    auto ground = Plane::Through({5, 1, 5}, {0, 1, 0});
    EXPECT_FLOAT_EQ(ground.Hit({{0, 4, 0}, {0, -1, 0}}).value(), 3);
    EXPECT_FLOAT_EQ(ground.Hit({{0, 0, 0}, {0, 1, 0}}).value(), 1);
    EXPECT_FALSE(ground.Hit({{0, 4, 0}, {0, 1, 0}}));
    EXPECT_FALSE(ground.Hit({{0, 4, 0}, {1, 0, 0}}));
}

TEST_F(RaysTest, BallsSettleOnTheFloorAndFlyUpWhenPushed) {
    auto* balls = Build(R"({"children": [
        {"name": "A", "Transform": {"position": [0, 2]}, "Body": {"floor": -5}},
        {"name": "B", "Transform": {"position": [0, 0]}, "Body": {"floor": -5, "kinematic": true}}]})");
    auto place = [&](const char* name) { return balls->Find(name)->GetTransform().Position(); };
    for (int i = 0; i < 100; i++) Frame::Step(0.1f);
    // Ten seconds are enough to come to rest, with the centre half a unit above the floor at -5.
    // The kinematic ball has a floor too but doesn't fall.
    EXPECT_NEAR(place("A").y, -4.5f, 0.05f);
    EXPECT_EQ(place("B"), vec3(0));

    auto* a = balls->Find("A")->Get<Body>();
    a->AddImpulse({0, 15, 0});
    Frame::Step(0.2f);
    EXPECT_GT(place("A").y, -4);
    a->Stop();
    vec3 stopped = place("A");
    Frame::Step(0.2f);
    // After Stop the ball hangs in the air: not just the upward motion has ended, it doesn't fall
    // either.
    EXPECT_EQ(place("A"), stopped);
}

} // namespace
