/*
 * Fills a choice card from a perk; Setup must run before the title or description is asked for,
 * since both are read through the perk it stores.
 */
#include "perks/powerups/perk_view.h"

#include "engine/ui/canvas_group.h"
#include "engine/ui/toggle.h"
#include "perks/powerups/perk.h"

REFLECTION_TYPE(PerkView, ChoiceCard, canvasGroup)

void PerkView::Setup(Shared<::Perk> perk, ToggleGroup* toggleGroup) {
    Perk = std::move(perk);
    Show(Perk->Icon, Perk->IconColor, toggleGroup);
}

std::string PerkView::Title() const { return Perk->Title.Text(); }
std::string PerkView::Description() const { return Perk->Description.Text(); }

void PerkView::SetInteractable(bool interactable) { toggle->SetInteractable(interactable); }
