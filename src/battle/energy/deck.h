// The energies of a combatant that are not in its hand: a pile to draw from and one of the discarded.
#pragma once

#include <deque>

#include "app/pool.h"
#include "core/common_types.h"
#include "engine/definition.h"
#include "engine/object.h"

class Character;
class Energy;
class EnergyScriptable;

class Deck : public Component {
public:
    REFLECTED_TYPE(Deck)
    Deck();
    using Energies = std::vector<Shared<EnergyScriptable>>;

    Energies cards;                                         // what it was set up with
    bool sideDeck = false;                                  // its tokens bob sideways
    std::deque<Shared<EnergyScriptable>> currentEnergyDeck; // the next one first
    std::deque<Shared<EnergyScriptable>> discardedEnergies;
    Character* host = nullptr;
    bool Interactuable = false; // the player may touch its tokens

    void Setup(Character* newHost, const Energies& deck, bool interactuable);
    static void Shuffle(Energies& deck); // with the stream of the run

    // Discarded ones come back, shuffled, as soon as the pile is empty.
    std::vector<Energy*> Draw(int drawNumber, Object* hand);
    Energy* DrawEnergy(EnergyType energy, Object* hand); // an extra one, from no pile
    Energy* CreateEnergy(Shared<EnergyScriptable> info, Object* parent, bool extra, float delayAnimation);
    void DiscardCard(Energy* energy);

private:
    Pool<Energy*> tokens; // of a hand without pictures; all others share the game's pool
};
