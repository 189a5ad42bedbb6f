/*
 * Puts statuses written as JSON on a hero and on foes, and checks health, marked cards and
 * remaining Duration against fixed numbers. A status can show in two places, in the bearer's
 * currentStats and as a mark on cards, which the fixture's Held and Marked look up for the hero.
 * Turns are mostly played by calling OnStartTurn or OnEndTurn directly, with UpdateStatus
 * afterwards where a status that has run out must be dropped.
 */
#include "battle/energy/energy.h"
#include "battle/energy/hand.h"
#include "perks/perks_fixture.h"

namespace {

class StatusesTest : public PerksTest {
protected:
    // Both sides get 100 health, from which the expected values below are reckoned.
    StatusesTest() {
        SetUpBattle({"MossSnail"});
        Strengthen(Hero(), 100);
        Strengthen(Foe(0), 100);
    }

    // Filters a copy of the inventory's list, so the inventory itself keeps its cards.
    std::vector<Item*> Marked(StatusType type) {
        auto cards = Hero().inventory->Items();
        std::erase_if(cards, [&](auto* card) {
            auto& statuses = card->statusEffects;
            return std::none_of(statuses.begin(), statuses.end(),
                                [&](auto& status) { return status->StatusType() == type; });
        });
        return cards;
    }
    int Held(StatusType type) {
        auto& held = Hero().currentStats->statusEffects;
        return int(std::count_if(held.begin(), held.end(), [&](auto& status) { return status->StatusType() == type; }));
    }
};

struct HitCase {
    const char* status;
    float damage;
    Element element;
    float expected;
};

} // namespace

TEST_F(StatusesTest, ChangeWhatTheirBearerDeals) {
    // Half of 5 is 2.5, of which 2 count, so camouflage turns 5 into 7. The song is listed twice
    // because its bonus is for normal hits: the fire hit stays at 10.
    for (auto& hit : std::vector<HitCase>{
             {R"({"type": "StrengthStatus", "Duration": 1})", 4, Element::fire, 5},
             {R"({"type": "CamouflageStatus", "Duration": 1, "extraDamage": 0.5})", 5, Element::normal, 7},
             {R"({"type": "MamothAttackStanceStatus", "Duration": 1, "extraDamage": 0.3})", 10, Element::normal, 13},
             {R"({"type": "BardSongOfValorStatus", "Duration": 1, "percentDamage": 0.5})", 10, Element::normal, 15},
             {R"({"type": "BardSongOfValorStatus", "Duration": 1, "percentDamage": 0.5})", 10, Element::fire, 10},
         }) {
        Give(Hero(), hit.status, Hero());
        EXPECT_EQ(Strike(Hero(), Foe(0), Hit(hit.damage, hit.element)), hit.expected) << hit.status;
        Hero().RemoveAllStatusEffects();
    }
}

TEST_F(StatusesTest, ChangeWhatTheirBearerTakes) {
    // A change of 2.5 counts as 2 here too: weakness turns 5 into 7, and a quarter off 10 leaves
    // 8. A reduction of 1.5 is more than the whole hit and ends at 0 instead of healing.
    for (auto& hit : std::vector<HitCase>{
             {R"({"type": "WeakenStatus", "Duration": 2, "extraDamage": 0.5})", 5, Element::normal, 7},
             {R"({"type": "PetrifyStatus", "Duration": 1})", 9, Element::normal, 0},
             {R"({"type": "BleedingStatus", "Duration": 2, "bleedingCount": 2})", 10, Element::normal, 12},
             {R"({"type": "DodgeStatus", "Duration": 1, "totalDodges": 1})", 10, Element::normal, 0},
             {R"({"type": "MamothDefenceStanceStatus", "Duration": 1, "percentDamageReduce": 1.5})", 8, Element::normal,
              0},
             {R"({"type": "BardHarmonyOfProtectionStatus", "Duration": 1, "damageReducePercent": 0.25})", 10,
              Element::normal, 8},
         }) {
        Give(Hero(), hit.status, Hero());
        EXPECT_EQ(Strike(Foe(0), Hero(), Hit(hit.damage, hit.element)), hit.expected) << hit.status;
        Hero().RemoveAllStatusEffects();
        Health(Hero()) = 100;
    }
}

