/*
 * Fills three dialogs with curse cards. In the first, each card selected replaces
 * currentModifierSelected and the gold shown; Continue closes with that choice, while Skip clears
 * it first. The other two only show: the curse removed, or the curse before and after it grew.
 */
#include "perks/dialogs/curse_popups.h"

#include "app/hint.h"
#include "core/current_run.h"
#include "engine/numbers.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/toggle.h"
#include "perks/modifiers/modifier.h"
#include "perks/modifiers/modifier_views.h"
#include "zones/tower_manager.h"

REFLECTION_TYPE(RemoveModifierPopup, BasePopUp, panel, modViewPrefab, modifierContainer, modifierToggleGroup,
                continueButton, skipButton, coinLabel)
REFLECTION_TYPE(ModifierRemovedPopup, BasePopUp, modifierViewPrefab, modifierContainer)
REFLECTION_TYPE(ModifierUpgradePopup, BasePopUp, modifierViewPrefab, beforeModifierContainer, afterModifierContainer)

void RemoveModifierPopup::Awake() {
    BasePopUp::Awake();
    continueButton->OnClick.Add(this, &BasePopUp::Close);
    skipButton->OnClick.Add(this, &RemoveModifierPopup::SkipClose);
}

void RemoveModifierPopup::Setup() {
    // Continue is locked with a reason until OnModifierSelected passes an empty one.
    LockWith(*continueButton, {"Popups", "why_choose"});
    coinLabel->text = "+0";
    for (auto& curse : Hero().AllModifiers) {
        auto* view = modViewPrefab.Instantiate<ModifierView>(modifierContainer.Get());
        view->Setup(curse, modifierToggleGroup.Get(), false);
        view->OnModifierSelected.Add(this, &RemoveModifierPopup::OnModifierSelected);
    }
    // Where the list is longer than its curses, the panel is lower.
    LayoutGroup::Rebuild(*modifierContainer);
    // Measured after Rebuild, so that the new cards count. A frame of 600 around a list of 420
    // leaves 180, which a panel of 900 loses; a longer list changes nothing.
    float spare = modifierContainer->Parent()->GetRect()->Size().y - modifierContainer->GetRect()->Size().y;
    if (spare > 0) panel->SetHeight(panel->Size().y - spare);
}

float RemoveModifierPopup::GoldFor(const Modifier& curse) {
    // A reward of 24.6 gives 12.3, rounded to 12.
    return float(Round(TowerManager::Instance()->GetModifierGoldReward(curse) * 0.5f));
}

void RemoveModifierPopup::OnModifierSelected(ModifierView* view) {
    currentModifierSelected = view->Modifier;
    coinLabel->text = "+" + NumberText(GoldFor(*view->Modifier));
    LockWith(*continueButton, {});
}

void RemoveModifierPopup::SkipClose() {
    // Without this, a late tap on Skip would wipe the choice while the dialog closes.
    if (IsClosing()) return; // after the choice
    currentModifierSelected = nullptr;
    Close();
}

void ModifierRemovedPopup::Setup(Shared<Modifier> modifier) {
    modifierViewPrefab.Instantiate<ModifierView>(modifierContainer.Get())->Setup(std::move(modifier), nullptr, false);
}

void ModifierUpgradePopup::Setup(Shared<Modifier> modifier) {
    auto show = [this](Object& container, const Shared<Modifier>& shown, bool upgraded) {
        modifierViewPrefab.Instantiate<ModifierView>(&container)->Setup(shown, nullptr, upgraded);
    };
    auto before = modifier->Weaker();
    // Without a weaker form only the present one is shown.
    beforeModifierContainer->SetActive(bool(before));
    if (before) show(*beforeModifierContainer, before, false);
    show(*afterModifierContainer, modifier, true);
}
