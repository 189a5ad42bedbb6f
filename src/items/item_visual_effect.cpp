/*
 * Waits Time seconds after Start, then destroys its whole object.
 */
#include "items/item_visual_effect.h"

REFLECTION_TYPE(ItemVisualEffect, Component, Time)

Task<> ItemVisualEffect::Vanish() {
    co_await Seconds(Time);
    GetObject().Destroy();
}
