// The player made of code: what it can do, and how it says that it can't.
#include "engine/script/script.h"

#include <sstream>

#include "engine/json.h"
#include "engine/scenes.h"
#include "engine/ui/button.h"
#include "support/player.h"

namespace {

using testing::HasSubstr;

// A small screen: a button that opens a panel over itself, two cards of one name, and a list whose end is out of sight.
constexpr auto screen = R"({"name": "Hud", "Canvas": {}, "children": [
    {"name": "Open", "RectTransform": {"size": [300, 100]}, "Image": {}, "Button": {}, "children": [
        {"name": "Text", "Label": {"text": "Open <b>it</b>", "raycastTarget": false}}]},
    {"name": "Card", "RectTransform": {"at": [-200, 400], "size": [200, 200]}, "Image": {}, "Button": {}},
    {"name": "Card", "RectTransform": {"at": [200, 400], "size": [200, 200]}, "Image": {}},
    {"name": "List", "RectTransform": {"at": [0, -400], "size": [300, 100]}, "Mask": {}, "children": [
        {"name": "First", "RectTransform": {"size": [300, 100]}, "Image": {}, "Button": {}},
        {"name": "Last", "RectTransform": {"at": [0, -200], "size": [300, 100]}, "Image": {}, "Button": {}}]},
    {"name": "Panel", "active": false, "RectTransform": {"size": [500, 300]}, "Image": {}}]})";

// Builds the screen when it awakes and wires two buttons: one opens the panel, the other throws,
// for the test of errors in the game's own code.
class Opener : public Component {
public:
    REFLECT_TYPE(Opener, Component)

protected:
    void Awake() override {
        auto& hud = *Object::Build(Json::parse(screen), nullptr);
        // hud is a reference, so the handler refers to the object itself and not to a local that
        // ends with Awake.
        hud.Find("Open")->Get<Button>()->OnClick.Add(this, [&hud] { hud.Find("Panel")->SetActive(true); });
        // Find takes the first of the two cards, which scripts address as Card#1.
        hud.Find("Card")->Get<Button>()->OnClick.Add(this, [] { throw std::runtime_error("too hot"); });
    }
};

class ScriptTest : public PlayerTest {
protected:
    void SetUp() override {
        Start([] {
            Object::Create("Opener")->Add<Opener>();
            return "";
        });
        // Lets the first frames pass, so that the screen stands before a test looks for its
        // objects.
        Run(0.1f);
    }

    // What the script prints, and after it what it complains about.
    static std::string Play(const std::string& lines) {
        // Runs the lines as a script called "test", the name that complaints begin with. RunScript
        // must return false exactly when something was written to the error stream.
        std::istringstream script(lines);
        testing::internal::CaptureStdout();
        testing::internal::CaptureStderr();
        bool good = RunScript(script, "test");
        auto out = testing::internal::GetCapturedStdout(), complaint = testing::internal::GetCapturedStderr();
        EXPECT_EQ(good, complaint.empty()) << complaint;
        return out + complaint;
    }
};

TEST_F(ScriptTest, PlaysWithAFinger) {
    // The panel's field is read while it is still inactive. "Open it" finds the button by its
    // label, without the markup. The opened panel covers that button, so it is moved up by 800
    // before Open is tapped a second time. Commands other than get and tree print nothing.
    EXPECT_EQ(Play(R"(
        # a comment
        get Panel.Image.raycastTarget
        tap "Open it"
        wait Panel
        set Panel.RectTransform.at [0, 800]
        get Hud/Panel.RectTransform.at
        set Panel.Image.look.grey 0.5
        get Panel.Image.look.grey
        tap Open
        press Card#2
        move Panel
        release
        tree Open
    )"),
              "true\n[0,800]\n0.5\nOpen Image Button\n  Text Label \"Open it\"\n");
}

TEST_F(ScriptTest, SaysWhatItCannotDo) {
    // A complaint names the script, the line that failed and its text, then the reason, so
    // "test:2" shows that the first line went well. Last lies 200 below the middle of a masked
    // list that is 100 high, and the panel of 500 by 300 hides the whole button beneath it.
    const std::pair<const char*, const char*> cases[]{
        {"tap Nothing", "test:1: tap Nothing\n  there is no Nothing"},
        {"tap Card", "2 objects fit Card:\n    Survivors/Hud/Card#1\n    Survivors/Hud/Card#2"},
        {"tap Panel", "Survivors/Hud/Panel is inactive"},
        {"tap First\ntap Last", "test:2: tap Last\n  it is scrolled out of Survivors/Hud/List"},
        {"tap Open\ntap Open", "test:2: tap Open\n  it is covered by Survivors/Hud/Panel"},
        {"set Panel.RectTransform.at [5000, 0]\nset Panel.RectTransform.pivot 3", "RectTransform.pivot"},
        {"wait Panel 0.5", "it is hidden: "},
        {"gone Open 0.5", "it is still there"},
        {"get Open.Button.nothing", "there is no field nothing"},
        {"get Open.Animal.x", "Open has no component Animal"},
        {"release", "the finger isn't down"},
        {"run fast", "\"fast\" is no number"},
        {"run", "expected run SECONDS"},
        {"key up", "expected one of: back"},
        {"dance", "there is no such command"},
        {"pause\nrun 1", "the game is paused"},
        {"shot /no/folder/a.png", "cannot write"},
    };
    for (auto& [script, complaint] : cases) {
        EXPECT_THAT(Play(script), HasSubstr(complaint)) << script;
        // The cases share one game. One left paused, or with its panel open over the button, would
        // make the next scripts fail for the wrong reason.
        App::Pause(false);
        if (Find("Panel").IsActive()) Find("Panel").SetActive(false);
    }
}

TEST_F(ScriptTest, GoesOnAfterAnErrorOfTheGame) {
    Tap("Card#1");
    // The exception from the click handler is collected as one error and doesn't end the game, so
    // another tap can follow.
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(HasSubstr("too hot")));
    Tap("Open");
}

TEST_F(ScriptTest, EndsWithTheGame) {
    // The second line would bring a complaint if it were read; after quit nothing more is.
    EXPECT_EQ(Play("quit\nnonsense"), "");
    EXPECT_THROW(Run(1), std::runtime_error);
}

} // namespace
