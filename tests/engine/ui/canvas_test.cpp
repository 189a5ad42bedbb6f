/*
 * Builds small interface trees from JSON and asks what a finger at a point would touch, what
 * covers a thing, and how groups, masks and holes change the answer. Under turns the hits of
 * Canvas::Raycast into one string, front to back, so a single comparison checks both which objects
 * are hit and their order. The tests then alter the same tree and ask again without running a
 * frame in between, so the answers have to follow the tree as it stands.
 */
#include "engine/ui/canvas.h"

#include <gtest/gtest.h>

#include "engine/draw/screen.h"
#include "engine/frame.h"
#include "engine/json.h"
#include "engine/scenes.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/mask.h"

namespace {

class CanvasTest : public testing::Test {
protected:
    void TearDown() override { Frame::End(); }

    // Names of what lies under a point, front to back.
    static std::string Under(vec2 point) {
        // Each hit reads "name@canvas" with a space behind it, so expected strings end in a space
        // and "" means that nothing was hit.
        std::string names;
        for (auto& hit : Canvas::Raycast(point)) names += hit.object->name + "@" + hit.canvas->GetObject().name + " ";
        return names;
    }
    static Object& Build(const char* tree) { return *Object::Build(Json::parse(tree), nullptr); }
};

TEST_F(CanvasTest, HitsWhatAFingerTouchesFrontToBack) {
    Build(R"({"name": "Front", "RectTransform": {}, "Canvas": {"order": 1}, "children": [
        {"name": "Glass", "Image": {"raycastTarget": false}}, {"name": "Badge", "Image": {}}]})");
    auto& back = Build(R"({"name": "Back", "RectTransform": {}, "Canvas": {}, "children": [
        {"name": "Panel", "RectTransform": {"size": [400, 400]}, "Image": {}, "children": [
            {"name": "Button", "Image": {}, "children": [{"name": "Icon", "RectTransform": {"size": [10, 10]}, "Image": {}}]},
            {"name": "Popup", "RectTransform": {}, "Canvas": {"overrideSorting": true, "order": 2}, "Image": {}}]},
        {"name": "Later", "Image": {}}]})");
    vec2 middle = Screen::Size() / 2.f;
    // Front has order 1 and beats Back; Popup sorts itself with 2 and beats both, though it is
    // nested in Back. Within a canvas later siblings come first, and children before their parent.
    // Glass takes no rays.
    EXPECT_EQ(Under(middle), "Popup@Popup Badge@Front Later@Back Icon@Back Button@Back Panel@Back ");
    // Panel reaches 200 from the middle; the smaller pictures end before 150.
    EXPECT_EQ(Under(middle + vec2(150, 0)), "Panel@Back ");

    // Order -1 puts Popup behind the canvas it is nested in. Panel, now the last sibling, passes
    // in front of Later, and a scale of 0 leaves nothing of Icon to hit.
    back.FindBelow("Popup")->Get<Canvas>()->order = -1;
    back.FindBelow("Panel")->SetAsLast();
    back.FindBelow("Icon")->GetTransform().SetLocalScale(0);
    EXPECT_EQ(Under(middle), "Badge@Front Button@Back Panel@Back Later@Back Popup@Popup ");
}

