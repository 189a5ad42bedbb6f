/*
 * Drives buttons, toggles, a slider and a drop-down with simulated touches and compares what their
 * events report. Make builds the tree and keeps its canvas for The, which looks up a component by
 * the name of its object, so Make has to run first. Listeners append words or numbers to a string,
 * and the order within that string is part of what is checked. Press, Release and Step are used
 * singly where a state between down and up matters.
 */
#include "engine/assets.h"
#include "engine/palette.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "engine/ui/touch_fixture.h"

namespace {

// The target of a button's "calls" entry: it is reached by the name Close, listed in
// REFLECT_METHODS, and counts its calls.
class Panel : public Component {
public:
    REFLECT_TYPE(Panel, Component)
    REFLECT_METHODS(Close)
    void Close() { closed++; }
    int closed = 0;
};

// Answers at pointer down and isn't a Button, so it shows that the wider reach of a finger holds
// for other pressable things too.
class Sign : public Component, public Pressable {
public:
    REFLECT_TYPE(Sign, Component)
    Event<> OnPressed;
    void OnPointerDown(PointerEvent&) override { OnPressed.Raise(); }
};

class ControlsTest : public TouchTest {
protected:
    // Neither lookup is checked: the name must exist below the canvas, and its object must carry a
    // T.
    template <class T> T& The(const char* name) { return *canvas->FindBelow(name)->Get<T>(); }
    void Make(const std::string& children) { canvas = &Build(children); }
    Object* canvas = nullptr;
};

TEST_F(ControlsTest, AButtonTellsItsListenersAndCallsWhatTheSceneFileNames) {
    Make(R"({"name": "Panel", "Panel": {}, "children": [
        {"name": "Play", "RectTransform": {"size": [300, 120]}, "Image": {},
         "Button": {"calls": ["...Close"], "sound": "OnButtonPressed"}}]})");
    auto& play = The<Button>("Play");
    auto& panel = The<Panel>("Panel");
    std::string sounds;
    int clicks = 0;
    // OnSound belongs to the class and not to this button, and the listener refers to a local
    // string. That is why the test ends with Clear.
    Button::OnSound.Add(&panel, [&](const std::string& name) { sounds += name; });
    play.OnClick.Add(&panel, [&] { clicks++; });
    Tap(At(0, 0));
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(panel.closed, 1);
    EXPECT_EQ(sounds, "OnButtonPressed");

    play.Click();
    EXPECT_EQ(clicks, 2);
    // Neither a tap nor Click gets past a button that is switched off, and no tap gets past a
    // parent group that isn't interactable, so the count stays at 2.
    play.SetInteractable(false);
    Tap(At(0, 0));
    play.Click();
    play.SetInteractable(true);
    panel.GetObject().Add<CanvasGroup>().interactable = false;
    Tap(At(0, 0));
    EXPECT_EQ(clicks, 2);
    Button::OnSound.Clear();
}

TEST_F(ControlsTest, AFingerFindsASmallButton) {
    Make(R"({"name": "Card", "RectTransform": {"size": [600, 400]}, "Image": {}, "Button": {}, "children": [
                {"name": "Info", "RectTransform": {"size": [40, 40]}, "Image": {}, "Button": {}},
                {"name": "Next", "RectTransform": {"size": [40, 40], "at": [50, 0]}, "Image": {}, "Button": {}}]},
            {"name": "Beside", "RectTransform": {"size": [40, 40], "at": [0, 215]}, "Image": {}, "Button": {}},
            {"name": "Sign", "RectTransform": {"size": [40, 40], "at": [0, -215]}, "Image": {}, "Sign": {}},
            {"name": "Track", "RectTransform": {"size": [400, 80], "at": [0, 400]}, "Slider": {}, "children": [
                {"name": "Line", "RectTransform": {"size": [400, 30]}, "Image": {}}]},
            {"name": "Veil", "active": false, "RectTransform": {"size": [900, 900]}, "Image": {}})");
    std::string clicked;
    // The name is captured by value because it changes with each turn of the loop.
    for (auto* name : {"Card", "Info", "Next", "Beside"})
        The<Button>(name).OnClick.Add(canvas->Get<RectTransform>(), [&clicked, name] { clicked += name; });
    The<Sign>("Sign").OnPressed.Add(canvas->Get<RectTransform>(), [&clicked] { clicked += "Sign"; });
    The<Slider>("Track").OnPressed.Add(canvas->Get<RectTransform>(), [&clicked] { clicked += "Track"; });
    // A point 50 from the middle of a picture still counts, one at 60 doesn't: (-50, 50) goes to
    // Info, (-60, 0) to Card. At 21 Info's edge is 1 away and Next's is 9; at 29 it is the
    // reverse. At (0, 185) Beside begins 10 further up, but the finger is on Card, which isn't
    // Beside's parent and keeps the tap. Track lies at 400, so 450 is within reach and 460 isn't.
    struct {
        vec2 point;
        const char* expected;
    } cases[] = {
        {At(-50, 50), "Info"},                                                // around it
        {At(-60, 0), "Card"},                                                 // too far
        {At(21, 0), "Info"},                                                  // between the two: the nearer
        {At(29, 0), "Next"},    {At(35, 0), "Next"},                          // on its picture
        {At(0, 185), "Card"},                                                 // near the one beside it, but on the card
        {At(0, 265), "Beside"}, {At(0, -265), "Sign"}, {At(0, -190), "Card"}, // it takes nothing from the card
        {At(90, 450), "Track"}, {At(90, 460), ""},                            // around its line
    };
    for (auto& each : cases) {
        clicked.clear();
        Tap(each.point);
        EXPECT_EQ(clicked, each.expected) << each.point.x - 540 << " " << each.point.y - 960;
    }
    // Veil has no button, yet it lies in front, so the tap reaches neither Info nor the Card
    // behind it.
    canvas->Find("Veil")->SetActive(true);
    clicked.clear();
    Tap(At(-50, 50));
    EXPECT_EQ(clicked, "");
}

