/*
 * Drives scroll views, a scroll bar and a recycling list with simulated fingers, a mouse wheel and
 * fixed frames, then checks where the content lies. Most tests use one view of 400 over 1000 of
 * content, so the content's y runs from 0 at the top to 600 at the bottom, while Position().y runs
 * the other way, from 1 to 0. Input takes effect in the frame stepped after it, and rolling or
 * springing back needs more frames before a place can be compared exactly. The list tests build
 * their own trees and read the rows' names, which carry the index or the thing shown.
 */
#include <numeric>

#include "engine/assets.h"
#include "engine/definition.h"
#include "engine/motion/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/recycling_list.h"
#include "engine/ui/touch_fixture.h"

namespace {

class ScrollTest : public TouchTest {
protected:
    // 400 x 400, over 1000 of content; a button fills the content.
    void Make(const std::string& more = "") {
        // What is passed in more lands inside the ScrollView object right behind verticalBar, so
        // it has to begin with a comma. The bar is a sibling of the view, hence the path that
        // climbs one level.
        canvas = &Build(R"({"name": "View", "RectTransform": {"size": [400, 400]}, "Mask": {}, "Image": {},
            "ScrollView": {"content": "Content", "verticalBar": "../Bar")" +
                        more + R"(}, "children": [
                {"name": "Content", "RectTransform": {"anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0.5, 1],
                 "size": [0, 1000]}, "children": [
                    {"name": "Row", "RectTransform": {"anchorMin": [0, 0], "anchorMax": [1, 1], "size": [0, 0]},
                     "Image": {}, "Button": {}}]}]},
            {"name": "Bar", "RectTransform": {"size": [40, 400], "at": [300, 0]}, "Image": {},
             "ScrollBar": {"handle": "Handle"}, "children": [{"name": "Handle", "RectTransform": {"size": [0, 0]}}]})");
        view = canvas->Find("View")->Get<ScrollView>();
        // The row covers all the content, so a press inside the view lands on a button too. Its
        // count tells a click from a scroll.
        canvas->FindBelow("Row")->Get<Button>()->OnClick.Add(view, [this] { clicks++; });
    }
    // Content is anchored and pivoted at its upper edge: 0 shows its top, and the value grows as
    // it moves up.
    float Top() const { return view->Content()->AnchoredPosition().y; }

    Object* canvas = nullptr;
    ScrollView* view = nullptr;
    int clicks = 0;
};

TEST_F(ScrollTest, ADragThatStartsOnAButtonScrollsAndDoesNotClick) {
    Make();
    Tap(At(0, 0));
    EXPECT_EQ(clicks, 1);
    Press(At(0, 0));
    // The first 30 go into telling a drag from a tap and don't move the content. The next 100 do,
    // so a finger at 130 leaves it at 100.
    Move(At(0, 30));
    Move(At(0, 130));
    EXPECT_NEAR(Top(), 100, 0.1f);
    EXPECT_FALSE(canvas->FindBelow("Row")->Get<Button>()->IsPressed());
    Step(60); // held still: it doesn't roll on
    Release();
    Step(10);
    EXPECT_NEAR(Top(), 100, 0.5f);
    EXPECT_EQ(clicks, 1);
    // 1000 of content in a view of 400 leaves 600 to scroll. 100 of them are done, so the position
    // is 1 - 1/6, about 0.833.
    EXPECT_NEAR(view->Position().y, 1 - 100 / 600.f, 1e-3f);
}

TEST_F(ScrollTest, FollowsTheWheelOfAMouseAboveItUpToItsEnds) {
    Make();
    auto turn = [&](vec2 place, float notches) {
        Input::Move(0, place);
        Input::TurnWheel({0, notches});
        Step(2);
        return Top();
    };
    // The view reaches 200 to each side of the middle, so a mouse at -400 is beside it and its
    // wheel does nothing.
    EXPECT_EQ(turn(At(-400, 0), -1), 0);
    float notch = turn(At(0, 0), -1);
    EXPECT_GT(notch, 50);
    // A hundred notches of more than 50 would be over 5000, but the end at 600 holds. No excess is
    // kept: one notch back moves the content at once by a full notch.
    EXPECT_NEAR(turn(At(0, 0), -100), 600, 0.1f);
    EXPECT_NEAR(turn(At(0, 0), 1), 600 - notch, 0.1f);
}

