// The rules of item cards, played without pictures.
#include "items/item.h"

#include "battle/battle_fixture.h"
#include "battle/combatants/player.h"
#include "battle/energy/energy.h"
#include "battle/energy/hand.h"
#include "items/item_energy.h"
#include "items/item_scriptable.h"
#include "perks/statuses/status_effect.h"

namespace {

constexpr auto red = EnergyType::RedEnergy, green = EnergyType::GreenEnergy, blue = EnergyType::BlueEnergy,
               white = EnergyType::WhiteEnergy;

// Counts the energies that are put on its card.
class CuriousStatus : public StatusEffect {
    // Lets the type take part in the reflection that the status base class uses.
    REFLECT_TYPE(CuriousStatus, StatusEffect)
public:
    int heard = 0;
    ::StatusType StatusType() const override { return ::StatusType::Burn; }
    // Counts calls, so a test can tell whether a card spoke to its statuses before it refused an
    // energy.
    void OnUseEnergy(Character&, Item&, Energy&) override { heard++; }
};

class ItemTest : public BattleTest {
protected:
    ItemTest() {
        SetUpBattle({"MossSnail"});
        host = &Hero();
        // The hand starts empty, so the energies in it are those that the tests draw.
        host->hand->DiscardHand();
    }

    // A card in the hands of the hero.
    Item& Card(std::vector<EnergyType> cost, const std::function<void(ItemScriptable&)>& author = {}) {
        auto info = std::make_shared<ItemScriptable>();
        info->ItemID = 1;
        *info->cost = std::move(cost);
        // One action without any stats is enough for a card that has to fire but not to do
        // anything.
        info->baseStats.actions.emplace_back();
        // The author's changes must be made before the card is set up from this definition.
        if (author) author(*info);
        auto* item = Item::Make(*info, &host->GetObject(), false);
        item->SetupItem(info, host, host->currentStats, nullptr, vec2(0), false);
        // One counter serves the cards of a test together, so later expectations include the
        // earlier cards.
        item->OnUseItem.Add(host, [this](Item*) { fired++; });
        return *item;
    }
    Energy& Token(EnergyType type, float fill = 1) {
        host->hand->DrawExtra(type, false);
        // An extra energy is added at the end of the hand, which is where the new one is picked
        // up.
        auto& energy = *host->hand->energies.back();
        energy.fillPercent = fill;
        return energy;
    }
    // True means that the card took the energy, not that it fired; fired tells that.
    bool Put(Item& card, EnergyType type, float fill = 1) { return card.AddEnergy(&Token(type, fill), false); }
    static std::vector<float> Fills(const Item& card) {
        std::vector<float> fills;
        for (auto* slot : card.currentCost) fills.push_back(slot->percent);
        return fills;
    }