TEST_F(ControlsTest, APressedButtonSinksAndComesBack) {
    Make(R"({"name": "Play", "RectTransform": {"size": [300, 120]}, "Image": {}, "Button": {"content": "Text"},
             "children": [{"name": "Text", "RectTransform": {"at": [0, 4]}}]})");
    auto& text = The<RectTransform>("Text");
    Press(At(0, 0));
    Step(5);
    // A press lowers the content by 12: 4 - 12 = -8.
    EXPECT_NEAR(text.AnchoredPosition().y, -8, 1e-3f);
    text.SetAnchoredPosition({0, 12}); // a layout has moved it by 20
    Release();
    Step(20);
    // 12 + 12 = 24: the button takes back its own offset instead of restoring the 4 it started
    // from, so a move made by others in the meantime survives.
    EXPECT_NEAR(text.AnchoredPosition().y, 24, 1e-3f);

    Press(At(0, 0));
    Step(5);
    // Hiding the button while it is down gives the offset back at once, with no step in between.
    canvas->Find("Play")->SetActive(false);
    EXPECT_NEAR(text.AnchoredPosition().y, 24, 1e-3f);
}

TEST_F(ControlsTest, OneToggleOfAGroupIsOnAndTheOneSwitchedOffReportsFirst) {
    Make(R"({"name": "Tabs", "ToggleGroup": {}},
        {"name": "A", "RectTransform": {"at": [-200, 0]}, "Image": {}, "Toggle": {"group": "../Tabs", "on": true, "mark": "Mark"},
         "children": [{"name": "Mark"}]},
        {"name": "B", "RectTransform": {"at": [0, 0]}, "Image": {}, "Toggle": {"group": "../Tabs"}},
        {"name": "C", "RectTransform": {"at": [200, 0]}, "Image": {}, "Toggle": {}})");
    auto& group = The<ToggleGroup>("Tabs");
    std::string changes;
    for (auto* name : {"A", "B", "C"})
        The<Toggle>(name).OnChanged.Add(&group,
                                        [&, name](bool on) { changes += std::string(name) + (on ? "+" : "-"); });
    // Reads the reports and empties them, so each check sees just what came since the last one.
    auto changed = [&] { return std::exchange(changes, ""); };
    EXPECT_TRUE(The<Toggle>("A").IsOn());

    Tap(At(0, 0));
    EXPECT_EQ(changed(), "A-B+");
    EXPECT_FALSE(canvas->FindBelow("Mark")->IsActive());
    Tap(At(0, 0));
    EXPECT_EQ(changed(), ""); // the last one stays on
    group.allowAllOff = true;
    Tap(At(0, 0));
    EXPECT_EQ(changed(), "B-");
    EXPECT_FALSE(The<Toggle>("A").IsOn() || The<Toggle>("B").IsOn());

    // C belongs to no group yet, so A stays on beside it.
    Tap(At(-200, 0));
    Tap(At(200, 0));
    EXPECT_EQ(changed(), "A+C+");
    // The newcomer that is on wins: A goes off, while C itself hasn't changed and reports nothing.
    The<Toggle>("C").SetGroup(&group); // joins while it is on
    EXPECT_EQ(changed(), "A-");
    group.allowAllOff = false;
    // The toggle that is on goes away with its object. No other takes its place, even though the
    // group doesn't allow all off, and the next tap reports no "C-".
    canvas->Find("C")->Destroy();
    Step();
    EXPECT_FALSE(The<Toggle>("A").IsOn() || The<Toggle>("B").IsOn());
    Tap(At(0, 0));
    EXPECT_EQ(changed(), "B+");
}

