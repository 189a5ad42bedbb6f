// On a button that the phone's back key presses as well, where a finger could press it now. Of several such buttons
// the foremost is pressed, among equals the later one in the tree.
#include "engine/draw/screen.h"
#include "engine/input.h"
#include "engine/scenes.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"

namespace {

class BackKey : public Component {
    REFLECT_TYPE(BackKey, Component)

protected:
    void Update() override {
        if (!Input::IsDown(Key::Back) || answered == Clock::unscaledTime || this != Foremost()) return;
        answered = Clock::unscaledTime; // what this uncovers waits for the next press
        Get<Button>()->Click();
    }

private:
    static BackKey* Foremost() {
        BackKey* foremost = nullptr;
        int highest = INT_MIN;
        for (auto* root : Scenes::Roots())
            for (auto* key : root->GetAllInChildren<BackKey>()) {
                auto place = key->GetObject().GetRect()->WorldBounds().Center();
                if (!Rect{{}, Screen::Size()}.Contains(place)) continue;
                auto hits = Canvas::Raycast(place);
                if (hits.empty() || !hits[0].object->IsBelow(key->GetObject())) continue;
                if (hits[0].canvas->order >= highest) foremost = key, highest = hits[0].canvas->order;
            }
        return foremost;
    }

    static inline double answered = -1;
};

} // namespace
