/*
 * Shows the icon, tint and title of a perk, and tells its description as a hint when pressed.
 */
#include "city/shrine_starting_perk_info.h"

#include "app/hint.h"
#include "engine/text/localized_label.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "perks/powerups/perk.h"

REFLECTION_TYPE(ShrineStartingPerkInfo, Component, startingPerkTitleLabel, perkIcon)

void ShrineStartingPerkInfo::Setup(const Perk& perk) {
    perkIcon->sprite = perk.Icon;
    perkIcon->color = perk.IconColor;
    LocalizedLabel::Show(*startingPerkTitleLabel, perk.Title);
    // Kept for a later press, as the perk itself is not stored.
    description = perk.Description;
}

void ShrineStartingPerkInfo::OnPointerDown(PointerEvent&) { Hint::Say(GetObject(), description); }
