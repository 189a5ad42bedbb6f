// What lies under the finger: the nearest thing of a kind, from the object in front upwards.
#pragma once

#include "engine/input.h"
#include "engine/ui/canvas.h"

template <class T> T* UnderFinger() {
    for (auto& hit : Canvas::Raycast(Input::PointerPosition()))
        if (auto* found = hit.object->GetInParents<T>()) return found;
    return nullptr;
}
