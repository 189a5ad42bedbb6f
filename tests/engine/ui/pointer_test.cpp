/*
 * Sends simulated touches through the pointer system and records which component hears what, and
 * in which order. The diary components write into one shared string, which the tests take and
 * empty with Read, so each check covers just what came since the last one. Press, Move, Release,
 * Tap and Drag serve for ordinary gestures; where the timing within a frame matters, the tests
 * feed Input directly and then call Step. Much of this is about touches that end oddly, because an
 * object vanishes, the focus is lost or a pause begins.
 */
#include "engine/ui/pointer_system.h"

#include "engine/log.h"
#include "engine/ui/pointer_trigger.h"
#include "engine/ui/touch_fixture.h"

namespace {

// Entries end in ", ", and so do the expected strings. The string outlives a test, so SetUp
// empties it.
std::string diary;

void Write(const Component& component, const char* what) { diary += component.GetObject().name + " " + what + ", "; }

// The flags are listed in REFLECT_TYPE and set by name in the test trees. Each gives the component
// one awkward habit during a down or a click.
class PressDiary : public Component, public Pressable, public Clickable {
public:
    REFLECT_TYPE(PressDiary, Component, fails, destroysItself, hidesItself, closes)
    bool fails = false, destroysItself = false, hidesItself = false, closes = false;