    Character* host;
    int fired = 0;
};

using Fill = std::vector<float>;

TEST_F(ItemTest, GivesEnergiesToTheSlotThatSuitsThemBest) {
    auto& card = Card({white, red});
    EXPECT_TRUE(Put(card, green));
    EXPECT_EQ(Fills(card), (Fill{0, 1})) << "slots stand in the order of colours; a white one takes any energy whole";
    // The white slot is full by now, so the second green has to go to the red one.
    EXPECT_TRUE(Put(card, green));
    EXPECT_EQ(Fills(card), (Fill{0.5f, 1})) << "a colour that doesn't fit fills half";
    EXPECT_EQ(fired, 0);
    // The red slot lacks just 0.5, and a whole red fills it. That completes the cost, so the card
    // fires and its slots are empty again.
    EXPECT_TRUE(Put(card, red));
    EXPECT_EQ(fired, 1);
    EXPECT_EQ(Fills(card), (Fill{0, 0}));
}

TEST_F(ItemTest, SpreadsADoubleEnergyUntilTheCardFires) {
    auto& two = Card({red, red});
    // A fill of 2 covers both slots and fires the card at once. On three slots it fills two and
    // leaves the card waiting, and on one slot the second half is lost and does not start a new
    // round.
    EXPECT_TRUE(Put(two, red, 2));
    EXPECT_EQ(fired, 1);

    auto& three = Card({red, red, red});
    EXPECT_TRUE(Put(three, red, 2));
    EXPECT_EQ(Fills(three), (Fill{1, 1, 0}));

    auto& one = Card({red});
    EXPECT_TRUE(Put(one, red, 2));
    EXPECT_EQ(fired, 2) << "what is left of it is lost";
    EXPECT_EQ(Fills(one), (Fill{0}));
}

TEST_F(ItemTest, ShowsWhatAnEnergyWouldFillWithoutFillingIt) {
    auto& card = Card({red, blue});
    std::vector<bool> told;
    // Listens before anything is put on the card, so that told has an entry when back() is called.
    card.OnItemHoverEnergyWillActivate.Add(host, [&](bool will) { told.push_back(will); });
    Put(card, red);
    // The red slot is really full and the blue one is just projected. Together they complete the
    // card, so it announces that it would fire.
    card.ProjectEnergy(&Token(blue));
    EXPECT_TRUE(card.FullyProyected());
    EXPECT_TRUE(told.back());
    // Takes back the projection and announces that too, but the red that was really paid stays.
    card.ClearEnergies();
    EXPECT_FALSE(told.back());
    EXPECT_EQ(Fills(card), (Fill{1, 0}));
    EXPECT_EQ(card.currentCost[1]->projectPercent, 0);
}

TEST_F(ItemTest, IsExhaustedByItsUsesOfATurn) {
    auto& card = Card({red}, [](auto& info) { info.UsesPerTurn = 2; });
    EXPECT_TRUE(Put(card, red));
    EXPECT_TRUE(Put(card, red));
    EXPECT_TRUE(card.Exhausted());
    // An exhausted card refuses the energy instead of saving it for the next turn.
    EXPECT_FALSE(Put(card, red));
    // Setting the turn's uses to 0 is enough to make it usable again. The third firing brings the
    // count to 3.
    card.itemInfo->currentTurnUses = 0;
    EXPECT_TRUE(Put(card, red));
    EXPECT_EQ(fired, 3);
}

TEST_F(ItemTest, SpendsAConsumable) {
    auto& potion = Card({red}, [](auto& info) { info.baseStats.Uses = 2; });
    int depleted = 0;
    potion.OnItemDepleted.Add(host, [&](Item*) { depleted++; });
    Put(potion, red);
    Put(potion, red);
    // Firing reserves a use and OnItemTriggered spends it. With 2 uses and 2 firings nothing is
    // left to reserve, although neither has been played yet.
    EXPECT_FALSE(Put(potion, red)) << "both uses wait to be played";
    potion.OnItemTriggered();
    EXPECT_EQ(depleted, 0);
    // The second play spends the last use, so the card reports once that it is depleted.
    potion.OnItemTriggered();
    EXPECT_EQ(depleted, 1);
    EXPECT_EQ(potion.persistanData().currentUses, 2);
}

TEST_F(ItemTest, RefusesAnEnergyBeforeAnyStatusHearsOfIt) {
    auto& card = Card({red, red});
    auto status = std::make_shared<CuriousStatus>();
    card.statusEffects.push_back(status);
    // Full slots without a firing are a state in between. The card must refuse here before it
    // calls its statuses, or they would react to an energy that it doesn't take.
    for (auto* slot : card.currentCost) slot->percent = 1; // all energies are on their way
    EXPECT_FALSE(Put(card, red));
    EXPECT_EQ(status->heard, 0);
}

TEST_F(ItemTest, PlansHowManyEnergiesItNeeds) {
    struct Case {
        std::vector<EnergyType> cost, energies;
        std::vector<const char*> statuses;
        bool enough;
        int count;
    };
    // Slow_1 doubles what the two slots need, so three energies are too few and four are enough.
    // Freeze_1 asks for one more energy, and a green will do. A white energy fits a red slot
    // whole, while green and blue fill half each: 0.5 + 0.5 = 1. A count of -1 goes with not
    // enough.
    const Case cases[]{
        {{red, blue}, {red, red, blue}, {"Slow_1"}, false, -1},
        {{red, blue}, {red, red, blue, blue}, {"Slow_1"}, true, 4},
        {{red}, {red}, {"Freeze_1"}, false, -1},
        {{red}, {red, green}, {"Freeze_1"}, true, 2},
        {{red, white}, {green, white}, {}, true, 2},
        {{red}, {green}, {}, false, -1},
        {{red}, {green, blue}, {}, true, 2},
    };
    for (auto& each : cases) {
        auto& card = Card(each.cost);
        for (auto* name : each.statuses) {
            auto status = Definitions::Find<StatusEffect>(std::string("Statuses/") + name);
            // Stops at a misspelt name, since the clone below would go through a null pointer.
            ASSERT_TRUE(status) << name;
            card.statusEffects.push_back(status->Clone());
        }
        std::vector<Energy*> energies;
        // Energies of earlier cases stay in the hand, so the card is given just the ones of this
        // case.
        for (auto type : each.energies) energies.push_back(&Token(type));
        auto need = card.EnergyNeededToUse(energies);
        EXPECT_EQ(need.enough, each.enough);
        EXPECT_EQ(need.count, each.count);
    }
}

} // namespace
