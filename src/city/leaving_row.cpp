/*
 * Shrinks a row to nothing in half a second, brings its layout height down to zero, and only then
 * destroys its object.
 */
#include "city/leaving_row.h"

#include "engine/motion/tween.h"
#include "engine/ui/layout.h"

static Task<> Leave(Component& row) {
    co_await Tween::Scale(&row, 0, 0.5f).Ease(Ease::InBack);
    auto* place = row.Get<LayoutElement>();
    co_await Tween::Value(&row, place->preferredSize.y, 0, 0.2f,
                          [place](float height) { place->preferredSize.y = height; });
    row.GetObject().Destroy();
}

void LeavingRow::Start(Component& row) { row.StartTask(Leave(row)); }
