#include "perks/powerups/perk.h"

#include "perks/powerups/power_up.h"

REFLECTION_TYPE(Perk, Definition, ShowsInBestiary, ID, PerkName, Stackeable, Hidden, MinimunLevel, Icon, IconColor,
                Title, Description, allPowerUps, allDynamicWeights)
REFLECTION(IDynamicWeight, void)

int Perk::ExtraFlatHP() const {
    int sum = 0;
    for (auto& powerUp : allPowerUps)
        if (auto* stat = dynamic_cast<const StatPowerUp*>(powerUp.get())) sum += stat->ExtraFlatHP;
    return sum;
}

float Perk::GetDynamicSum(const PlayerState& playerState) const {
    float sum = 1;
    for (auto& weight : allDynamicWeights) sum += weight->GetWeight(playerState);
    return sum;
}
