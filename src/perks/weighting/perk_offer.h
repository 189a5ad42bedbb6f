// The perks that a hero may be offered, and how some of them are drawn.
#pragma once

#include "engine/definition.h"

class Perk;
class PlayerState;
class SeededRandom;

namespace PerkOffer {

using Perks = std::vector<Shared<Perk>>;

bool Holds(const Perks& perks, int id);
// Without those that the hero has and that can't be taken twice.
Perks NotOwned(const PlayerState& hero, Perks pool);
// Different ones, as many as there are. Those that suit the hero come up more often, but in runs whose seed
// promises everybody the same.
Perks Draw(const PlayerState& hero, Perks candidates, size_t count, SeededRandom& random);

} // namespace PerkOffer
