// Finds the nearest component of a type under the finger, from the frontmost object up through its parents.
#pragma once

#include "engine/input.h"
#include "engine/ui/canvas.h"

template <class T> T* UnderFinger() {
    for (auto& hit : Canvas::Raycast(Input::PointerPosition()))
        if (auto* found = hit.object->GetInParents<T>()) return found;
    return nullptr;
}
