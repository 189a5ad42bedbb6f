/*
 * Plays each curse in a battle and compares the numbers it causes with those in its description,
 * in the same order. The curse is given to the hero before the battle begins; then its type picks
 * the experiment that measures it. A type without an experiment yields no numbers, which fits only
 * a description that has none.
 */
#include <cctype>

#include "perks/modifiers/modifier.h"
#include "perks/promises_fixture.h"

namespace {

class CursePromises : public PromisesTest, public testing::WithParamInterface<std::string> {
protected:
    static float Shield(Character& who) { return who.currentStats->CurrentShield; }
    // Starts the foe at half of the usual 100,000, so there is room to heal, and returns only the
    // gain.
    float FoeHealed(Character& foe, const std::function<void()>& act) {
        Health(foe) = 50'000;
        act();
        return Health(foe) - 50'000;
    }

    Numbers Play(ModifierType type) {
        using enum ModifierType;
        using enum Element;
        using PowerUp = BattlePowerUp;
        auto& foe = Foe(0);
        switch (type) {
        case ENEMY_EXPLOTION_ON_KILL:
            return {Lost(Hero(), [&] { foe.CalculateAndApplyDamage(1e6f, normal, false, true, false); })};
        case ENEMY_DAMAGE_PERCENT: return {Suffer(100, fire) - 100};
        case ENEMY_REDUCE_DAMAGE: {
            // The second number is added only if the foe also has more health: 120,000 gives 120 -
            // 100 = 20, while 100,000 gives 0 and is left out.
            Numbers less{100 - Deal(100)};
            float fatter = foe.currentStats->MaxHP() / 1000 - 100; // the strongest one
            if (fatter > 0) less.push_back(fatter);
            return less;
        }
        case ENEMY_NORMAL_RESISTANCE: return {100 - Deal(100)};
        case ENEMY_ELEMENTAL_RESISTANCE: return {100 - Deal(100, ice)};
        case ENEMY_ENERGIES: return {float(foe.currentStats->EnergyDraw() - foe.currentStats->BaseEnergyDraw)};
        case PLAYER_FATIGUE_ON_START_TURN: return TurnsUntil(StatusType::Fatigue);
        case PLAYER_BURNING_ITEMS: return TurnsUntil(StatusType::Burn);
        case ENEMY_MAX_HP_PERCENT: return {foe.currentStats->MaxHP() / 1000 - 100};
        case ENEMY_SHIELD_ON_END_TURN: {
            float before = Shield(foe);
            Moment(foe, &PowerUp::OnEndTurn, foe);
            return {Shield(foe) - before};
        }
        case ENEMY_REGEN: return {FoeHealed(foe, [&] { Moment(foe, &PowerUp::OnStartTurn, foe); }) / 1000};
        case ENEMY_LIFE_STEAL: return {FoeHealed(foe, [&] { Suffer(100); })};
        case ENEMY_BERSERKER: {
            Health(foe) = 50'000;
            Moment(foe, &PowerUp::OnStartTurn, foe);
            // The 50 is the share of health set above, 50,000 of 100,000; only the extra damage is
            // measured.
            return {50, Suffer(100) - 100};
        }
        case ENEMY_LAST_STAND: {
            foe.CalculateAndApplyDamage(1e6f, normal, false, true, false);
            // A blow of a million must leave exactly 1 health; the shield gained then is the
            // promised number.
            EXPECT_EQ(Health(foe), 1);
            return {Shield(foe)};
        }
        case ENEMY_ENRAGE_ON_HIT: {
            float hits = TimesUntilHeld(foe, StatusType::Strength, [&] { Deal(1); });
            return {hits, Count(Held(foe, StatusType::Strength))};
        }
        case ENEMY_CHARGE_ENERIES_ATTACK: {
            float loss = 0;
            auto* card = foe.inventory->Items().at(0);
            auto use = [&] { foe.OnEnergyUsed(card, EnergyType::RedEnergy, 1), Run(0.1f); };
            // Repeats the use of energy until the hero loses health. Each use overwrites the loss,
            // so the last one, which stopped the count, is returned.
            float energies = Times([&] { loss = Lost(Hero(), use); }, [&] { return loss; });
            return {energies, loss};
        }
        default: return {};
        }
    }

private:
    Numbers TurnsUntil(StatusType type) { // the first one has begun
        auto next = [&] { Moment(Hero(), &BattlePowerUp::OnPostStartTurn, Hero()); };
        // Adds the turn that had begun before counting: two more turn starts make 3.
        return {1 + TimesUntilHeld(Hero(), type, next), 1};
    }
};

} // namespace

TEST_P(CursePromises, AreKept) {
    auto curse = Definitions::Find<Modifier>("Modifiers/" + GetParam());
    Begin([&](PlayerState& hero) {
        hero.AllModifiers = {curse};
        hero.baseStats.AddTemporalPerks(hero.GetPlayerPerksModifiers());
    });
    for (auto* who : std::initializer_list<Character*>{&Foe(0), &Hero()})
        for (auto& powerUp : who->battlePowerups) {
            // An effect whose count begins with a digit needs an icon to show it on.
            bool counts = std::isdigit(powerUp->IconCount()[0]);
            EXPECT_TRUE(powerUp->icon || !counts) << "nobody sees what it counts";
        }
    EXPECT_EQ(Play(curse->modifierType), NumbersIn(curse->Description())) << curse->Description();
}
// The asset names become test names, so they may hold only letters, digits and underscores; a new
// battle curse is tested without a change here.
INSTANTIATE_TEST_SUITE_P(All, CursePromises, testing::ValuesIn(NamesIn<BattleModifier>("Modifiers")),
                         [](auto& test) { return test.param; });
