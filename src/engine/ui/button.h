// A button: tells its listeners, and calls what the scene file names, when it is clicked.
#pragma once

#include "engine/ui/method_call.h"
#include "engine/ui/selectable.h"

class Button : public Selectable, public Clickable {
public:
    REFLECTED_TYPE(Button)

    Event<> OnClick;
    std::vector<MethodCall> calls; // after the listeners
    std::string sound;             // the audio event of a click; none: as any other button, or what a listener plays

    static Event<const std::string&> OnSound; // for the game's audio

    void Click(); // from code: as a tap would, if it is usable
    void OnPointerClick(PointerEvent&) override { Click(); }
};
extern template const ValueType typeOfValue<Ref<Button>>;
