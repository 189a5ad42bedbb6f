/*
 * Fills a small view with the look and amount of a gift, using the hero view for a class where the
 * view has one.
 */
#include "gifts/gift_view.h"

#include "cosmetics/player_view_loader.h"
#include "engine/text/letter_case.h"
#include "engine/text/localized_label.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "gifts/giftable_item_definition.h"

REFLECTION_TYPE(GiftView, Component, icon, hero, amountLabel, nameLabel)

void GiftView::Setup(const GiftableItemDefinition& gift) {
    // An unknown gift gives an empty look, so sprite and name are blank while the amount is still
    // set.
    auto look = gift.Look();
    bool isHero = hero && gift.rewardType == "character";
    if (isHero) hero->LoadView(UpperCase(gift.itemId));
    icon->GetObject().SetActive(!isHero);
    icon->sprite = look.sprite;
    icon->color = look.tint;
    amountLabel->GetObject().SetActive(gift.amount > 1);
    amountLabel->text = "x" + std::to_string(gift.amount);
    if (nameLabel) LocalizedLabel::Show(*nameLabel, look.name);
}