TEST_F(ScrollTest, RollsOnUntilAFingerHoldsIt) {
    Make();
    // The finger lifts while still moving, 150 in five frames, and that speed carries the content
    // on.
    Drag(At(0, -150), At(0, 0));
    float top = Top();
    Step(10);
    EXPECT_GT(Top(), top + 20);
    Press(At(0, 0));
    top = Top();
    Step(10);
    EXPECT_EQ(Top(), top);
    Release();
    // Neither the drag nor the press that stopped the rolling counts as a click on the row.
    EXPECT_EQ(clicks, 0);
    view->SetVerticalPosition(0);
    EXPECT_EQ(Top(), 600);
    // Three pulls of 380 against the lower end push the content past 600. The 120 frames after
    // them give it two seconds to spring back.
    for (int i = 0; i < 3; i++) Drag(At(0, -190), At(0, 190));
    Step(120);
    EXPECT_NEAR(Top(), 600, 0.5f); // back at its end
}

TEST_F(ScrollTest, TheEndsGiveWayAndComeBack) {
    Make();
    Press(At(0, 0));
    Move(At(0, -30));
    Move(At(0, -180));
    float pulled = -Top();
    EXPECT_GT(pulled, 30);
    EXPECT_LT(pulled, 100); // not as far as the finger
    // The position stays within 0 and 1 even while the content itself is pulled past its end.
    EXPECT_EQ(view->Position().y, 1);
    Release();
    Step(60);
    EXPECT_NEAR(Top(), 0, 0.01f);

    view->elastic = false;
    Drag(At(0, 0), At(0, -180));
    EXPECT_EQ(Top(), 0);
}

TEST_F(ScrollTest, CodeTweensAndTheBarMoveIt) {
    Make();
    float told = -1;
    view->OnScrolled.Add(view, [&](vec2 position) { told = position.y; });
    Tween::Scroll(view, 0, 0.3f);
    // The tween lasts 0.3 seconds, 18 frames. After 10 it is under way, and after 30 it must stand
    // exactly at its goal.
    Step(10);
    EXPECT_GT(Top(), 50);
    Step(20);
    EXPECT_EQ(Top(), 600);
    EXPECT_EQ(told, 0);

    auto& bar = *canvas->Find("Bar")->Get<ScrollBar>();
    EXPECT_EQ(bar.Value(), 0);
    // The handle's share is what is seen of the content: 400 / 1000.
    EXPECT_EQ(bar.Size(), 0.4f);
    // The bar spans -200 to 200 and its handle is 0.4 of that, 160 long. At value 0 it lies at the
    // bottom, from -200 to -40, so a press at -150 takes hold of it. The finger ends above the
    // bar, and the value stops at 1.
    Drag(At(300, -150), At(300, 300));
    EXPECT_EQ(view->Position().y, 1);
    EXPECT_EQ(Top(), 0);

    view->Content()->SetHeight(200);
    Drag(At(0, 0), At(0, 100));
    EXPECT_EQ(Top(), 0); // what fits stays
    view->Content()->GetObject().Destroy();
    Step();
    // Nothing is expected here: the view just has to get through a drag after its content is gone.
    Drag(At(0, 0), At(0, 100));
}

