/*
 * Builds rects with layout components, runs frames and compares where the children end up. PlaceOf
 * turns one child's rect into text such as "5,7 50x20" and Places joins these for a whole box, so
 * a failing case shows its numbers. Box supplies the tree for the table of cases and for the test
 * of when a layout runs again. The last two tests build their own trees for sizes that follow from
 * content and for proportions.
 */
#include <gtest/gtest.h>

#include "engine/frame.h"
#include "engine/json.h"
#include "engine/scenes.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"

namespace {

// Where an object stands, from the upper left corner of its parent.
std::string PlaceOf(const Object& object) {
    // The parent must exist and have a rect. World y grows upwards, so the distance from the top
    // is the parent's max.y less the child's. Rounding makes 133.33 read as 133.
    auto& parent = *object.Parent()->GetRect();
    auto box = object.GetRect()->WorldBounds(), all = parent.WorldBounds();
    auto round = [](float number) { return std::to_string(int(std::lround(number))); };
    return round(box.min.x - all.min.x) + "," + round(all.max.y - box.max.y) + " " + round(box.Size().x) + "x" +
           round(box.Size().y);
}

class LayoutTest : public testing::Test {
protected:
    void TearDown() override { Frame::End(); }

    // A box of 400 x 200 with the layout on it and three children that would like to be 50 x 20.
    static Object& Box(const std::string& layout, const std::string& first = "{}") {
        // The layout is a bare "key": value pair pasted into the JSON of the box. The other
        // argument is the whole LayoutElement of the first child; the remaining two get an empty
        // one.
        std::string children;
        for (auto& element : {first, std::string("{}"), std::string("{}")}) {
            if (!children.empty()) children += ",";
            children += R"({"RectTransform": {"size": [50, 20]}, "LayoutElement": )" + element + "}";
        }
        return *Object::Build(Json::parse(R"({"name": "Box", "RectTransform": {"size": [400, 200]}, )" + layout +
                                          R"(, "children": [)" + children + "]}"),
                              nullptr);
    }
    static std::string Places(const Object& box) {
        std::string places;
        for (auto* child : box.Children()) places += (places.empty() ? "" : " | ") + PlaceOf(*child);
        return places;
    }
};

struct Case {
    const char *layout, *firstElement, *places;
};

// WithParamInterface adds GetParam to a fixture that is a testing::Test already.
class LayoutCases : public LayoutTest, public testing::WithParamInterface<Case> {};

// In align, x runs from left to right and y from bottom to top: with [1, 0] the two children that
// count stand at the lower right, and the ignored one keeps its place in the middle. On the
// circle, 180 degrees for three children make steps of 90, from the right over the bottom to the
// left, with middles at (300, 100), (200, 200) and (100, 100).
TEST_P(LayoutCases, PlaceTheirChildren) {
    auto& box = Box(GetParam().layout, GetParam().firstElement);
    Frame::Step(0.1f);
    EXPECT_EQ(Places(box), GetParam().places);
}

// Padding begins with the left side and has the top third: 5, then 5 + 50 + 10 = 65. Centred, 170
// of 400 are used, which leaves 115 in front. Flexible widths of 2, 1 and 1 divide the whole 400
// into 200, 100 and 100. Without controlWidth the children keep their 50 in slots of 133.33. 500
// wanted in 400 takes 100 from the first. Two cells of 190 and a gap of 20 fill 400, so the third
// starts at 80 + 10 = 90.
INSTANTIATE_TEST_SUITE_P(
    All, LayoutCases,
    testing::Values(Case{R"("HorizontalLayout": {"spacing": 10, "padding": [5, 0, 7, 0]})", "{}",
                         "5,7 50x20 | 65,7 50x20 | 125,7 50x20"},
                    Case{R"("HorizontalLayout": {"spacing": 10, "align": [0.5, 0.5]})", "{}",
                         "115,90 50x20 | 175,90 50x20 | 235,90 50x20"},
                    Case{R"("HorizontalLayout": {"expandWidth": true, "expandHeight": true})",
                         R"({"flexibleSize": [2, 1]})", "0,0 200x200 | 200,0 100x200 | 300,0 100x200"},
                    Case{R"("HorizontalLayout": {"controlWidth": false, "expandWidth": true})", "{}",
                         "0,0 50x20 | 133,0 50x20 | 267,0 50x20"},
                    // Too little room: what can give way does.
                    Case{R"("HorizontalLayout": {})", R"({"preferredSize": [400, 20]})",
                         "0,0 300x20 | 300,0 50x20 | 350,0 50x20"},
                    Case{R"("VerticalLayout": {"spacing": 4, "expandWidth": true})", R"({"preferredSize": [0, 60]})",
                         "0,0 400x60 | 0,64 400x20 | 0,88 400x20"},
                    Case{R"("VerticalLayout": {"align": [1, 0]})", R"({"ignoreLayout": true})",
                         "175,90 50x20 | 350,160 50x20 | 350,180 50x20"},
                    Case{R"("GridLayout": {"cellSize": [190, 80], "spacing": [20, 10]})", "{}",
                         "0,0 190x80 | 210,0 190x80 | 0,90 190x80"},
                    Case{R"("GridLayout": {"cellSize": [50, 40], "constraint": "Rows", "count": 3, "align": [0.5, 1]})",
                         "{}", "175,0 50x40 | 175,40 50x40 | 175,80 50x40"},
                    Case{R"("RadialLayoutGroup": {"radius": 100, "totalAngle": 180})", "{}",
                         "275,90 50x20 | 175,190 50x20 | 75,90 50x20"}));

TEST_F(LayoutTest, LeavesChildrenAloneUntilSomethingChanges) {
    auto& box = Box(R"("HorizontalLayout": {})");
    Frame::Step(0.1f);
    auto& last = *box.Child(2)->GetRect();
    last.SetAnchoredPosition({300, -100}); // a tween
    Frame::Step(0.1f);
    // A middle at (300, 100) means a corner at (275, 90): the child stays where it was put,
    // because nothing has called for a new layout.
    EXPECT_EQ(PlaceOf(*box.Child(2)), "275,90 50x20");

    // With two children left the last one belongs at x = 50, and the new layout overwrites the
    // place it was moved to.
    box.Child(0)->SetActive(false);
    Frame::Step(0.1f);
    EXPECT_EQ(PlaceOf(*box.Child(2)), "50,0 50x20");

    // Leaving and coming back calls for a layout, even though the box ends up with the same
    // children.
    box.Child(2)->SetParent(nullptr);
    last.SetAnchoredPosition({300, -100});
    last.GetObject().SetParent(&box);
    Frame::Step(0.1f);
    EXPECT_EQ(PlaceOf(*box.Child(2)), "50,0 50x20");

    last.SetAnchoredPosition({300, -100});
    auto& layout = *box.Get<LayoutGroup>();
    layout.SetEnabled(false);
    layout.SetEnabled(true);
    Frame::Step(0.1f);
    EXPECT_EQ(PlaceOf(*box.Child(2)), "50,0 50x20");

    last.SetAnchoredPosition({300, -100});
    // Rebuild places the children at once, without a frame.
    LayoutGroup::Rebuild(box);
    EXPECT_EQ(PlaceOf(*box.Child(2)), "50,0 50x20");
}

TEST_F(LayoutTest, GrowsWithATextThatBreaks) {
    auto& list = *Object::Build(Json::parse(R"({"name": "List", "RectTransform": {"size": [300, 10], "pivot": [0, 1]},
        "VerticalLayout": {"expandWidth": true, "padding": 10}, "ContentFitter": {}, "children": [
            {"Label": {"text": "One line", "size": 40, "lineHeight": 1}},
            {"VerticalLayout": {"expandWidth": true}, "children": [
                {"name": "Text", "Label": {"text": "", "size": 40, "lineHeight": 1}}]}]})"),
                                nullptr);
    auto& label = *list.FindBelow("Text")->Get<Label>();
    Frame::Step(0.1f);
    // 10 + 40 + 40 + 10 = 100: a line of size 40 at line height 1 is 40 high, and an empty text
    // still takes up one line.
    EXPECT_EQ(list.GetRect()->Size(), vec2(300, 100));
    label.text = "This text needs rather more than a single line";
    Frame::Step(0.1f);
    EXPECT_EQ(label.LineCount(), 4);
    // Four lines take 160, so 10 + 40 + 160 + 10 = 220. One step carries the change from the label
    // through the inner layout to the outer fitter.
    EXPECT_EQ(list.GetRect()->Size(), vec2(300, 220));
}

TEST_F(LayoutTest, KeepsAProportion) {
    auto& box = *Object::Build(Json::parse(R"({"name": "Box", "RectTransform": {"size": [400, 100]}, "children": [
        {"AspectFitter": {"ratio": 2}}, {"AspectFitter": {"ratio": 2, "mode": "AroundParent"}}]})"),
                               nullptr);
    Frame::Step(0.1f);
    // By default the rect fits inside its parent: 100 high, so 200 wide. AroundParent covers the
    // parent instead: 400 wide, so 200 high.
    EXPECT_EQ(box.Child(0)->GetRect()->Size(), vec2(200, 100));
    EXPECT_EQ(box.Child(1)->GetRect()->Size(), vec2(400, 200));
}

} // namespace
