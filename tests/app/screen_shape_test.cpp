// What follows the shape of the screen and the strokes on it.
#include "app/popup_scale_fitter.h"
#include "app/touch_swipe_handler.h"
#include "engine/draw/screen.h"
#include "support/player.h"

namespace {

// Checks two things that depend on the screen: how far dialogs shrink with its shape, and which
// strokes of a finger make up a pattern. Watcher asks the swipe handler once per frame, so strokes
// are only noticed while Run lets frames pass.
struct Watcher : Component {
    REFLECT_TYPE(Watcher, Component)
    TouchSwipeHandler strokes;
    void Update() override { strokes.CheckSwipePattern(); }
};

class ScreenShapeTest : public PlayerTest {};

TEST_F(ScreenShapeTest, DialogsShrinkOnWideScreensOnly) {
    Start("Ui/PopupCanvas");
    auto* dialog = Object::CreateRect("Dialog");
    dialog->Add<PopupScaleFitter>().extraScaleFactor = 1.1f;
    // The expected scales agree with half of height by width, times the extra factor: 1920 / 1080
    // / 2 is 0.8889, and 1920 / 1440 / 2 is 0.6667. For 1080 x 2400 the half is 1.11, and the
    // scale stays at 1 without the extra factor.
    const struct {
        int width, height;
        float scale;
    } cases[] = {{1080, 2400, 1}, {1080, 1920, 0.8889f * 1.1f}, {1440, 1920, 0.6667f * 1.1f}};
    for (auto& [width, height, scale] : cases) {
        Screen::Resize(width, height);
        Run(0.1f);
        EXPECT_NEAR(dialog->GetTransform().LocalScale().x, scale, 1e-3f) << width << " x " << height;
    }
}

TEST_F(ScreenShapeTest, APatternIsKnownByItsLastStrokes) {
    Start("Ui/PopupCanvas");
    auto& strokes = Object::Create("Watcher")->Add<Watcher>().strokes;
    int seen = 0;
    strokes.AddPattern({"UP", "RIGHT"}, [&] { seen++; });
    auto draw = [&](vec2 from, vec2 to, float pause) {
        Input::Press(0, from);
        // A frame has to pass between press and release, or the handler would never see where the
        // stroke began.
        Run(0.05f);
        Input::Move(0, to);
        Input::Release(0);
        Run(pause);
    };
    auto up = [&](float pause) { draw({300, 300}, {320, 1200}, pause); };
    auto right = [&] { draw({100, 900}, {1000, 920}, 0.1f); };
    // Three strokes are drawn for a pattern of two, so the first one must not spoil the match.
    up(0.1f), up(0.1f), right();
    EXPECT_EQ(seen, 1);
    up(0.6f), right(); // too long a pause
    EXPECT_EQ(seen, 1);
    draw({300, 300}, {320, 600}, 0.1f), right(); // too short a stroke
    EXPECT_EQ(seen, 1);
    EXPECT_THROW(strokes.AddPattern({}, [] {}), std::invalid_argument);
}

} // namespace
