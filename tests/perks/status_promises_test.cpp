// Statuses, by what their icons tell.
#include "battle/energy/energy.h"
#include "classes/paladin_skill.h"
#include "perks/promises_fixture.h"
#include "perks/statuses/card_status.h"

namespace {

// The parameter names a definition under "Statuses/". Play acts out what the tooltip claims and
// returns what it measured, in the order in which the tooltip tells it, because AreKept compares
// the two lists in order: a right number in the wrong place fails too.
class StatusPromises : public PromisesTest, public testing::WithParamInterface<std::string> {
protected:
    // Where turns are told they come last, since counting them runs the status down to a Duration
    // of 0. Braced lists are evaluated from left to right, so {extra, turns()} keeps that order as
    // well.
    Numbers Play(StatusEffect& status) {
        using Kind = StatusType;
        using enum Element;
        auto sing = [&] { Status(Hero(), GetParam().c_str(), Hero()); }; // once more
        auto turns = [&] {
            auto& held = *Held(Hero(), status.StatusType()); // a song is sung anew
            auto turn = [&] { held.OnStartTurn(Hero()), held.OnEndTurn(Hero()); };
            return Times(turn, [&] { return held.Duration == 0; });
        };
        switch (status.StatusType()) {
        case Kind::Burn:
        case Kind::MegaBurn: {
            auto cards = Hero().inventory->Items();
            auto burning =
                std::find_if(cards.begin(), cards.end(), [](auto* card) { return !card->statusEffects.empty(); });
            auto* energy = Hero().hand->energies.at(0);
            energy->currentItem = *burning;
            // The burn hurts with a delay, so the half second has to run inside the measured
            // lambda, or the loss would be missed.
            float loss = Lost(Hero(), [&] { (*burning)->AddEnergy(energy, false), Run(0.5f); });
            return {loss, turns()};
        }
        case Kind::Freeze: {
            auto cards = Hero().inventory->Items();
            auto& card = **std::ranges::find_if(cards, [](auto* each) { return !each->statusEffects.empty(); });
            auto heat = [&] {
                auto* energy = Hero().hand->energies.at(0);
                energy->currentItem = &card;
                card.AddEnergy(energy, false);
                Run(0.5f);
            };
            return {Times(heat, [&] { return card.statusEffects.empty(); })};
        }
        case Kind::Poison: {
            auto hurt = [&] { return Lost(Hero(), [&] { status.OnStartTurn(Hero()); }); };
            float first = hurt();
            // The second number is how much the poison fades in a turn: losses of 5 and then 4
            // give {5, 1}.
            return {first, first - hurt()};
        }
        case Kind::Dodge: {
            auto hurt = [&] {
                auto action = Hit(1);
                action.user = &Foe(0);
                return Lost(Hero(), [&] { Hero().ApplyAction(Foe(0).inventory->Items().at(0), action); });
            };
            // The foe strikes until a hit costs health, and that last hit is no dodge, hence the
            // minus one: two dodges and a third hit that lands give 2.
            return {Times([] {}, hurt) - 1};
        }
        case Kind::Bleeding: {
            float extra = Suffer(100) - 100;
            return {extra, turns()};
        }
        case Kind::HealRegen: {
            float heal = Healed([&] { status.OnStartTurn(Hero()); });
            // Measuring the heal has already used up one turn, so it is added back: of 3 turns, 2
            // are left to count.
            return {heal, 1 + turns()};
        }
        case Kind::Weaken: {
            float extra = Suffer(100) - 100;
            float less = 100 - Healed([&] { Hero().Heal(100); });
            return {extra, less, turns()};
        }
        case Kind::Slow:
        case Kind::Haste:
        case Kind::AntiStun:
        case Kind::AntiPoison:
        case Kind::Petrify: return {turns()};
        case Kind::Thorn: Foe(0).isCurrentTurn = true; return {Lost(Foe(0), [&] { Suffer(1); })};
        case Kind::Camouflage:
        case Kind::Strength:
        case Kind::MamothAttackStance: return {Extra()};
        case Kind::MamothDefenceStance: {
            float less = 100 - Suffer(100);
            status.OnItemEnqueued(Hero(), Card());
            // The tooltip speaks of shield for one energy: 6 shield for a card that costs 2
            // energies gives 3. The hit is measured before the card is enqueued, so this shield
            // takes nothing off it.
            return {less, Hero().currentStats->CurrentShield / float(Card().currentCost.size())};
        }
        case Kind::Fatigue: return {Lost(Hero(), [&] { status.OnStartTurn(Hero()); })};
        case Kind::BardSongOfValor: {
            Hero().RemoveAllStatusEffects();
            float damage = Lost(Foe(1), sing);
            return {damage, Extra(), turns()};
        }
        case Kind::BardHealingMelody: {
            Hero().RemoveAllStatusEffects();
            for (auto* debuff : {"Poison_1", "Slow_1", "Leak_1"}) Status(Hero(), debuff, Foe(0));
            float heal = Healed(sing);
            // Four is the three debuffs and the song itself: if 2 statuses are left, the song took
            // 2 away.
            float removed = 4 - float(Hero().currentStats->statusEffects.size());
            float more = Healed([&] { Hero().Heal(100); }) - 100;
            return {heal, removed, more, turns()};
        }
        case Kind::BardSerenadeOfPeace: {
            Hero().RemoveAllStatusEffects();
            for (auto* buff : {"Strength", "Thorn_1", "Regen_1"}) Status(Foe(1), buff, Foe(1));
            sing();
            float removed = 3 - float(Foe(1).currentStats->statusEffects.size());
            Numbers kept{std::max(1.f, Count(Held(Hero(), Kind::Dodge)))}; // one isn't counted
            if (float drawn = Drawn([&] { status.OnStartTurn(Hero()); })) kept.push_back(drawn);
            kept.push_back(removed);
            kept.push_back(turns());
            return kept;
        }
        case Kind::BardSymphonyOfTheElements: return {Count(Held(Foe(1), Kind::Poison)), Extra(thunder), turns()};
        case Kind::BardHarmonyOfProtection: {
            float shield = Hero().currentStats->CurrentShield;
            Hero().RemoveShield();
            return {shield, 100 - Suffer(100), turns()};
        }
        case Kind::BardVampireBallad: {
            float leak = Count(Held(Foe(1), Kind::Bleeding)), damage = 0;
            // Bleeding makes hits stronger, so it is cleared from this foe before the bonus damage
            // is measured.
            Foe(0).RemoveAllStatusEffects();
            float heal = Healed([&] { damage = Deal(100); });
            return {leak, damage - 100, std::round(heal / damage * 100), turns()};
        }
        case Kind::BardFrenziedRhythm: {
            std::vector<float> kept{float(Marked(Hero(), Kind::Haste)), float(Marked(Foe(0), Kind::Slow))};
            if (float drawn = Drawn([&] { status.OnStartTurn(Hero()); })) kept.push_back(drawn); // none isn't told
            kept.push_back(turns());
            return kept;
        }
        // A kind without a case yields no numbers, so its test passes just when the tooltip has
        // none; a new status that tells a number needs a case here.
        default: return {};
        }
    }
};

} // namespace

