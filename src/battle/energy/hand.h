// The energies that a combatant may play this turn.
#pragma once

#include "core/common_types.h"
#include "engine/definition.h"
#include "engine/object.h"

class CanvasGroup;
class Character;
class Deck;
class Energy;
class EnergyHandDisplay;
class EnergyScriptable;

class Hand : public Component {
public:
    REFLECTED_TYPE(Hand)

    Event<Energy*> OnUsedEnergy, OnGrabAnEnergy, OnReleaseAnEnergy; // nobody listens yet

    std::vector<Energy*> energies; // in the order in which they were drawn
    Character* host = nullptr;
    Ref<Deck> deck;
    Ref<Object> handParent;         // holds the tokens
    Ref<::CanvasGroup> CanvasGroup; // of the whole hand
    Ref<EnergyHandDisplay> handDisplay;
    Ref<Object> autoBattleIcon;
    bool isHandExpanded = false;
    int DiscardedHandsThisTurn = 0; // energies thrown away since the host's turn began

    int cardsInHand() const { return int(energies.size()); }

    void Setup(Character* newHost, const std::vector<Shared<EnergyScriptable>>& deckOfCards, bool interactuable);
    void SetVisible(bool visible);
    void Arrange(); // after a token has come, or come back
    void DrawAction(int drawCount);
    void DrawExtra(EnergyType type, bool doubleEnergy);
    void DiscardHand();
    void Discard(Energy* energy); // one of its own, wherever it is by now
    void DoubleEnergies();
    Energy* GetRandomEnergy(); // lies still and stays in the list, but no longer reports to this hand; or none
    void ExpandHand(bool expand);

private:
    friend class Energy;
    void Take(Energy* energy);

    // What its tokens report.
    void OnEnergyUsed(Energy* energy);
    void OnEnergyStateChange(Energy* energy);
    void OnEnergyGrabbed(Energy* energy);
    void OnEnergyDropped(Energy* energy);
    void PulseSlots(bool on);

    void HostOnStartTurn();
    void OnHostEndTurn();
    void OnHandDiplayed();
    bool ShowsAutoplay() const; // an enemy always plays by itself: there is nothing to tell
};