TEST_F(StatusesTest, CountDownWithTheTurnsOfTheirBearer) {
    struct {
        const char* status;
        int startsOfTurns, endsOfTurns; // that it survives
    } cases[]{
        {R"({"type": "WeakenStatus", "Duration": 2})", 9, 1},
        {R"({"type": "DodgeStatus", "Duration": 2, "totalDodges": 1})", 1, 9},
        {R"({"type": "PoisonStatus", "Duration": 3, "poison": 3})", 2, 9},
        {R"({"type": "StrengthStatus", "Duration": 1})", 9, 9},
        {R"({"type": "FreezeStatus", "Duration": 1, "itemsToApply": 1})", 9, 0},
        {R"({"type": "WeakenStatus", "Duration": -1})", 9, 9},
    };
    // Calls one hook up to nine times and returns how many calls the status outlived; the call
    // that brings Duration to 0 isn't counted. Weakness of 2 turns goes 2, 1, 0 at ends of turns
    // and gives 1. A 9 means that this hook doesn't use the status up, as with a Duration of -1.
    auto survived = [&](const char* json, void (StatusEffect::*hook)(Character&)) {
        auto status = Give(Hero(), json, Hero());
        int turns = 0;
        for (; turns < 9; turns++) {
            (status.get()->*hook)(Hero());
            if (status->Duration == 0) break;
        }
        Hero().UpdateStatus();
        Hero().RemoveAllStatusEffects();
        return turns;
    };
    for (auto& each : cases) {
        EXPECT_EQ(survived(each.status, &StatusEffect::OnStartTurn), each.startsOfTurns) << each.status;
        EXPECT_EQ(survived(each.status, &StatusEffect::OnEndTurn), each.endsOfTurns) << each.status;
    }
}

TEST_F(StatusesTest, PoisonAddsUpAndFades) {
    Give(Hero(), R"({"type": "PoisonStatus", "Duration": 2, "poison": 2})", Foe(0));
    auto poison = Give(Hero(), R"({"type": "PoisonStatus", "Duration": 3, "poison": 3})", Foe(0));
    EXPECT_EQ(Held(StatusType::Poison), 1);
    // Poison merges by adding durations, 2 + 3, and the loss at the start of a turn equals the
    // Duration it then has.
    EXPECT_EQ(poison->Duration, 5);
    while (poison->Duration > 0) poison->OnStartTurn(Hero());
    EXPECT_EQ(Health(Hero()), 100 - (5 + 4 + 3 + 2 + 1));
}

TEST_F(StatusesTest, AnAntidoteTakesOnlyPoisonOutOfActions) {
    Give(Hero(), R"({"type": "AntiPoisonStatus", "Duration": 2})", Hero());
    auto action = Hit(1);
    action.debuffs = {Read<StatusEffect>(R"({"type": "PoisonStatus", "Duration": 2, "poison": 2})")->Clone(),
                      Read<StatusEffect>(R"({"type": "WeakenStatus", "Duration": 2})")->Clone()};
    // Both debuffs travel inside one hit; the antidote strikes out the poison and lets the
    // weakness land.
    Strike(Foe(0), Hero(), action);
    EXPECT_EQ(Held(StatusType::Poison), 0);
    EXPECT_EQ(Held(StatusType::Weaken), 1);
}

TEST_F(StatusesTest, FatigueGrowsAndPassesThroughShields) {
    const char* fatigue = R"({"type": "FatigueStatus", "Duration": 1, "FatigueDamage": 1})";
    for (int i = 0; i < 3; i++) Give(Hero(), fatigue, Hero());
    // Three doses of 1 make a loss of 3. The shield could absorb all of it, so 97 shows that
    // fatigue goes straight to health.
    Hero().currentStats->CurrentShield = 10;
    Hero().currentStats->statusEffects.at(0)->OnStartTurn(Hero());
    EXPECT_EQ(Health(Hero()), 97);
}

TEST_F(StatusesTest, FireThatFindsNoCardToSpreadToGrows) {
    const char* burn = R"({"type": "BurnStatus", "Duration": 2, "burnDamage": 2, "itemsToApply": 1,
                           "MegaBurnStatus": "Statuses/MegaBurn"})";
    Give(Hero(), burn, Foe(0)); // one of two cards
    EXPECT_EQ(Marked(StatusType::Burn).size(), 1u);
    Give(Hero(), burn, Foe(0)); // only one is left, which isn't fewer than it needs
    // The definition named in MegaBurnStatus takes over completely: the burn leaves the hero and
    // the first card, and both cards are marked anew.
    EXPECT_EQ(Held(StatusType::Burn), 0);
    EXPECT_EQ(Held(StatusType::MegaBurn), 1);
    EXPECT_TRUE(Marked(StatusType::Burn).empty());
    EXPECT_EQ(Marked(StatusType::MegaBurn).size(), 2u);
}

TEST_F(StatusesTest, AnEnergyOnABurningCardHurtsALittleLater) {
    Battle().ProcessNextTurn();
    auto burn =
        Give(Hero(), R"({"type": "MegaBurnStatus", "Duration": 2, "burnDamage": 3, "itemsToApply": 2})", Foe(0));
    auto* card = Hero().inventory->Items().at(0);
    ASSERT_FALSE(Hero().hand->energies.empty());
    auto* energy = Hero().hand->energies.at(0);
    float before = Health(Hero());
    energy->currentItem = card;
    ASSERT_TRUE(card->AddEnergy(energy, false));
    // The loss is still on its way, so health is unchanged and the turn can't be ended until the
    // half second below has passed.
    EXPECT_FALSE(Hero().CanEndTurn());
    EXPECT_EQ(Health(Hero()), before);
    Run(0.5f);
    EXPECT_EQ(before - Health(Hero()), 3);
    EXPECT_TRUE(Hero().CanEndTurn());
}

