/*
 * Fills and opens the box that explains a power-up. Setup makes the rows, UpdateInfo sets icon and
 * text and lays the box out again, and Show scales it open or shut. The version for curses writes
 * all its rows in Setup, so its UpdateInfo leaves the text alone.
 */
#include "battle/view/power_up_info_ui.h"

#include "battle/combatants/character.h"
#include "battle/view/info_bubble.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "perks/modifiers/modifier.h"

REFLECTION_TYPE(PowerUpInfoUI, Component, row, descriptionContainer, icon)
REFLECTION_TYPE(TowerPowerUpInfoUI, PowerUpInfoUI)

Object* PowerUpInfoUI::AddRow() { return row.Instantiate(descriptionContainer.Get()); }

void PowerUpInfoUI::ShowIcon(const Sprite* shown) {
    if (icon) icon->sprite = shown;
}

void PowerUpInfoUI::Setup(Character& newOwner) {
    owner = &newOwner;
    // Rows from an earlier Setup go first, so that the box holds a single description.
    if (descriptionContainer) descriptionContainer->DestroyChildren();
    if (auto* made = AddRow()) descriptionTxt = made->GetInChildren<Label>(true);
}

void PowerUpInfoUI::UpdateInfo(const Sprite* shown, const std::string& description) {
    ShowIcon(shown);
    if (descriptionTxt) descriptionTxt->text = description;
    LayoutGroup::Rebuild(GetObject());
}

void PowerUpInfoUI::Show(bool show) {
    if (GetObject().IsActive() == show) return;
    // A tween still running is brought to its end, so that the new one starts from a settled
    // state.
    Tween::CompleteAll(this);
    GetObject().SetActive(true);
    // The box ends up equally large under a shrunken parent: with a parent at 0.5 it opens to 2.
    float full = InfoBubble::FullScale(GetObject());
    auto scaling = Tween::Scale(this, show ? full : 0, 0.23f).From(show ? 0 : full).Ease(Ease::OutCubic);
    // Stays active until it has shrunk, or the closing would not be seen.
    if (!show) scaling.OnComplete(this, [this] { GetObject().SetActive(false); });
}

void TowerPowerUpInfoUI::Setup(Character& newOwner) {
    owner = &newOwner;
    for (auto& curse : newOwner.Curses()) {
        auto* made = AddRow();
        if (!made) return;
        if (auto* picture = made->GetInChildren<Image>(true)) picture->sprite = curse->icon;
        if (auto* text = made->GetInChildren<Label>(true)) text->text = curse->Description();
    }
}

void TowerPowerUpInfoUI::UpdateInfo(const Sprite* shown, const std::string&) {
    // The first icon stays; later calls don't replace it.
    if (icon && !icon->sprite) ShowIcon(shown);
    LayoutGroup::Rebuild(GetObject());
}
