#include "perks/weighting/dynamic_weight_manager.h"

#include "core/game_manager.h"
#include "core/player_state.h"
#include "core/weighted_list.h"
#include "perks/powerups/perk.h"

Shared<Perk> DynamicWeightManager::GetRandomPerk(const std::vector<Shared<Perk>>& possiblePerks, SeededRandom& random) {
    auto& game = Game();
    auto* live = game.RealCurrentPlayerState();
    auto& hero = live ? *live : *game.playerState; // between two scenes nobody is live
    std::vector<float> weights;
    for (auto& perk : possiblePerks) weights.push_back(perk->GetDynamicSum(hero));
    return possiblePerks.at(size_t(GetRandomRouletteWheelSelection(weights, &random)));
}