TEST_F(StatusesTest, IceBreaksWithTheEnergiesThatItAsksFor) {
    Battle().ProcessNextTurn();
    Hero().Draw(EnergyType::WhiteEnergy, false);
    Hero().Draw(EnergyType::WhiteEnergy, false);
    Give(Hero(), R"({"type": "FreezeStatus", "Duration": 1, "itemsToApply": 2, "BaseFreezeHP": 2})", Foe(0));
    ASSERT_EQ(Marked(StatusType::Freeze).size(), 2u);
    auto* card = Hero().inventory->Items().at(0);
    EXPECT_EQ(card->EnergyMultiplier(), 0);
    // The ice takes 2 energies, as BaseFreezeHP says: the check in the second round shows that one
    // isn't enough. A frozen card has a multiplier of 0, and the thawed one returns to 1.
    for (int i = 0; i < 2; i++) {
        EXPECT_EQ(Marked(StatusType::Freeze).size(), 2u);
        card->AddEnergy(Hero().hand->energies.at(0), false);
    }
    EXPECT_EQ(Marked(StatusType::Freeze).size(), 1u);
    EXPECT_EQ(card->EnergyMultiplier(), 1);
    EXPECT_EQ(Held(StatusType::Freeze), 1);
}

TEST_F(StatusesTest, SlowAndHasteCancelEachOther) {
    Give(Hero(), R"({"type": "SlowStatus", "Duration": 2, "itemsToApply": 2})", Foe(0));
    for (auto* card : Hero().inventory->Items()) EXPECT_EQ(card->EnergyMultiplier(), 0.5f);
    auto haste = Give(Hero(), R"({"type": "HasteStatusEffect", "Duration": 1, "itemsToApply": 1})", Hero());
    ASSERT_EQ(Marked(StatusType::Haste).size(), 1u);
    // Haste replaces the slow mark on its card instead of joining it, so the rate is 2 and not 0.5
    // * 2 = 1.
    ASSERT_EQ(Marked(StatusType::Slow).size(), 1u);
    EXPECT_EQ(Marked(StatusType::Haste)[0]->EnergyMultiplier(), 2);
    haste->OnEndTurn(Hero());
    for (auto* card : Marked(StatusType::Haste)) EXPECT_EQ(card->EnergyMultiplier(), 1);
}

TEST_F(StatusesTest, ALockedCardIsFreeWhenTheStatusEndsOrIsWashedOff) {
    const char* stun = R"({"type": "StunStatus", "Duration": 1, "isDebuff": true, "itemsToApply": 1})";
    auto locked = [&] { return std::ranges::count_if(Hero().inventory->Items(), &Item::Exhausted); };
    Give(Hero(), stun, Foe(0));
    EXPECT_EQ(locked(), 1);
    // The stun is the one status held, so the random pick has to fall on it.
    Hero().RemoveRandomDebuff();
    EXPECT_EQ(locked(), 0);
    Give(Hero(), stun, Foe(0))->OnEndTurn(Hero());
    Hero().UpdateStatus();
    EXPECT_EQ(locked(), 0);

    // A card that two of them lock is not free with the first.
    Give(Hero(), stun, Foe(0));
    Give(Hero(), R"({"type": "PetrifyStatus", "Duration": 1})", Hero())->OnEndTurn(Hero());
    Hero().UpdateStatus();
    // Petrify has run out but the stun has not, so the stunned card stays locked.
    EXPECT_EQ(locked(), 1);
}

TEST_F(StatusesTest, WhoWasDizzyAltogetherKeepsAClearHead) {
    const char* stun =
        R"({"type": "StunStatus", "Duration": 1, "itemsToApply": 3, "antiStunStatus": "Statuses/AntiStun"})";
    // Three locks are asked for and the hero has two cards, so both are locked. When this stun
    // ends, the definition in antiStunStatus goes to the hero and keeps the next stun from being
    // taken on.
    auto dizzy = Give(Hero(), stun, Foe(0));
    for (auto* card : Hero().inventory->Items()) EXPECT_TRUE(card->Exhausted());
    dizzy->OnEndTurn(Hero());
    for (auto* card : Hero().inventory->Items()) EXPECT_FALSE(card->Exhausted());
    EXPECT_EQ(Held(StatusType::AntiStun), 1);
    Give(Hero(), stun, Foe(0));
    EXPECT_EQ(Held(StatusType::Stun), 0);
}

