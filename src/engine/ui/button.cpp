#include "engine/ui/button.h"

Event<const std::string&> Button::OnSound;

REFLECTION_TYPE(Button, Selectable, calls, sound)

void Button::Click() {
    if (!IsUsable()) return;
    if (!sound.empty()) OnSound.Raise(sound);
    OnClick.Raise();
    for (auto& call : std::vector(calls)) call();
}

template const ValueType typeOfValue<Ref<Button>>;
