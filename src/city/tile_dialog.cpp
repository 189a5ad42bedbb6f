/*
 * Opens and closes a grid of tiles with short tweens on overlay and frame, and has the subclass
 * redraw it through UpdateView on opening and on OnStateModificatedEvent.
 */
#include "city/tile_dialog.h"

#include "city/city_bus.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "engine/motion/tween.h"
#include "engine/ui/button.h"

REFLECTION(TileDialog, Component, tileTemplate, tiles, overlay, closeButton, frame)

void TileDialog::Awake() {
    overlay->Need<Button>().OnClick.Add(this, &TileDialog::Close);
    closeButton->OnClick.Add(this, &TileDialog::Close);
    CityBus().AddEventListener<OnStateModificatedEvent>(this, &TileDialog::UpdateView);
}

void TileDialog::Open() {
    GetObject().SetActive(true);
    // Stops a closing still under way, whose OnComplete would switch the reopened dialog off.
    Tween::KillAll(frame);
    Tween::Fade(overlay, 0.3f, 0.3f).From(0);
    Tween::Scale(frame, 1, 0.1f).From(0);
    UpdateView();
}

void TileDialog::Close() {
    Tween::Fade(overlay, 0, 0.1f);
    Tween::Scale(frame, 0, 0.1f).OnComplete(this, [this] { GetObject().SetActive(false); });
}
