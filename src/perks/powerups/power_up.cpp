/*
 * Registers the base kinds of power-up for reflection and turns their numbers into text and into
 * maximum health.
 */
#include "perks/powerups/power_up.h"

#include "engine/numbers.h"

REFLECTION(PowerUp, Definition, description, icon)
REFLECTION_TYPE(StatPowerUp, PowerUp, ExtraFlatHP, ExtraPercentHP, ExtraEnergies, ExtraAllyCount, EnergiesToAddToPool)
REFLECTION(MapPowerUp, PowerUp, Order)
REFLECTION_TYPE(GreedyPowerUp, MapPowerUp, encounterGoldMultiplier, eventsGoldMultiplier)
REFLECTION(InstantPowerUp, PowerUp)

std::string PowerUp::Description() const { return description.With(DescriptionArguments()).Text(); }
std::string PowerUp::GetQuantifiedDescription(int) const { return Description(); }

std::string StatPowerUp::GetQuantifiedDescription(int count) const {
    std::string text;
    auto add = [&](std::string_view key, auto value) {
        if (value == 0) return;
        if (!text.empty()) text += ' ';
        // The sign is dropped here: -5 with a count of 3 is told as 15.
        TextArguments amount{std::abs(value) * count};
        text += description ? description.With(amount).Text() : Texts::Get("Perks", key, amount);
    };
    add("StatPowerUp_FlatHP", ExtraFlatHP);
    add("StatPowerUp_PercentHP", ExtraPercentHP * 100);
    add("StatPowerUp_Energies", ExtraEnergies);
    return text;
}

float StatPowerUp::ApplyMaxHp(float CurrentMaxHp) const {
    // The percentage is taken of the health passed in, before the flat part joins it: 10 flat and
    // 0.1 turn 50 into 10 + 50 + 5 = 65.
    return float(ExtraFlatHP) + CurrentMaxHp + float(Round(ExtraPercentHP * CurrentMaxHp));
}
