#include "perks/powerups/perk_view.h"

#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/toggle.h"
#include "perks/marked_numbers.h"
#include "perks/powerups/perk.h"

REFLECTION_TYPE(PerkView, Component, canvasGroup, titleLabel, descriptionLabel, icon, toggle)

void PerkView::Awake() { Texts::OnLocaleChanged.Add(this, &PerkView::UpdateLocalizations); }

void PerkView::Setup(std::shared_ptr<const ::Perk> perk, ToggleGroup* toggleGroup) {
    Perk = std::move(perk);
    icon->sprite = Perk->Icon;
    icon->color = Perk->IconColor;
    UpdateLocalizations();

    toggle->SetEnabled(toggleGroup);
    toggle->SetGroup(toggleGroup);
    toggle->OnChanged.RemoveAllOf(this);
    if (toggleGroup) toggle->OnChanged.Add(this, &PerkView::OnSelected);
}

void PerkView::UpdateLocalizations() {
    if (!Perk) return;
    titleLabel->text = Perk->Title.Text();
    descriptionLabel->text = MarkNumbers(Perk->Description.Text());
}

void PerkView::OnSelected(bool selected) {
    if (!selected) return;
    toggle->Group()->allowAllOff = false; // from now on something is chosen
    OnPerkSelectedHandler.Raise(this);
}

void PerkView::SetInteractable(bool interactable) { toggle->SetInteractable(interactable); }
