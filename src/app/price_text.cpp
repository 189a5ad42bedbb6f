/*
 * Sets each part of a price against what a purse holds, either as rich text with a picture and a
 * coloured amount, or as a single hint about what is lacking.
 */
#include "app/price_text.h"

#include "app/hint.h"
#include "core/purse.h"

static std::string Entry(const std::string& picture, float have, float need) {
    auto color = have >= need ? "PaperAffordable" : "PaperTooDear";
    return "<sprite name=" + picture + "> <color=" + color + ">" + NumberText(have) + "</color>/" + NumberText(need);
}

// The hint lies in the same table as the name: the key "wood" leads to "wood_from".
LocalizedText WhereFrom(const ResourceDefinition& resource) {
    return {resource.resourceName.table, resource.resourceName.key + "_from"};
}

// Resources come first, in the order of the price, so gold is only looked at when none of them is
// short.
LocalizedText WhatIsShort(const Price& price, const Purse& purse) {
    for (auto& [resource, quantity] : price.resources)
        if (purse.Amount(*resource) < quantity) return WhereFrom(*resource);
    return GoldMissing(price.gold, purse.Gold());
}

std::string HaveAndNeed(const Price& price, const Purse& purse) {
    std::string text;
    if (price.gold > 0) text = Entry("coin", purse.Gold(), price.gold);
    for (auto& [resource, quantity] : price.resources)
        text += (text.empty() ? "" : "    ") +
                Entry(resource->image.Name(), purse.Amount(*resource), std::nearbyint(quantity));
    return text;
}
