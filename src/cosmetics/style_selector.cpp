/*
 * Draws one style of a skin as a button. Setup may be called again whenever the choice or the
 * ownership changes, while Awake attaches the click once and reports whatever index the last Setup
 * stored.
 */
#include "cosmetics/style_selector.h"

#include "cosmetics/skin_item.h"
#include "engine/motion/tween.h"
#include "engine/palette.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"

REFLECTION_TYPE(StyleSelector, Component, colorPreview, lockedImage, selectedBorder, ownedMark, button)

void StyleSelector::Awake() {
    button->OnClick.Add(this, [this] { OnSelect.Raise(index); });
}

void StyleSelector::Setup(const SkinItem& skin, int style, bool isSelected) {
    index = style;
    bool isOwned = skin.IsStyleOwned(style);
    colorPreview->color = style ? skin.ColorOfStyle(style) : Palette::Get("Undyed");
    lockedImage->SetActive(!isOwned);
    selectedBorder->SetActive(isSelected);
    if (ownedMark) ownedMark->SetActive(isOwned);
}

void StyleSelector::PurchaseAnimation() {
    // Ends a pulse that is still running, so that quick repeats do not pile up.
    Tween::CompleteAll(colorPreview);
    Tween::Scale(colorPreview, 1.5f, 0.12f).Ease(Ease::InSine).Loops(2, Loop::YoYo);
}
