/*
 * Switches a toggle and keeps its group to one choice. Changes go through Set, which asks the
 * group, stores the state, switches the others off and then tells the listeners. A toggle is known
 * to its group only after SetGroup.
 */
#include "engine/ui/toggle.h"

#include "engine/ui/button.h"

REFLECTION_TYPE(Toggle, Selectable, on, group, mark, calls)
REFLECTION_TYPE(ToggleGroup, Component, allowAllOff)

void Toggle::Awake() {
    // Emptied first, because SetGroup returns early for the group it already has and wouldn't
    // enter the toggle in its list.
    if (auto* joined = std::exchange(group, nullptr).Get()) SetGroup(joined);
    Refresh();
}

void Toggle::SetOn(bool now) { Set(now, true); }
void Toggle::SetOnSilently(bool now) { Set(now, false); }

void Toggle::Set(bool now, bool tell) {
    if (on == now) return;
    if (!now && group && !group->allowAllOff && !group->IsAnyOnBeside(*this)) return;
    // Must be set before the others are switched off: they ask the group whether another one is
    // on, and would refuse.
    on = now;
    if (on && group) group->SwitchOffOthers(*this);
    Refresh();
    if (!tell) return;
    OnChanged.Raise(on);
    for (auto& call : std::vector(calls)) call();
}

void Toggle::SetGroup(ToggleGroup* joined) {
    if (group == joined) return;
    if (group) std::erase_if(group->toggles, [this](auto& each) { return !each || each == this; });
    group = joined;
    if (!joined) return;
    joined->toggles.push_back(this);
    if (on) joined->SwitchOffOthers(*this);
}

void Toggle::OnPointerClick(PointerEvent&) {
    if (!IsUsable()) return;
    SetOn(!on);
    Button::OnSound.Raise("");
}

void Toggle::Refresh() {
    Selectable::Refresh();
    if (mark) mark->SetActive(on);
}

bool ToggleGroup::IsAnyOnBeside(const Toggle& one) const {
    return std::any_of(toggles.begin(), toggles.end(),
                       [&](auto& each) { return each && !(each == &one) && each->IsOn(); });
}

void ToggleGroup::SwitchOffOthers(const Toggle& chosen) {
    for (auto& toggle : std::vector(toggles))
        if (toggle && !(toggle == &chosen)) toggle->SetOn(false);
}
