/*
 * Builds small trees of objects from JSON and checks the order of their hooks, how they end and
 * where they lie. Diarist writes each hook with the name of its object into the shared diary,
 * which the tests compare line by line. Start and the end of destroyed objects wait for
 * Frame::Step, so a test has to step to see them.
 */
#include <gtest/gtest.h>

#include "engine/frame.h"
#include "engine/json.h"
#include "engine/scenes.h"

namespace {

// Shared by all Diarists; SetUp empties it, so no test sees the lines of another.
std::vector<std::string> diary;

class Diarist : public Component {
public:
    REFLECT_TYPE(Diarist, Component, friendly, lines, destroys)
    Ref<Diarist> friendly;
    std::vector<Ref<Object>> lines;
    bool destroys = false;

protected:
    void Awake() override {
        Write("awake");
        if (destroys) GetObject().Destroy();
    }
    void OnEnable() override { Write("on"); }
    void Start() override { Write("start"); }
    void OnDisable() override { Write("off"); }
    void OnDestroy() override { Write("end"); }

private:
    void Write(const char* what) { diary.push_back(GetObject().name + " " + what); }
};

using Lines = std::vector<std::string>;

class ObjectTest : public testing::Test {
protected:
    void SetUp() override { diary.clear(); }
    void TearDown() override { Frame::End(); }
    static Object* Build(const char* tree) { return Object::Build(Json::parse(tree), nullptr); }
};

TEST_F(ObjectTest, LivesThroughItsHooksInOrder) {
    auto* root = Build(R"({"name": "A", "Diarist": {"friendly": "B", "lines": ["B", "."]}, "children": [
        {"name": "B", "Diarist": {}}, {"name": "C", "active": false, "Diarist": {}}]})");
    // All wake before the first is switched on. C is inactive and writes nothing until it is
    // shown.
    EXPECT_EQ(diary, (Lines{"A awake", "B awake", "A on", "B on"}));
    EXPECT_EQ(root->Get<Diarist>()->friendly->GetObject().name, "B");
    EXPECT_EQ(root->Get<Diarist>()->lines[1].Get(), root);

    diary.clear();
    Frame::Step(0.1f);
    EXPECT_EQ(diary, (Lines{"A start", "B start"}));

    diary.clear();
    root->Find("C")->SetActive(true);
    Frame::Step(0.1f);
    root->SetActive(false);
    EXPECT_EQ(diary, (Lines{"C awake", "C on", "C start", "A off", "B off", "C off"}));

    diary.clear();
    Ref<Object> gone = root;
    root->Destroy();
    // Destroy only marks the object: references hold and no hook runs until the next step. There
    // is no "off" then, since A was hidden already.
    EXPECT_TRUE(gone && diary.empty());
    Frame::Step(0.1f);
    EXPECT_FALSE(gone);
    EXPECT_EQ(diary, (Lines{"A end", "B end", "C end"}));
}

TEST_F(ObjectTest, ASecondOneMayDestroyItselfWhileItWakes) {
    auto* root = Build(R"({"name": "A", "children": [{"name": "B", "Diarist": {"destroys": true}}]})");
    // B leaves its parent at once, but ends with the frame; it never gets as far as "on" or
    // "start".
    EXPECT_EQ(root->ChildCount(), 0);
    Frame::Step(0.1f);
    EXPECT_EQ(diary, (Lines{"B awake", "B end"}));
}

TEST_F(ObjectTest, IsShownNoMoreAfterItsEnd) {
    auto* root = Build(R"({"name": "A", "children": [{"name": "B", "Diarist": {}}, {"name": "C", "Diarist": {}}]})");
    auto hide = [](Ref<Object> other) -> Task<> {
        // When C ends, its task is dropped and this destructor tries to show B again, which has
        // ended before. The diary must have no "B on".
        struct Hidden {
            Ref<Object> object;
            ~Hidden() { object->SetActive(true); }
        } hidden{other};
        other->SetActive(false);
        co_await Until([] { return false; });
    };
    root->Find("C")->Get<Diarist>()->StartTask(hide(root->Find("B")));
    diary.clear();
    root->Destroy();
    Frame::Step(0.1f);
    EXPECT_EQ(diary, (Lines{"B end", "C off", "C end"}));
}

TEST_F(ObjectTest, KeepsItsPlaceInTheWorldWhenItMovesToAnotherParent) {
    auto* root = Build(R"({"name": "A", "children": [
        {"name": "B", "Transform": {"position": [10, 0], "rotation": 90, "scale": [2, 2, 1]}},
        {"name": "C", "Transform": {"position": [1, 2], "rotation": 30}}]})");
    auto* child = root->Find("C");
    child->SetParent(root->Find("B"));
    // By default the place in the world stays, so the scale of 2 that B has is evened out.
    EXPECT_NEAR(glm::distance(child->GetTransform().Position(), vec3(1, 2, 0)), 0, 1e-4f);
    EXPECT_NEAR(glm::length(vec3(child->GetTransform().Matrix()[0])), 1, 1e-4f);
    child->SetParent(root, false);
    // With false the local values stay instead. Below B they were (1, 4.5): the way from (10, 0)
    // to (1, 2) is (-9, 2), turned back by 90 degrees (2, 9), and halved by the scale.
    EXPECT_NEAR(child->GetTransform().Position().y, 4.5f, 1e-4f);
}

TEST_F(ObjectTest, RectanglesHangOnTheirAnchors) {
    auto* root = Build(R"({"name": "Panel", "RectTransform": {"size": [400, 200], "pivot": [0, 0]}, "children": [
        {"name": "Wide", "RectTransform": {"anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0.5, 1], "at": [0, -10], "size": [-40, 50]}}]})");
    auto* wide = root->Find("Wide")->GetRect();
    // The anchors span the panel's width, so the size is added to it: 400 - 40 = 360. The top
    // hangs 10 below the upper edge at 200, hence 140 to 190.
    EXPECT_EQ(wide->Size(), vec2(360, 50));
    EXPECT_EQ(wide->WorldBounds().min, vec2(20, 140));
    root->GetRect()->SetSize({1000, 300});
    EXPECT_EQ(wide->WorldBounds().max, vec2(980, 290));
    wide->SetPosition(vec3(500, 100, 0));
    // Measured from the anchor, which now lies at (500, 300).
    EXPECT_EQ(wide->AnchoredPosition(), vec2(0, -200));
}

} // namespace
