/*
 * Puts the bubble in its home position every frame and then pushes it back onto the screen where
 * it sticks out.
 */
#include "battle/view/info_bubble.h"

#include "engine/draw/screen.h"

REFLECTION_TYPE(InfoBubble, Component)

float InfoBubble::FullScale(const Object& bubble) {
    // Undoes the parent's scale: an owner drawn at 0.5 gives 2. A scale of zero or less gives 1.
    float owner = bubble.Parent()->GetTransform().LocalScale().x;
    return owner > 0 ? 1 / owner : 1;
}

void InfoBubble::LateUpdate() {
    constexpr float margin = 16;
    auto& place = GetTransform();
    // Starting from home each time keeps the shifts of earlier frames from adding up.
    place.SetLocalPosition(home);
    auto bounds = GetObject().GetRect()->WorldBounds();
    auto screen = Screen::Size();
    vec3 shift(0);
    if (float beyond = bounds.max.y + margin - screen.y; beyond > 0) {
        // No room above what it explains: beside it, so that the finger doesn't cover it.
        shift.y = -beyond;
        auto explained = GetObject().Parent()->GetRect()->WorldBounds();
        bool toTheLeft = explained.Center().x > screen.x / 2;
        shift.x = toTheLeft ? explained.min.x - margin - bounds.max.x : explained.max.x + margin - bounds.min.x;
    }
    // Both corrections include the sideways shift from above. The right edge comes last and wins
    // if the bubble is too wide for both.
    shift.x += std::max(0.f, margin - bounds.min.x - shift.x);
    shift.x -= std::max(0.f, bounds.max.x + shift.x + margin - screen.x);
    place.SetPosition(place.Position() + shift);
}
