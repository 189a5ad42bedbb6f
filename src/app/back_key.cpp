// On a button that the phone's back key presses as well, where a finger could press it now.
#include "engine/draw/screen.h"
#include "engine/input.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"

namespace {

class BackKey : public Component {
    REFLECT_TYPE(BackKey, Component)

protected:
    void Update() override {
        if (!Input::IsDown(Key::Back)) return;
        auto hits = Canvas::Raycast(GetObject().GetRect()->WorldBounds().Center());
        if (!hits.empty() && hits[0].object->IsBelow(GetObject())) Get<Button>()->Click();
    }
};

} // namespace