TEST_F(StatusesTest, ThornsAnswerOnlyWhoseTurnItIs) {
    Give(Hero(), R"({"type": "ThornStatus", "Duration": 1, "totalThorns": 2})", Hero());
    Strike(Foe(0), Hero(), Hit(1));
    EXPECT_EQ(Health(Foe(0)), 100);
    // The same hit cost the foe nothing before; with its turn flagged as current, the thorns
    // answer with 2.
    Foe(0).isCurrentTurn = true;
    Strike(Foe(0), Hero(), Hit(1));
    EXPECT_EQ(Health(Foe(0)), 98);
}

TEST_F(StatusesTest, AnyHitRevealsWhoIsHidden) {
    // Two helpings merge into one status, and a single hit removes it whole.
    for (int times : {1, 2}) {
        for (int i = 0; i < times; i++) Give(Hero(), R"({"type": "CamouflageStatus", "Duration": 1})", Hero());
        EXPECT_EQ(Held(StatusType::Camouflage), 1);
        Strike(Foe(0), Hero(), Hit(1));
        EXPECT_EQ(Held(StatusType::Camouflage), 0) << times;
    }
}

TEST_F(StatusesTest, EveryoneCountsTheirOwnCopy) {
    auto shared = Read<StatusEffect>(R"({"type": "WeakenStatus", "Duration": 3})")->Clone();
    // One object is given to both sides. A turn counted on the hero's status must reach neither
    // the foe's nor the source, so both stay at 3.
    Hero().ApplyStatusEffect({shared}, &Foe(0));
    Foe(0).ApplyStatusEffect({shared}, &Foe(0));
    Hero().currentStats->statusEffects.at(0)->OnEndTurn(Hero());
    EXPECT_EQ(Foe(0).currentStats->statusEffects.at(0)->Duration, 3);
    EXPECT_EQ(shared->Duration, 3);
}

TEST_F(StatusesTest, EnergiesInAnItemMultiplyItsStatuses) {
    auto status = Read<StatusEffect>(R"({"type": "BurnStatus", "EfficiencyMultiplier": 1})")->Clone();
    // Halves go to the even neighbour: 0.5 gives 0, while 1.5 and 2.5 both give 2. The value is
    // set anew by a call, not added to, or the last round would give 4.
    for (auto [effectiveness, increase] : std::vector<std::pair<float, int>>{{0.5f, 0}, {1.5f, 2}, {2.5f, 2}}) {
        status->ApplyEnergyEfficiencyMultiplier(1, effectiveness, 0, 0, 0);
        EXPECT_EQ(status->extraInfluence, increase);
    }
    status->ApplyEnergyEfficiencyMultiplier(1, 1, 1, 1, 1);
    // The last four arguments add up; with the first one the sum would be 5.
    EXPECT_EQ(status->extraInfluence, 4);
}

// ---- Guards

namespace {
// Derives from PerksTest directly, because StatusesTest sets up a battle with a single foe.
class GuardsTest : public PerksTest {};
} // namespace

TEST_F(GuardsTest, ShareTheHitsMeantForTheFirstInLine) {
    SetUpBattle({"MossSnail", "MossSnail", "MossSnail"});
    for (size_t i = 0; i < 3; i++) Strengthen(Foe(i), 100);
    const char* guarding = R"({"type": "GuardingStatus", "Duration": 2, "guardingStatusEffect": "Statuses/Guarded"})";
    Give(Foe(1), guarding, Foe(1));
    Give(Foe(2), guarding, Foe(2));

    // A hit of 500 exceeds the first foe's 100 health, yet the guards would take it, so the
    // forecast is no. It must not change the guards, whose health is counted from 100 below.
    EXPECT_FALSE(Foe(0).WouldDieIfDamageTaken(Hero().Prepared(Hit(500)))); // thinking hurts nobody
    EXPECT_EQ(Strike(Hero(), Foe(0), Hit(5)), 0);
    EXPECT_EQ(Health(Foe(1)), 98); // half of 5 is 2.5
    EXPECT_EQ(Health(Foe(2)), 98);

    // With this guard dead, the other takes the whole 5: 98 - 5 = 93.
    Foe(1).CalculateAndApplyDamage(500, Element::normal, false, true, false);
    Strike(Hero(), Foe(0), Hit(5));
    EXPECT_EQ(Health(Foe(2)), 93);

    // Both turns of the guard's Duration are used up and the status is dropped, so the hit reaches
    // the first foe in full.
    for (int turn = 0; turn < 2; turn++) Foe(2).currentStats->statusEffects.at(0)->OnEndTurn(Foe(2));
    Foe(2).UpdateStatus();
    EXPECT_EQ(Strike(Hero(), Foe(0), Hit(5)), 5);
}
