// Opens one of several views. That of the open view can't be pressed, and wears ink on honey.
#include "engine/palette.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

class ViewButton : public Button {
    REFLECT_TYPE(ViewButton, Button, label, icon)

protected:
    void Refresh() override {
        Button::Refresh();
        bool isOpen = !IsInteractable();
        label->color = isOpen ? Palette::Get("Ink") : Color();
        label->outline = isOpen ? 0 : 3;
        if (icon) icon->color = label->color;
    }

private:
    Ref<Label> label;
    Ref<Image> icon; // or none
};