TEST_F(ControlsTest, ASliderFollowsTheFingerWithinItsEnds) {
    Make(R"({"name": "Slider", "RectTransform": {"size": [400, 60]}, "Image": {}, "Slider": {
        "max": 10, "wholeNumbers": true, "handle": "Handle"}, "children": [{"name": "Handle", "Image": {}}]})");
    auto& slider = The<Slider>("Slider");
    std::string told;
    slider.OnPressed.Add(&slider, [&] { told += "press "; });
    slider.OnChanged.Add(&slider, [&](float value) { told += std::to_string(int(value)) + " "; });
    slider.OnReleased.Add(&slider, [&] { told += "release "; });
    // The slider runs from -200 to 200 for values from 0 to 10. -120 gives 80 / 400 * 10 = 2; -118
    // gives 2.05, which rounds to the same 2 and isn't reported again; -40 gives 4, whatever the
    // height of the finger. 900 is held at 10.
    Press(At(-120, 0));
    Move(At(-118, 0));
    Move(At(-40, 300));
    Move(At(900, 0));
    Release();
    EXPECT_EQ(told, "press 2 4 10 release ");
    EXPECT_EQ(The<RectTransform>("Handle").Position().x, At(200, 0).x);

    told.clear();
    // The lower maximum pulls the value from 10 to 3 and reports it, and -5 is held at 0. With
    // both ends at 0 the value can't change, so nothing more is told.
    slider.SetMax(3);
    slider.SetValue(-5);
    slider.SetMax(0); // nothing to choose: nothing to divide by
    slider.SetValue(1);
    EXPECT_EQ(told, "3 0 ");
    // Hiding the slider under the finger still raises OnReleased, so a listener that began
    // something at the press gets its end. The value stays at 0 and isn't reported.
    Press(At(0, 0));
    slider.GetObject().SetActive(false);
    EXPECT_EQ(told, "3 0 press release ");
}

TEST_F(ControlsTest, ADropDownOffersItsOptions) {
    // The tree names a template and the test a palette colour, so the asset and data folders are
    // set first.
    Scenes::SetAssets(AssetFolder());
    Definitions::SetRoot(AssetFolder() / "data");
    Make(R"({"template": "Ui/DropDown", "name": "Drop", "RectTransform": {"at": [0, 300]}, "DropDown": {"options": [
        {"text": "Easy"}, {"text": "Hard", "picture": "coin"}, {"text": "Cruel", "enabled": false, "tint": "Coral"}]}},
        {"name": "Below", "RectTransform": {"size": [900, 100]}, "Image": {}, "Button": {}})");
    auto& drop = The<DropDown>("Drop");
    std::string told;
    drop.OnChanged.Add(&drop, [&](int index) { told += std::to_string(index); });
    The<Button>("Below").OnClick.Add(&drop, [&] { told += "below"; });
    // Usable while the list is open: once it is closed, Entry returns null.
    auto place = [&](int index) { return vec2(drop.Entry(index)->GetTransform().Position()); };

    Tap(At(0, 300));
    ASSERT_TRUE(drop.IsOpen());
    EXPECT_EQ(drop.Entry(2)->picture->color, Palette::Get("Coral"));
    // The first option is the chosen one from the start, so it carries the mark.
    EXPECT_TRUE(drop.Entry(0)->mark->IsActive());
    Tap(place(2)); // can't be had
    EXPECT_TRUE(drop.IsOpen());
    Tap(place(1));
    EXPECT_FALSE(drop.IsOpen());
    EXPECT_EQ(drop.Chosen()->text, "Hard");

    Tap(At(0, 300));
    Tap(At(-400, 0)); // outside: closes it and does nothing else
    EXPECT_FALSE(drop.IsOpen());
    // Below spans 450 to each side, so this point is on it. After the wait a tap there is a click;
    // sooner, it could pass for the second half of a double tap, which clicks nothing new.
    Step(20);
    Tap(At(-400, 0));
    // Opening and closing from code is no choice, so OnChanged stays silent.
    drop.Open();
    drop.Close(); // by code
    EXPECT_EQ(drop.Entry(0), nullptr);
    EXPECT_EQ(told, "1below");

    // Adds the options 3 to 29, which makes thirty. The list is then 600 high and opens with the
    // chosen last entry in view.
    for (int i = 3; i < 30; i++) drop.AddOption("1." + std::to_string(i));
    drop.SetValue(29);
    drop.Open();
    auto& list = *drop.GetObject().Find("List")->GetRect();
    EXPECT_EQ(list.Size().y, 600);
    EXPECT_TRUE(list.WorldBounds().Overlaps(drop.Entry(29)->GetObject().GetRect()->WorldBounds()));
}

} // namespace
