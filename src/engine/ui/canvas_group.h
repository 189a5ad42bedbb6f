// CanvasGroup: opacity and touchability for all graphics and controls below an object.
#pragma once

#include "engine/object.h"

class CanvasGroup : public Component {
public:
    REFLECTED_TYPE(CanvasGroup)

    float alpha = 1;
    bool interactable = true;        // off: buttons and other controls below do nothing, and look as ever
    bool blocksRaycasts = true;      // off: fingers reach what lies behind
    bool ignoreParentGroups = false; // only this group counts, not those above it

    // With all groups above the object.
    static float AlphaOf(const Object& object);
    static bool IsInteractable(const Object& object);
    static bool BlocksRaycasts(const Object& object);
};
