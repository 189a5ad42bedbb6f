/*
 * Fills in the name and text keys a perk was read without, then answers from its data who is
 * offered it, what flat health it gives and its weight for a player.
 */
#include "perks/powerups/perk.h"

#include "perks/powerups/power_up.h"

REFLECTION_TYPE(Perk, Definition, ShowsInBestiary, ID, PerkName, classes, forEveryClass, Stackeable, Hidden,
                MinimunLevel, Icon, IconColor, Title, Description, allPowerUps, allDynamicWeights)
REFLECTION(IDynamicWeight, void)

void Perk::AfterRead() {
    if (PerkName.empty()) PerkName = name;
    if (classes.empty() && !forEveryClass) return;
    if (!Title) Title = {"Perks", name};
    if (!Description) Description = {"Perks", name + "_desc"};
}

bool Perk::IsOfferedTo(PlayerClass playerClass) const {
    // The tutorial's warrior counts as the ordinary one, so perks need to list only WARRIOR.
    if (playerClass == PlayerClass::WARRIOR_TUTORIAL) playerClass = PlayerClass::WARRIOR;
    return forEveryClass || std::ranges::find(classes, playerClass) != classes.end();
}

int Perk::ExtraFlatHP() const {
    int sum = 0;
    for (auto& powerUp : allPowerUps)
        if (auto* stat = dynamic_cast<const StatPowerUp*>(powerUp.get())) sum += stat->ExtraFlatHP;
    return sum;
}

float Perk::GetDynamicSum(const PlayerState& playerState) const {
    // Starts at 1, so a perk without weights still has one; 0.5 and 2 make 3.5.
    float sum = 1;
    for (auto& weight : allDynamicWeights) sum += weight->GetWeight(playerState);
    return sum;
}
