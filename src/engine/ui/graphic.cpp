#include "engine/ui/graphic.h"

bool Graphic::Hits(vec2 screenPoint) const {
    auto* rect = GetObject().GetRect();
    return rect && rect->ContainsPoint(screenPoint);
}
