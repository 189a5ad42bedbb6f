/*
 * Fills the views of curses, each through its Setup. The row and the tally hang icons made from a
 * template under their parent object, and those icons explain themselves when touched. The card
 * keeps its curse, sets its pips and then hands picture and colour to Show.
 */
#include "perks/modifiers/modifier_views.h"

#include "engine/numbers.h"
#include "engine/palette.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "perks/explained_icon.h"
#include "perks/modifiers/modifier.h"

REFLECTION_TYPE(ModifiersUI, Component, modifierParent)
REFLECTION_TYPE(ModifierView, ChoiceCard, upgradeModView, pips)
REFLECTION_TYPE(TallyScreenModifierView, Component, goldLabel, modifierParent)

static void AddIcon(Object& parent, const Shared<Modifier>& modifier) {
    Object::Instantiate<ModifierIcon>(ModifierIcon::Template, &parent)->Setup(modifier);
}

void ModifiersUI::Setup(const std::vector<Shared<Modifier>>& modifiers) {
    // A second Setup replaces the row instead of adding to it.
    Clear();
    for (auto& modifier : modifiers) AddIcon(*modifierParent, modifier);
}

void ModifiersUI::Clear() { modifierParent->DestroyChildren(); }

void ModifierView::Setup(Shared<::Modifier> modifier, ToggleGroup* toggleGroup, bool upgraded) {
    Modifier = std::move(modifier);
    upgradeModView->SetActive(upgraded);
    for (auto* pip : pips->Children()) {
        // Counted from 0 with the limit included: a rarity of value 2 lights the pips 0, 1 and 2.
        pip->SetActive(pip->SiblingIndex() <= int(Modifier->rarity));
        pip->Need<Image>().color = Modifier->RarityColor();
    }
    Show(Modifier->icon, Modifier->iconColor, toggleGroup);
}

std::string ModifierView::Title() const { return Modifier->Name(); }
std::string ModifierView::Description() const { return Modifier->Description(); }

void TallyScreenModifierView::Setup(Shared<Modifier> modifier, float goldReward, bool win) {
    AddIcon(*modifierParent, modifier);
    goldLabel->text = "<sprite name=coin>" + NumberText(goldReward);
    // A win leaves the label in the colour it already has.
    if (!win) goldLabel->color = Palette::Get("TooDear");
}