    void OnPointerDown(PointerEvent&) override {
        // Comes first, so that the entry is there even when a flag makes the method throw.
        Write(*this, "down");
        if (destroysItself) GetObject().Destroy();
        if (hidesItself) GetObject().SetActive(false);
        if (fails) throw std::runtime_error("as planned");
    }
    void OnPointerUp(PointerEvent& event) override { Write(*this, event.cancelled ? "cancelled" : "up"); }
    void OnPointerClick(PointerEvent&) override {
        Write(*this, "click");
        if (closes) GetObject().Destroy();
    }
};

class HoverDiary : public Component, public Hoverable {
public:
    REFLECT_TYPE(HoverDiary, Component)
    void OnPointerEnter(PointerEvent&) override { Write(*this, "enter"); }
    void OnPointerExit(PointerEvent&) override { Write(*this, "exit"); }
};

class HoldDiary : public Component, public Holdable {
public:
    REFLECT_TYPE(HoldDiary, Component)
    void OnPointerHold(PointerEvent&) override { Write(*this, "hold"); }
};

// Follows the finger, as cards and tokens do.
class DragDiary : public Component, public Draggable {
public:
    REFLECT_TYPE(DragDiary, Component)
    void OnBeginDrag(PointerEvent&) override { Write(*this, "begin"); }
    // Writes nothing, so the expected strings don't depend on how many moves a drag takes.
    void OnDrag(PointerEvent& event) override { GetTransform().SetPosition(vec3(event.position, 0)); }
    void OnEndDrag(PointerEvent&) override { Write(*this, "end"); }
};

// Adopts what is dropped on it and shows a sibling named Question if there is one, as a drop that
// opens a dialog would. It needs a parent itself, since that is where it looks.
class DropDiary : public Component, public DropTarget {
public:
    REFLECT_TYPE(DropDiary, Component)
    void OnDrop(PointerEvent& event) override {
        Write(*this, ("takes " + event.dragged->name).c_str());
        event.dragged->SetParent(&GetObject());
        if (auto* question = GetObject().Parent()->Find("Question")) question->SetActive(true);
    }
};

class PointerTest : public TouchTest {
protected:
    void SetUp() override { diary.clear(); }
    static std::string Read() { return std::exchange(diary, ""); }
};

TEST_F(PointerTest, ATapGoesToTheNearestParentThatTakesIt) {
    Build(R"({"name": "Card", "PressDiary": {}, "Image": {}, "children": [{"name": "Icon", "Image": {}}]})");
    Press(At(0, 0));
    EXPECT_EQ(Read(), "Card down, ");
    EXPECT_TRUE(PointerSystem::IsOverInterface());
    Release();
    EXPECT_EQ(Read(), "Card up, Card click, ");

    Press(At(0, 0));
    Move(At(300, 0));
    Release();
    // The finger was lifted outside Card, so the press ends with an up and no click.
    EXPECT_EQ(Read(), "Card down, Card up, ");
    EXPECT_FALSE(PointerSystem::IsOverInterface());
}

// As when a dialog closes, and another one or what lies behind it is under the finger.
TEST_F(PointerTest, TheSecondTapOfADoubleTapAnswersNothingElse) {
    Build(R"({"name": "Behind", "PressDiary": {}, "Image": {}},
             {"name": "Front", "PressDiary": {"closes": true}, "Image": {}})");
    // The first tap destroys Front. The second reaches Behind, but its click is withheld, as the
    // finger may have been meant for what has just gone.
    Tap(At(0, 0));
    Tap(At(10, 0));
    EXPECT_EQ(Read(), "Front down, Front up, Front click, Behind down, Behind up, ");
    // After a wait, two quick taps on one and the same object are two clicks.
    Step(20);
    Tap(At(0, 0));
    Tap(At(0, 0));
    EXPECT_EQ(Read(), "Behind down, Behind up, Behind click, Behind down, Behind up, Behind click, ");
}

TEST_F(PointerTest, ATapRightAfterADropAnswersNoQuestionThatTheDropHasOpened) {
    Build(R"({"name": "Slot", "DropDiary": {}, "Image": {}},
             {"name": "Card", "RectTransform": {"at": [0, 300]}, "DragDiary": {}, "Image": {}},
             {"name": "Question", "active": false, "PressDiary": {}, "Image": {}})");
    Drag(At(0, 300), At(0, 0));
    Read();
    // Two taps with ten steps before each bring a down and an up but no click; the third is a
    // click. The guard after a drop thus outlasts a single tap.
    for (int tap = 0; tap < 2; tap++) {
        Step(10);
        Tap(At(0, 0));
        EXPECT_EQ(Read(), "Question down, Question up, ");
    }
    Step(10);
    Tap(At(0, 0));
    EXPECT_EQ(Read(), "Question down, Question up, Question click, ");
}

TEST_F(PointerTest, ATapRightAfterScrollingCounts) {
    Build(R"({"name": "Floor", "RectTransform": {"size": [900, 900]}, "Image": {}},
             {"name": "List", "RectTransform": {"size": [600, 600]}, "DragDiary": {}, "Image": {},
              "children": [{"name": "Entry", "PressDiary": {}, "Image": {}}]})");
    // The drag leaves List, and Entry with it, centred under the finger. Nothing here takes drops,
    // so no guard is set up and the very next tap is a click.
    Drag(At(250, 0), At(0, 0));
    Read();
    Tap(At(0, 0));
    EXPECT_EQ(Read(), "Entry down, Entry up, Entry click, ");
}

TEST_F(PointerTest, ATapWithinOneFrameCounts) {
    Build(R"({"name": "Card", "PressDiary": {}, "Image": {}})");
    for (int tap = 0; tap < 2; tap++) {
        // No step is run in between, so both taps are waiting before a frame has looked at them.
        // They must come out complete and in order.
        Input::Press(0, At(0, 0));
        Input::Release(0);
    }
    Step(5);
    EXPECT_EQ(Read(), "Card down, Card up, Card click, Card down, Card up, Card click, ");
}

TEST_F(PointerTest, ThePressedObjectMayGoAway) {
    for (auto* how : {"destroysItself", "hidesItself"}) {
        auto& canvas = Build(std::string(R"({"name": "Floor", "PressDiary": {}, "Image": {}},
            {"name": "Card", "PressDiary": {")") +
                             how + R"(": true}, "Image": {}})");
        Press(At(0, 0));
        EXPECT_EQ(Read(), "Card down, ");
        Move(At(10, 0));
        // Finds Card if it was merely hidden; a destroyed one isn't there any more.
        if (auto* card = canvas.Find("Card")) card->SetActive(true); // what comes back has forgotten the finger
        Release();
        // Floor gets nothing either, although Card has gone from above it: an up belongs to the
        // object that had the down.
        EXPECT_EQ(Read(), "");
        canvas.Destroy();
        Step();
    }
}

TEST_F(PointerTest, AnErrorInOneComponentKeepsNothingFromTheOthers) {
    std::string logged;
    // SetListener returns the listener it replaces. That one is put back before the checks, as the
    // lambda refers to a local string.
    auto before = Log::SetListener([&](Log::Level, std::string_view line) { logged = line; });
    // The "#2" keeps the two keys apart within one JSON object. The first component throws, and
    // the second must still hear the down.
    Build(R"({"name": "Card", "PressDiary": {"fails": true}, "PressDiary#2": {}, "Image": {}})");
    Press(At(0, 0));
    Log::SetListener(before);
    EXPECT_EQ(Read(), "Card down, Card down, ");
    EXPECT_NE(logged.find("Canvas/Card PressDiary: as planned"), logged.npos) << logged;
}

TEST_F(PointerTest, OneFingerOrMany) {
    Build(R"({"name": "Left", "RectTransform": {"at": [-200, 0]}, "PressDiary": {}, "Image": {}},
             {"name": "Right", "RectTransform": {"at": [200, 0]}, "PressDiary": {}, "Image": {}})");
    // Each finger has a press of its own, so lifting one leaves the other down.
    Press(At(-200, 0), 0);
    Press(At(200, 0), 1);
    Release(0);
    Release(1);
    EXPECT_EQ(Read(), "Left down, Right down, Left up, Left click, Right up, Right click, ");

    // With one finger at a time, finger 1 goes unheard while finger 0 is down, and so does its
    // release.
    Input::multiTouch = false;
    Press(At(-200, 0), 0);
    Press(At(200, 0), 1);
    Input::Release(0);
    Input::Release(1);
    Input::Press(0, At(200, 0)); // in the frame in which the first one was lifted
    Step(3);
    EXPECT_EQ(Read(), "Left down, Left up, Left click, Right down, ");
}

TEST_F(PointerTest, WithoutTheFocusNoFingerStaysDown) {
    Build(R"({"name": "Card", "PressDiary": {}, "DragDiary": {}, "Image": {}}, 
             {"name": "Slot", "RectTransform": {"at": [0, 300]}, "DropDiary": {}, "Image": {}})");
    Press(At(0, 0));
    Move(At(0, 300));
    Application::ChangeFocus(false);
    Step();
    // The finger is over Slot, but losing the focus is no drop: Card hears that its press and its
    // drag are over, and Slot hears nothing.
    EXPECT_EQ(Read(), "Card down, Card begin, Card cancelled, Card end, ");
    Release();
    EXPECT_EQ(Read(), "");
    EXPECT_TRUE(Input::Touches().empty());
}

TEST_F(PointerTest, NothingIsTouchedDuringAPause) {
    Build(R"({"name": "Card", "PressDiary": {}, "Image": {}})");
    Press(At(0, 0));
    // A pause lasts as long as its object, and two may overlap; optional lets the test end each
    // one by hand.
    std::optional<PointerSystem::Pause> pause(std::in_place), another(std::in_place);
    Step();
    EXPECT_EQ(Read(), "Card down, Card cancelled, ");
    Release();
    pause.reset();
    // One pause is still in force, so this press is ignored. Its down was never delivered, so
    // lifting the finger after the pause brings nothing either.
    Press(At(0, 0));
    another.reset();
    Release();
    EXPECT_EQ(Read(), "");
    Tap(At(0, 0));
    EXPECT_EQ(Read(), "Card down, Card up, Card click, ");
}

TEST_F(PointerTest, EnterAndExitReachAllParents) {
    Build(R"({"name": "Bar", "RectTransform": {"size": [400, 100]}, "HoverDiary": {}, "Image": {}, "children": [
        {"name": "One", "RectTransform": {"at": [-100, 0]}, "HoverDiary": {}, "Image": {}},
        {"name": "Two", "RectTransform": {"at": [100, 0]}, "HoverDiary": {}, "Image": {}}]})");
    Press(At(-100, 0));
    EXPECT_EQ(Read(), "One enter, Bar enter, ");
    Move(At(100, 0));
    // Bar is a parent of both and stays under the finger, so it hears neither an exit nor an
    // enter.
    EXPECT_EQ(Read(), "One exit, Two enter, ");
    Release();
    EXPECT_EQ(Read(), "Two exit, Bar exit, ");
}

