#include "overworld/zone_area.h"

#include "engine/motion/animator.h"
#include "overworld/select_zone_button.h"
#include "overworld/zone_animation.h"

REFLECTION_TYPE(ZoneArea, Component, startingZ, extraHeight, centerZoneTransform, unlockCameraPosition, zoneGroup,
                ZoneLevel, unlockAnimator, zoneAnimation, shouldHideButtonsIfLocked)

void ZoneArea::SetActive(bool active) {
    if (unlockAnimator) unlockAnimator->SetTrigger(active ? "unlock" : "lock");
    if (zoneAnimation) active ? zoneAnimation->SetUnlockedState() : zoneAnimation->SetLockedState();
    // Buttons of closed lands tell what is missing. They are there as well when the land is about to open.
    for (auto& button : ZoneLevel) button->GetObject().SetActive(isUnlocked() || !shouldHideButtonsIfLocked);
}

void ZoneArea::UnlockAnimation() {
    if (unlockAnimator) unlockAnimator->SetTrigger("unlockAnimation");
    if (zoneAnimation && !ZoneLevel.empty())
        ZoneLevel[0]->OnZoneUnlocked.Add(this, &ZoneArea::PlayDesaturateFadeAnimation);
}

void ZoneArea::PlayDesaturateFadeAnimation() { zoneAnimation->Unlock(); }
