/*
 * Loads the tiers of the league once, sorted by their points, and finds the one that a rating
 * belongs to.
 */
#include "arena/arena_tier_info_asset.h"

REFLECTION_TYPE(ArenaTierInfoAsset, Definition, tierIcon, baseEloRating, skinsIdsToUnlock, rewards)

const std::vector<Shared<ArenaTierInfoAsset>>& ArenaTierInfoAsset::All() {
    static const auto all = [] {
        auto tiers = Definitions::Folder<ArenaTierInfoAsset>("ArenaTiers");
        std::ranges::sort(tiers, {}, [](auto& tier) { return tier->baseEloRating; });
        return tiers;
    }();
    return all;
}

// Looks for the first tier above the rating and takes the one before it. With tiers at 0, 100 and
// 300, a rating of 150 stops at 300 and gives 100. The search starts at the second tier, so there
// is always one before; at least one tier must exist.
const ArenaTierInfoAsset& ArenaTierInfoAsset::Of(double elo) {
    auto& all = All();
    auto next = std::find_if(all.begin() + 1, all.end(), [&](auto& tier) { return double(tier->baseEloRating) > elo; });
    return **std::prev(next);
}
