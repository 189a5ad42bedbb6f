/*
 * Picks a perk at random by weights that the perks compute for the current hero, and can sample
 * that choice for a log. The sampling goes through the same GetRandomPerk that draws offers, so
 * its counts follow the same weights.
 */
#include "perks/weighting/dynamic_weight_manager.h"

#include "classes/class_scriptable.h"
#include "core/asset_data_manager.h"
#include "core/current_run.h"
#include "core/weighted_list.h"
#include "engine/log.h"
#include "perks/powerups/perk.h"
#include "perks/weighting/perk_offer.h"

Shared<Perk> DynamicWeightManager::GetRandomPerk(const std::vector<Shared<Perk>>& possiblePerks, SeededRandom& random) {
    auto& hero = Hero();
    std::vector<float> weights;
    // One weight for each perk and in the same order, because the wheel answers an index that is
    // then used on possiblePerks.
    for (auto& perk : possiblePerks) weights.push_back(perk->GetDynamicSum(hero));
    return possiblePerks.at(size_t(GetRandomRouletteWheelSelection(weights, &random)));
}

void DynamicWeightManager::DebugRandomPerkWeights() {
    auto& hero = Hero();
    auto candidates = PerkOffer::NotOwned(hero, hero.currentClassData()->allPosiblePerks);
    std::map<int, int> counts;
    // All draws share one generator; a new one with the same seed in each round would repeat a
    // single result.
    SeededRandom random(Chance::Range(0, INT32_MAX));
    for (int i = 0; i < 1000; i++) counts[GetRandomPerk(candidates, random)->ID]++;

    // Copied out of the map, which can only be ordered by id. Perks with equal counts stay in
    // order of id, and one that never came up has no entry.
    std::vector<std::pair<int, int>> rarestFirst(counts.begin(), counts.end());
    std::ranges::stable_sort(rarestFirst, {}, &std::pair<int, int>::second);
    auto& perks = AssetDataManager::Instance()->AllPerksByID();
    for (auto& [id, count] : rarestFirst) Log::Error(perks.at(id)->PerkName + " Count: " + std::to_string(count));
}