TEST_P(StatusPromises, AreKept) {
    Begin([](PlayerState&) {});
    Status(Hero(), GetParam().c_str(), Hero());
    auto kind = Definitions::Find<StatusEffect>("Statuses/" + GetParam())->StatusType();
    // Shared ownership keeps the status alive when Play removes it from the hero: the songs still
    // use this object afterwards.
    auto status = Held(Hero(), kind)->shared_from_this();
    if (dynamic_cast<EnergyRateStatus*>(status.get())) {
        EXPECT_EQ(Numbers({float(Marked(Hero(), kind))}), NumbersIn(status->Description())) << "cards that it marks";
    }
    // The text is taken before Play, which changes the status that it describes.
    auto tooltip = status->Tooltip();
    EXPECT_EQ(Play(*status), NumbersIn(tooltip)) << tooltip;
}
INSTANTIATE_TEST_SUITE_P(All, StatusPromises, testing::ValuesIn(NamesIn<StatusEffect>("Statuses")),
                         [](auto& test) { return test.param; });

// The list of its levels, each with its own number in front.
TEST_F(PromisesTest, TheBlessingKeepsWhatEachLevelSays) {
    auto skill = Definitions::Find<PaladinSkill>("Skills/Blessing_2");
    Begin([](PlayerState&) {});
    for (int level = 1; level <= skill->MaxLevel(); level++) {
        // Nothing is removed between the rounds: one more Blessing on top of those held brings the
        // next level, so the levels have to come in order.
        Status(Hero(), "Blessing", Hero());
        auto blessing = Held(Hero(), StatusType::PaladinBlessing)->shared_from_this();
        bool twice = level == 6 || level == 7; // it says so in words
        auto text = skill->LevelExplanation(level).Text();
        float done = 0;
        // The five effects repeat, so levels 1 and 6 both heal, and level 5 falls under 0 and
        // draws.
        switch (level % 5) {
        case 1: done = Healed([&] { blessing->OnStartTurn(Hero()); }); break;
        case 2: done = Lost(Foe(1), [&] { blessing->OnEndTurn(Hero()), Run(1); }); break;
        case 3: done = 100 - Suffer(100); break;
        case 4: done = Extra(); break;
        case 0: done = Drawn([&] { blessing->OnStartTurn(Hero()); }); break;
        }
        // At levels 6 and 7 the text gives one portion, so a measured 20 has to match a written
        // 10.
        EXPECT_EQ(Numbers({float(level), twice ? done / 2 : done}), NumbersIn(text)) << text;
    }
}
