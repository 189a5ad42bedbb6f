#include "city/shrine_starting_perk_info.h"

#include "engine/text/localized_label.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "perks/powerups/perk.h"

REFLECTION_TYPE(ShrineStartingPerkInfo, Component, canvasGroup, startingPerkTitleLabel, startingPerkDescriptionLabel,
                perkIcon)

void ShrineStartingPerkInfo::Setup(const Perk& perk) {
    perkIcon->sprite = perk.Icon;
    perkIcon->color = perk.IconColor;
    LocalizedLabel::Show(*startingPerkTitleLabel, perk.Title);
    LocalizedLabel::Show(*startingPerkDescriptionLabel, perk.Description);
}

void ShrineStartingPerkInfo::Fade(float alpha) {
    fadeTween.Kill();
    fadeTween = Tween::Fade(canvasGroup, alpha, 0.2f);
}