TEST_F(PointerTest, ALongHoldTakesThePlaceOfTheClick) {
    Build(R"({"name": "Card", "PressDiary": {}, "HoldDiary": {}, "Image": {}})");
    Press(At(0, 0));
    // The hold comes somewhere after 29 steps and within the next ten. After it, lifting the
    // finger brings an up but no click.
    Step(29);
    EXPECT_EQ(Read(), "Card down, ");
    Step(10);
    EXPECT_EQ(Read(), "Card hold, ");
    Release();
    EXPECT_EQ(Read(), "Card up, ");

    Press(At(0, 0));
    // 40 to the side is still on Card but too far for a resting finger: the hold is called off,
    // and the click counts even after 60 steps.
    Move(At(40, 0));
    Step(60);
    Release();
    EXPECT_EQ(Read(), "Card down, Card up, Card click, ");
}

TEST_F(PointerTest, SomethingIsDraggedFromOnePlaceToAnother) {
    auto& canvas = Build(R"({"name": "Hand", "DropDiary": {}, "Image": {}, "children": [
            {"name": "Token", "DragDiary": {}, "Image": {}}]},
        {"name": "Slot", "RectTransform": {"at": [0, 300]}, "DropDiary": {}, "Image": {}})");
    auto& token = *canvas.FindBelow("Token");
    Press(At(10, 0));
    Move(At(20, 0));
    EXPECT_EQ(Read(), ""); // a finger is never quite still
    // Followed by a single step, to show that the object doesn't lag a frame behind the finger.
    Input::Move(0, At(40, 290));
    Step();
    EXPECT_EQ(vec2(token.GetTransform().Position()), At(40, 290)); // in the same frame
    Release();
    // Slot takes Token before Token hears the end of its drag, so OnEndDrag already finds the new
    // parent.
    EXPECT_EQ(Read(), "Token begin, Slot takes Token, Token end, ");
    EXPECT_EQ(token.Parent()->name, "Slot");
    // Changing the parent has kept its place on the screen.
    EXPECT_EQ(vec2(token.GetTransform().Position()), At(40, 290));
}

