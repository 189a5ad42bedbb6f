// A zone on the story map: a stone by the road, to be tapped. One that is locked says what is missing.
#pragma once

#include "engine/object.h"
#include "engine/ui/pointer.h"
#include "zones/zone_definition.h"

class Animator;
class Label;

class SelectZoneButton : public Component, public Pressable, public Clickable {
public:
    REFLECTED_TYPE(SelectZoneButton)
    REFLECT_METHODS(BroadcastZoneUnlocked)

    Event<const ZoneDefinition&, SelectZoneButton&> OnZoneSelected; // by every tap
    Event<> OnZoneUnlocked;                                         // its unlock animation has ended

    Shared<ZoneDefinition> zoneDefinition;
    LocalizedText difficulty; // "Morning"

    bool Unlocked() const { return unlocked; }
    bool isSelected() const { return selected; }
    void Setup(bool isUnlocked);
    void SetActive(bool isChosen);
    void ActivateCanvas(bool active); // its title
    void TriggerUnlockAnimation();
    void BroadcastZoneUnlocked() { OnZoneUnlocked.Raise(); }
    void ForceMouseDown(); // as a tap would
    LocalizedText WhyLocked() const;

    void OnPointerDown(PointerEvent&) override;
    void OnPointerClick(PointerEvent&) override;

protected:
    void Update() override;

private:
    void ShowTitle(bool known);
    void ShowLocked(bool locked);

    Ref<Label> text;
    Ref<Object> Canvas, SelectedImage;
    std::vector<Ref<Object>> LockView, UnlockView;
    Ref<Animator> unlockTextAnimation, animator;
    Ref<Label> unlockTextLabel;
    Ref<RectTransform> unlockTextBubble;
    bool unlocked = false, selected = false;
    double pressTime = 0, answered = 0;
};
