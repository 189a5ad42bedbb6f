// Plays a turn as an attentive player does: it sees the energies and cards of both sides, finishes whom it can, and
// keeps a shield for the blow that is coming. The game is balanced by it; combatants on the screen have simpler minds.
#pragma once

class Character;
class Energy;
class Item;

namespace TurnPlanner {

struct Move {
    Item* item; // none: the energies are worth more when they are kept
    Energy* energy;
};

// The next energy of the best turn that is left, and whom to aim at. There has to be an energy, and a card that takes
// it.
Move Next(Character& character);

} // namespace TurnPlanner
