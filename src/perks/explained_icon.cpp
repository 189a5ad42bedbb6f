#include "perks/explained_icon.h"

#include "engine/motion/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "perks/marked_numbers.h"
#include "perks/modifiers/modifier.h"
#include "perks/powerups/perk.h"

REFLECTION(ExplainedIcon, Component, icon, descriptionInfoView, descriptionInfoText)
REFLECTION_TYPE(TowerPerkIcon, ExplainedIcon)
REFLECTION_TYPE(ModifierIcon, ExplainedIcon, topPosition, leftPosition)

void ExplainedIcon::Awake() { Texts::OnLocaleChanged.Add(this, &ExplainedIcon::ShowDescription); }

void ExplainedIcon::ShowDescription() { descriptionInfoText->text = MarkNumbers(Description(), "Number"); }

void ExplainedIcon::OnPointerDown(PointerEvent&) {
    ShowDescription();
    Tween::KillAll(descriptionInfoView);
    descriptionInfoView->SetActive(true);
    Tween::Scale(descriptionInfoView, 1, 0.23f).From(0).Ease(Ease::OutCubic);
}

void ExplainedIcon::OnPointerUp(PointerEvent&) {
    Tween::KillAll(descriptionInfoView);
    Tween::Scale(descriptionInfoView, 0, 0.23f).Ease(Ease::OutCubic).OnComplete(this, &ExplainedIcon::HideDescription);
}

void ExplainedIcon::HideDescription() { descriptionInfoView->SetActive(false); }

void TowerPerkIcon::Setup(std::shared_ptr<const Perk> perk) {
    CachedPerk = std::move(perk);
    icon->sprite = CachedPerk->Icon;
    icon->color = CachedPerk->IconColor;
}

std::string TowerPerkIcon::Description() const { return CachedPerk ? CachedPerk->Description.Text() : ""; }

void ModifierIcon::Setup(std::shared_ptr<const Modifier> newModifier, bool atTop) {
    modifier = std::move(newModifier);
    descriptionInfoView->SetParent((atTop ? topPosition : leftPosition).Get(), false);
    icon->sprite = modifier->icon;
    icon->color = modifier->RarityColor();
}

std::string ModifierIcon::Description() const { return modifier ? modifier->Description() : ""; }
