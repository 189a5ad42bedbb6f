/*
 * Tests hits against the object's rectangle and builds the matrix from object to screen, through
 * worldToScreen if set.
 */
#include "engine/ui/graphic.h"

REFLECTION(Graphic, Component, color, raycastTarget)

bool Graphic::Hits(vec2 screenPoint) const {
    auto* rect = GetObject().GetRect();
    return rect && rect->ContainsPoint(screenPoint);
}

mat4 Graphic::ScreenMatrix() const {
    auto& matrix = GetTransform().Matrix();
    return worldToScreen ? *worldToScreen * matrix : matrix;
}