TEST_F(ScrollTest, OneInsideAnotherTakesOnlyItsOwnWay) {
    // Inner fills Outer's content, so a finger lands on both. The larger part of its movement
    // decides which of them follows: 10 against 100 goes to Outer, 100 against 10 to Inner.
    canvas = &Build(R"({"name": "Outer", "RectTransform": {"size": [400, 400]}, "Image": {},
        "ScrollView": {"content": "Content"}, "children": [{"name": "Content", "RectTransform": {"size": [400, 900]}, "children": [
            {"name": "Inner", "RectTransform": {"size": [400, 900]}, "Image": {}, "ScrollView": {"content": "Content",
             "vertical": false, "horizontal": true}, "children": [{"name": "Content", "RectTransform": {"size": [900, 900]}}]}]}]})");
    auto place = [&](const char* name) {
        return canvas->FindBelow(name)->Get<ScrollView>()->Content()->AnchoredPosition();
    };
    Drag(At(0, 0), At(10, 100));
    EXPECT_EQ(place("Inner"), vec2(0));
    EXPECT_GT(place("Outer").y, 50);
    // Outer rolls on after the drag. It has to be at rest before its place is kept for an exact
    // comparison.
    Step(200);
    vec2 outer = place("Outer");
    Drag(At(0, 0), At(100, 10));
    EXPECT_GT(place("Inner").x, 50);
    EXPECT_EQ(place("Outer"), outer);
}

// Hands rows to the list and takes them back into a pool. The using line is needed because
// GetObject(int) would otherwise hide the GetObject() of Component.
class Names : public Component, public RecyclingListSource {
public:
    REFLECT_TYPE(Names, Component)
    using Component::GetObject;
    std::vector<Object*> spare;
    // Counts rows that were created, not those handed out again, so it shows how well the pool is
    // used.
    int made = 0;

    Object* GetObject(int) override {
        if (spare.empty()) return made++, Object::CreateRect("Row", &GetObject());
        auto* row = spare.back();
        spare.pop_back();
        row->SetActive(true);
        return row;
    }
    void ReturnObject(Transform* item) override {
        item->GetObject().SetActive(false);
        // A returned row leaves the content, so that a look at the content's children finds just
        // the rows in use.
        item->GetObject().SetParent(&GetObject());
        spare.push_back(&item->GetObject());
    }
    void ProvideData(Transform* item, int index) override { item->GetObject().name = std::to_string(index); }
};

TEST_F(ScrollTest, AListOfThousandsMakesOnlyWhatIsSeen) {
    canvas = &Build(R"({"name": "View", "Names": {}, "RectTransform": {"size": [400, 400]}, "Image": {},
        "ScrollView": {"content": "Content"},
        "RecyclingList": {"columns": 2, "cellSize": [0, 90], "spacing": [20, 10], "padding": [10, 10, 20, 20]},
        "children": [{"name": "Content", "RectTransform": {"anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0.5, 1],
         "size": [0, 0]}}]})");
    auto& names = *canvas->FindBelow("View")->Get<Names>();
    auto& list = *names.Get<RecyclingList>();
    view = names.Get<ScrollView>();
    // The lowest and highest index among the rows in the content. With no rows it gives INT32_MAX
    // and -1.
    auto seen = [&] {
        int least = INT32_MAX, most = -1;
        for (auto* row : view->Content()->GetObject().Children()) {
            least = std::min(least, std::stoi(row->name));
            most = std::max(most, std::stoi(row->name));
        }
        return std::pair(least, most);
    };
    list.SetSource(&names);
    list.SetCount(4001);
    list.Refill();
    // Rows begin 20 from the top and repeat every 90 + 10. The fourth starts at 320, still within
    // 400, and the fifth at 420 is outside: four rows of two, 0 to 7.
    EXPECT_EQ(seen(), std::pair(0, 7));
    // 4001 cells in two columns make 2001 rows. The last has no gap below it, hence -10, and the
    // padding adds 20 above and 20 below.
    EXPECT_EQ(view->Content()->Size().y, 2001 * 100 - 10 + 40);
    // Index 2 opens the second row. A width of 0 shares out what is there: 400 less 20 of padding
    // and 20 of spacing, halved, is 180, so it spans -190 to -10.
    Rect third = list.Shown(2)->GetRect()->WorldBounds();
    EXPECT_EQ(third.min, At(-190, 200 - 20 - 100 - 90));
    EXPECT_EQ(third.max, At(-10, 200 - 20 - 100));

    canvas->GetTransform().SetLocalScale(0); // a dialog that opens
    Step();
    canvas->GetTransform().SetLocalScale(1);
    // Each jump leaves all earlier rows behind. At most 12 rows made for three jumps shows that
    // they are used again.
    for (float position : {0.5f, 0.25f, 0.f}) {
        view->SetVerticalPosition(position);
        Step();
    }
    EXPECT_EQ(seen().second, 4000);
    EXPECT_LE(names.made, 12);
    EXPECT_TRUE(view->Viewport().WorldBounds().Overlaps(list.Shown(4000)->GetRect()->WorldBounds()));
    EXPECT_EQ(list.Shown(4000)->GetTransform().LocalScale(), vec3(1));

    list.SetCount(3);
    Step();
    EXPECT_EQ(seen(), std::pair(0, 2));
    list.SetCount(0);
    list.Refill();
    EXPECT_EQ(view->Content()->GetObject().ChildCount(), 0);
}

