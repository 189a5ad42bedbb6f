/*
 * Checks what a draw does to a hero's deck, with both piles set to known sizes beforehand. The
 * table of cases runs through a single battle; each case refills the piles, draws, and compares
 * the hand and both piles with what is expected. A second test follows an extra energy from the
 * draw to the discard.
 */
#include "battle/energy/deck.h"

#include "battle/battle_fixture.h"
#include "battle/combatants/player.h"
#include "battle/energy/energy.h"
#include "battle/energy/energy_manager.h"
#include "battle/energy/hand.h"

namespace {

class DeckTest : public BattleTest {
protected:
    DeckTest() { SetUpBattle({"MossSnail"}); }

    // As many energies as told in each pile, none in the hand.
    void Pile(size_t toDraw, size_t discarded) {
        // Must come first: what the hand lets go may land on the discard pile, and the assignments
        // below then overwrite it.
        Hero().hand->DiscardHand();
        auto red = EnergyManager::Instance().GetEnergy(EnergyType::RedEnergy, "");
        Deck().currentEnergyDeck.assign(toDraw, red);
        Deck().discardedEnergies.assign(discarded, red);
    }
    ::Deck& Deck() { return *Hero().hand->deck; }
};

struct Case {
    size_t pile, discarded;
    int asked;
    int drawn;
    size_t pileLeft, discardedLeft;
};

} // namespace

TEST_F(DeckTest, ShufflesWhatWasDiscardedBackIntoAnEmptyPile) {
    // In {5, 3, 7, 7, 1, 0} five are drawn, the three discarded ones come back, and two more draws
    // leave one.
    for (auto& draw : std::vector<Case>{
             {5, 3, 0, 0, 5, 3},
             {5, 3, 4, 4, 1, 3},
             {5, 3, 5, 5, 3, 0}, // at once, although no more is drawn
             {5, 3, 7, 7, 1, 0},
             {5, 0, 7, 5, 0, 0},
         }) {
        Pile(draw.pile, draw.discarded);
        Hero().hand->DrawAction(draw.asked);
        auto what = testing::Message() << draw.asked << " of " << draw.pile << " and " << draw.discarded;
        EXPECT_EQ(Hero().hand->cardsInHand(), draw.drawn) << what;
        EXPECT_EQ(Deck().currentEnergyDeck.size(), draw.pileLeft) << what;
        EXPECT_EQ(Deck().discardedEnergies.size(), draw.discardedLeft) << what;
    }
}

TEST_F(DeckTest, ForgetsExtraEnergies) {
    Pile(5, 0);
    Hero().hand->DrawExtra(EnergyType::GreenEnergy, true);
    EXPECT_EQ(Hero().hand->energies.at(0)->fillPercent, 2);
    Hero().hand->DiscardHand();
    EXPECT_TRUE(Deck().discardedEnergies.empty());
}
