// The widget kit in one dialog, used by a finger.
#include "engine/json.h"
#include "engine/scenes.h"
#include "engine/ui/button.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "support/player.h"

namespace {

// Children with the name of a part in a template add to that part: Content goes into the popup's
// own Content, and Text changes the label of the honey button.
constexpr auto dialog = R"({"name": "Hud", "Canvas": {}, "children": [
    {"template": "Ui/Popup", "name": "Kit", "RectTransform": {"at": [0, -160]}, "children": [
        {"name": "Content", "children": [
            {"template": "Ui/CoinCounter", "name": "Coins", "RectTransform": {"at": [-330, 480]}},
            {"template": "Ui/LifeBar", "name": "Life", "RectTransform": {"at": [180, 480]}},
            {"template": "Ui/Toggle", "name": "Sound", "RectTransform": {"at": [-350, 360]}},
            {"template": "Ui/Slider", "name": "Volume", "RectTransform": {"at": [120, 360]}},
            {"template": "Ui/ScrollArea", "name": "List", "RectTransform": {"at": [0, 20], "size": [860, 520]}},
            {"template": "Ui/ButtonHoney", "name": "Done", "RectTransform": {"at": [0, -400]}, "children": [
                {"name": "Text", "Label": {"text": "Done"}}]}]}]}]})";

class ToolkitTest : public PlayerTest {};

TEST_F(ToolkitTest, ADialogOfEverythingAnswersToAFinger) {
    Start([] {
        // The dialog is built within Start, so that it is there from the first frame the player
        // runs.
        auto& hud = *Object::Build(Json::parse(dialog), nullptr);
        auto* rows = hud.Find("Kit/Content/List/Viewport/Content");
        // Twelve rows of 120 are 1440 in all, far more than the list's 520, so there is something
        // to scroll.
        for (int i = 0; i < 12; i++) Object::Instantiate("Ui/Paper", rows)->GetRect()->SetSize({840, 120});
        return std::string();
    });
    auto find = [](const char* name) { return Scenes::Roots().front()->FindBelow(name); };
    // Gives the popup a second to open before a finger looks for its parts.
    Run(1);
    bool done = false;
    find("Done")->Get<Button>()->OnClick.Add(find("Done"), [&] { done = true; });

    bool sound = find("Sound")->Get<Toggle>()->IsOn();
    Tap("Sound");
    EXPECT_NE(find("Sound")->Get<Toggle>()->IsOn(), sound);

    // Life lies above the slider and a little to its right. The handle follows sideways alone,
    // past the middle.
    Drag("Volume", "Life", 0.3f);
    EXPECT_GT(find("Volume")->Get<Slider>()->Value(), 0.5f);

    float top = find("List")->Get<ScrollView>()->Position().y;
    // The finger goes up from the list, which moves the content up and lets the position fall from
    // its value at the top.
    Drag("List", "Life", 0.3f);
    Run(1);
    EXPECT_LT(find("List")->Get<ScrollView>()->Position().y, top);

    Tap("\"Done\"");
    EXPECT_TRUE(done);
}

} // namespace
