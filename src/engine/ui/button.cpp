#include "engine/ui/button.h"

REFLECTION_TYPE(Button, Selectable, calls, sound)

void Button::Click() {
    if (!IsUsable()) return;
    if (!sound.empty()) OnSound.Raise(sound);
    OnClick.Raise();
    for (auto& call : std::vector(calls)) call();
}
