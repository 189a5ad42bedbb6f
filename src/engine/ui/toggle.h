// A switch that is on or off, alone or as one choice of a group.
#pragma once

#include "engine/ui/method_call.h"
#include "engine/ui/selectable.h"

class ToggleGroup;

class Toggle : public Selectable, public Clickable {
public:
    REFLECTED_TYPE(Toggle)

    Event<bool> OnChanged;
    std::vector<MethodCall> calls; // after the listeners
    Ref<Object> mark;              // shown while it is on

    bool IsOn() const { return on; }
    // A group may refuse to have its last one switched off.
    void SetOn(bool on);
    void SetOnSilently(bool on); // without telling anyone of this one
    ToggleGroup* Group() const { return group.Get(); }
    void SetGroup(ToggleGroup* group);

    void OnPointerClick(PointerEvent& event) override;

protected:
    void Awake() override;
    void Refresh() override;

private:
    void Set(bool on, bool tell);

    bool on = false;
    Ref<ToggleGroup> group;
};

// At most one of its toggles is on. The one switched off reports first.
class ToggleGroup : public Component {
public:
    REFLECTED_TYPE(ToggleGroup)

    bool allowAllOff = false; // whether a tap may switch off the one that is on

private:
    friend class Toggle;
    bool IsAnyOnBeside(const Toggle& one) const;
    void SwitchOffOthers(const Toggle& chosen);

    std::vector<Ref<Toggle>> toggles;
};
