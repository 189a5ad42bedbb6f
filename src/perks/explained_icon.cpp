/*
 * Answers a touch on an icon with a hint, whose text comes from the perk or modifier that Setup
 * stored and whose numbers are marked.
 */
#include "perks/explained_icon.h"

#include "app/hint.h"
#include "engine/ui/image.h"
#include "perks/marked_numbers.h"
#include "perks/modifiers/modifier.h"
#include "perks/powerups/perk.h"

REFLECTION(ExplainedIcon, Component, icon)
REFLECTION_TYPE(TowerPerkIcon, ExplainedIcon)
REFLECTION_TYPE(ModifierIcon, ExplainedIcon)

void ExplainedIcon::OnPointerDown(PointerEvent&) {
    if (auto text = Description(); !text.empty()) Hint::SayText(GetObject(), MarkNumbers(text, "Number"));
}

void TowerPerkIcon::Setup(Shared<Perk> perk) {
    // Picture and colour are read from it right away, so the perk must not be null.
    CachedPerk = std::move(perk);
    icon->sprite = CachedPerk->Icon;
    icon->color = CachedPerk->IconColor;
}

// Before Setup the text is empty, which keeps OnPointerDown from showing a hint.
std::string TowerPerkIcon::Description() const { return CachedPerk ? CachedPerk->Description.Text() : ""; }

void ModifierIcon::Setup(Shared<Modifier> newModifier) {
    modifier = std::move(newModifier);
    icon->sprite = modifier->icon;
    icon->color = modifier->RarityColor();
}

std::string ModifierIcon::Description() const { return modifier ? modifier->Description() : ""; }
