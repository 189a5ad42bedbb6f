/*
 * Narrows a pool of perks to what a hero may take and draws different ones from it. NotOwned
 * filters by what the hero holds, but Draw doesn't, so a caller passes the pool through NotOwned
 * first if owned perks should stay out.
 */
#include "perks/weighting/perk_offer.h"

#include "core/player_state.h"
#include "core/random_extensions.h"
#include "perks/powerups/perk.h"
#include "perks/weighting/dynamic_weight_manager.h"

bool PerkOffer::Holds(const Perks& perks, int id) {
    return std::any_of(perks.begin(), perks.end(), [&](auto& perk) { return perk->ID == id; });
}

PerkOffer::Perks PerkOffer::NotOwned(const PlayerState& hero, Perks pool) {
    // The pool is the function's own copy, so the caller's list keeps its perks.
    std::erase_if(pool,
                  [&](auto& perk) { return !perk->Stackeable && Holds(hero.baseStats.allCurrentPerks, perk->ID); });
    return pool;
}

PerkOffer::Perks PerkOffer::Draw(const PlayerState& hero, Perks candidates, size_t count, SeededRandom& random) {
    Perks drawn;
    while (drawn.size() < count && !candidates.empty()) {
        // The same for everybody means an even chance here, since weights depend on what each hero
        // holds.
        auto perk = hero.Rules().sameForEverybody ? GetRandom(random, candidates)
                                                  : DynamicWeightManager::GetRandomPerk(candidates, random);
        // Removes by id, so a perk that is in the pool twice can't be drawn twice. This must come
        // before the move below, which empties the pointer that it compares with.
        std::erase_if(candidates, [&](auto& candidate) { return candidate->ID == perk->ID; });
        drawn.push_back(std::move(perk));
    }
    return drawn;
}