TEST_F(ScrollTest, ALongListFillsItsRowsWithThingsInTheirOrder) {
    // The list's template and its row come from the real asset folder, so both roots have to be
    // set before the tree is built.
    Scenes::SetAssets(AssetFolder());
    Definitions::SetRoot(AssetFolder() / "data");
    canvas = &Build(R"({"template": "Ui/LongList", "name": "List", "RectTransform": {"size": [400, 400]},
        "RecyclingList": {"row": "Ui/Paper", "columns": 2, "cellSize": [0, 90], "spacing": [20, 10]}})");
    auto& list = *canvas->FindBelow("List")->Get<RecyclingList>();
    view = list.Get<ScrollView>();
    std::vector<std::string> things;
    for (int i = 0; i < 500; i++) things.push_back(std::to_string(i));
    auto fill = [](Object& row, const std::string& thing) { row.name = thing; };
    // Read like a player: by where the rows are on the screen.
    auto seen = [&] {
        // The map sorts by -y, then x: upper rows first, and from left to right within a row.
        // Inactive rows are spares and are left out.
        std::map<std::pair<float, float>, int> byPlace;
        for (auto* row : view->Content()->GetObject().Children()) {
            vec3 place = row->GetTransform().Position();
            if (row->IsActive()) byPlace[{-place.y, place.x}] = std::stoi(row->name);
        }
        std::vector<int> names;
        for (auto& [place, name] : byPlace) names.push_back(name);
        return names;
    };
    // As many consecutive numbers as there are rows seen: from 12 with eight rows it gives 12 to
    // 19. A gap, a repeat or a swap in the list breaks the match.
    auto inOrder = [&](int from) {
        std::vector<int> names(seen().size());
        std::iota(names.begin(), names.end(), from);
        return names;
    };

    list.Show(things, fill);
    Step();
    EXPECT_EQ(seen(), inOrder(0));
    for (int i = 0; i < 6; i++) Drag(At(0, -150), At(0, 150));
    Step(200);
    int first = seen().front();
    EXPECT_GT(first, 10);
    EXPECT_EQ(seen(), inOrder(first));

    things.pop_back();
    // Showing a list that is one shorter keeps the place: the same thing is still first.
    list.Show(things, fill); // something was sold
    Step();
    EXPECT_EQ(seen(), inOrder(first));
    EXPECT_LE(view->Content()->GetObject().ChildCount(), 16);
    list.Show(std::vector<std::string>{"7"}, fill);
    Step();
    EXPECT_EQ(seen(), std::vector{7});
    EXPECT_EQ(view->Position().y, 1);
}

} // namespace