TEST_F(PointerTest, ATriggerMakesAnythingTouchable) {
    auto& star = *Build(R"({"name": "Star", "Image": {}})").Find("Star");
    auto& trigger = star.Add<PointerTrigger>();
    int clicks = 0;
    // Adds 1 just when the press position has arrived unchanged, so one count checks both.
    trigger.OnClick.Add(&star, [&](PointerEvent& event) { clicks += event.pressPosition == At(5, 0); });
    Tap(At(5, 0));
    star.Remove(trigger);
    Tap(At(5, 0));
    EXPECT_EQ(clicks, 1);
}

TEST_F(PointerTest, ThingsOfTheWorldAreTouchedWhereNoInterfaceLiesBeforeThem) {
    auto& canvas = Build(R"({"name": "Panel", "RectTransform": {"at": [0, 300], "size": [2000, 500]}, "Image": {}})");
    // Seen from the camera at z = -10, Tile at 0 is nearer than Behind at 5. Tile's collider sits
    // on its child Shape, and the touch climbs to the parent as it does in the interface.
    auto* world = Object::Build(Json::parse(R"({"children": [
        {"name": "Eye", "Transform": {"position": [0, 0, -10]}, "Camera": {}},
        {"name": "Tile", "PressDiary": {}, "children": [{"name": "Shape", "BoxCollider": {"size": [8, 8, 1]}}]},
        {"name": "Behind", "Transform": {"position": [0, 0, 5]}, "PressDiary": {}, "BoxCollider": {"size": [20, 20, 1]}}]})"),
                                nullptr);
    Tap(At(0, 0));
    EXPECT_EQ(Read(), "Tile down, Tile up, Tile click, ");
    EXPECT_FALSE(PointerSystem::IsOverInterface());
    // Panel covers 50 to 550 above the middle. It has no handler, yet its picture keeps the touch
    // from the world behind it.
    Tap(At(0, 300));
    EXPECT_EQ(Read(), "");
    canvas.Destroy();
    world->Find("Tile")->Destroy();
    Step();
    Tap(At(0, 300));
    EXPECT_EQ(Read(), "Behind down, Behind up, Behind click, ");
}

TEST_F(PointerTest, CodeMaySendEvents) {
    auto& canvas = Build(R"({"name": "Card", "PressDiary": {}, "children": [{"name": "Icon"}]})");
    PointerEvent event;
    // Send starts at Icon, climbs to the nearest parent with a Pressable and returns the object
    // that took the event. No finger is involved.
    EXPECT_EQ(PointerSystem::Send(canvas.FindBelow("Icon"), &Pressable::OnPointerUp, event), canvas.Find("Card"));
    EXPECT_EQ(Read(), "Card up, ");
    EXPECT_TRUE(event.IsFirst());
}

} // namespace
