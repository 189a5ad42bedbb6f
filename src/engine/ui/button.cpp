/*
 * Turns a click on a usable button into OnClick, then a copy of calls, and OnSound last.
 */
#include "engine/ui/button.h"

Event<const std::string&> Button::OnSound;

REFLECTION_TYPE(Button, Selectable, calls, sound)

void Button::Click() {
    if (!IsUsable()) return;
    auto played = sound; // a listener may end this button
    OnClick.Raise();
    for (auto& call : std::vector(calls)) call();
    OnSound.Raise(played);
}

template const ValueType typeOfValue<Ref<Button>>;