TEST_F(CanvasTest, KnowsWhatLiesOverAThingAndOverTheScreen) {
    auto& root = Build(R"({"name": "Canvas", "RectTransform": {}, "Canvas": {}, "children": [
        {"name": "Backdrop", "RectTransform": {"size": [9000, 9000]}, "Image": {}},
        {"name": "Panel", "RectTransform": {"size": [400, 400]}, "Image": {}, "children": [
            {"name": "Button", "Image": {}, "children": [{"name": "Icon", "Image": {}}]},
            {"name": "Badge", "RectTransform": {"size": [10, 10]}, "Image": {}}]},
        {"name": "Bag", "active": false, "RectTransform": {"size": [300, 300]}, "Image": {}},
        {"name": "Dialog", "active": false, "RectTransform": {"size": [9000, 9000]}, "CanvasGroup": {}, "Image": {}}]})");
    auto& button = *root.FindBelow("Button");
    // Cover returns null when nothing lies over the thing, which reads as "" here. Null as the
    // thing asks about the whole screen.
    auto over = [&](const Object* thing, const Object* except = nullptr) {
        auto* cover = Canvas::Cover(thing, except);
        return cover ? cover->name : "";
    };
    EXPECT_EQ(over(nullptr), "");
    // Icon is the Button's own child and Badge hides a mere 10 x 10 of it, so neither counts as a
    // cover.
    EXPECT_EQ(over(&button), "");
    root.Find("Bag")->SetActive(true);
    EXPECT_EQ(over(nullptr), "");
    EXPECT_EQ(over(&button), "Bag");
    auto& dialog = *root.Find("Dialog");
    dialog.SetActive(true);
    EXPECT_EQ(over(nullptr), "Dialog");
    EXPECT_EQ(over(&button), "Dialog");
    // Leaving out the frontmost cover brings up the next one beneath it.
    EXPECT_EQ(over(&button, &dialog), "Bag");
    dialog.Get<CanvasGroup>()->blocksRaycasts = false; // it closes
    EXPECT_EQ(over(nullptr), "");
}

TEST_F(CanvasTest, GroupsAndMasksHoldForAllBelow) {
    auto& root = Build(R"({"name": "Canvas", "RectTransform": {}, "Canvas": {}, "children": [
        {"name": "Window", "Mask": {}, "children": [
            {"name": "Long", "RectTransform": {"size": [100, 1000]}, "CanvasGroup": {"alpha": 0.5}, "Image": {}, "children": [
                {"name": "Free", "CanvasGroup": {"ignoreParentGroups": true}, "Image": {}}]}]}]})");
    vec2 middle = Screen::Size() / 2.f;
    EXPECT_EQ(Under(middle), "Free@Canvas Long@Canvas ");
    // Long reaches 500 up from the middle, but the Mask on Window ends before 100, and what sticks
    // out of it can't be hit.
    EXPECT_EQ(Under(middle + vec2(0, 100)), "");

    auto &longer = *root.FindBelow("Long"), &free = *root.FindBelow("Free");
    auto& group = *longer.Get<CanvasGroup>();
    // This shuts out Long alone: Free ignores the groups above it, so it stays touchable and keeps
    // an alpha of 1 instead of 0.5.
    group.blocksRaycasts = group.interactable = false;
    EXPECT_EQ(Under(middle), "Free@Canvas ");
    EXPECT_FALSE(CanvasGroup::IsInteractable(longer));
    EXPECT_TRUE(CanvasGroup::IsInteractable(free));
    EXPECT_EQ(CanvasGroup::AlphaOf(longer), 0.5f);
    EXPECT_EQ(CanvasGroup::AlphaOf(free), 1);

    free.Get<CanvasGroup>()->ignoreParentGroups = false;
    EXPECT_EQ(Under(middle), "");
    // A disabled group has no say, even though its flags are still false.
    group.SetEnabled(false);
    EXPECT_EQ(Under(middle), "Free@Canvas Long@Canvas ");
}

TEST_F(CanvasTest, AFingerReachesThroughTheHoleOfAnOverlay) {
    Build(R"({"name": "Canvas", "RectTransform": {}, "Canvas": {}, "children": [{"name": "Target", "Image": {}},
        {"name": "Dark", "RectTransform": {"anchorMin": [0, 0], "anchorMax": [1, 1], "size": [0, 0]},
         "HoleOverlay": {"target": "../Target", "margin": 5}}]})");
    // 52 lies past the Target's edge but within the margin of 5, so the hole lets the finger
    // through and it meets nothing. 60 lies on the dark part.
    vec2 middle = Screen::Size() / 2.f;
    EXPECT_EQ(Under(middle + vec2(52, 0)), "");
    EXPECT_EQ(Under(middle), "Target@Canvas ");
    EXPECT_EQ(Under(middle + vec2(60, 0)), "Dark@Canvas ");
}

} // namespace
