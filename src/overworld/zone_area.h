// A land on the story map: its landmark and the buttons of its zones.
#pragma once

#include "engine/object.h"
#include "zones/zone_definition.h"

class Animator;
class SelectZoneButton;
class ZoneAnimation;

class ZoneArea : public Component {
public:
    REFLECTED_TYPE(ZoneArea)

    float startingZ = 0;              // where it begins, seen from the lower edge of the map
    float extraHeight = 0;            // how high above it the camera flies
    Ref<Object> centerZoneTransform;  // where the camera looks while none of its zones is chosen
    Ref<Object> unlockCameraPosition; // and when the land is opened
    Shared<ZoneGroupDefinition> zoneGroup;
    std::vector<Ref<SelectZoneButton>> ZoneLevel; // from easy to hard

    bool isUnlocked() const { return zoneGroup->IsUnlocked(); }
    void SetActive(bool active); // as an open land, or as one still to be opened
    void UnlockAnimation();

private:
    void PlayDesaturateFadeAnimation();

    Ref<Animator> unlockAnimator;
    Ref<ZoneAnimation> zoneAnimation;
    bool shouldHideButtonsIfLocked = false;
};
