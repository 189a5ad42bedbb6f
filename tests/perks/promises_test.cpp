// Perks, curses and statuses do what their texts say: each is played in a battle without pictures, and the
// numbers that come out are those that players read, in their order.
#include "battle/energy/energy.h"
#include "battle/energy/hand.h"
#include "battle/flow/encounter_data.h"
#include "battle/flow/enemy_battle_manager.h"
#include "engine/assets.h"
#include "items/item_scriptable.h"
#include "perks/modifiers/modifier.h"
#include "perks/perks_fixture.h"
#include "perks/powerups/perk.h"
#include "perks/statuses/bleeding_status.h"
#include "perks/statuses/freeze_status.h"
#include "perks/statuses/poison_status.h"

namespace {

using Numbers = std::vector<float>;

// Takes the numbers out of a text in order. A number has to start with a digit, so a sign is
// dropped and "-20%" gives 20, while "0.5" stays one number. The jump by length plus the step of
// the loop also passes the character behind the number, at which stof has already stopped. A text
// without digits gives an empty list, and the promises that return Numbers{} rely on that.
Numbers NumbersIn(const std::string& text) {
    Numbers numbers;
    for (size_t i = 0; i < text.size(); i++) {
        if (!std::isdigit(text[i])) continue;
        size_t length = 0;
        numbers.push_back(std::stof(text.substr(i), &length));
        i += length;
    }
    return numbers;
}

// The hero has 1000 health and hits for 100, so that a point of either is a tenth of a percent, or one.
class PromisesTest : public PerksTest {
protected:
    // prepare gets the hero before enemies are met and the battle is built, so perks and curses
    // are in place when the first turn begins. Health is raised before that, so prepare works on a
    // base of 1000.
    void Begin(const std::function<void(PlayerState&)>& prepare) {
        auto hero = MakeHero({knife, lid, knife, sugarCube});
        hero->baseStats.BaseMaxHp = hero->baseStats.CurrentHP = 1000;
        prepare(*hero);
        // Meet takes only names, so the run that enemies ask for their curses must be reachable
        // through Game() beforehand.
        Game().playerState = hero;
        auto encounter = [&] {
            // The map lives only as long as this lambda and is gone before SetUpBattle builds the
            // battle.
            LiveScene map(LiveScene::Kind::Map); // where enemies ask the run for their curses
            return Meet({"TeddyBaron", "Dummy"});
        }();
        SetUpBattle(hero, encounter);
        for (size_t i : {0u, 1u}) {
            auto& stats = *Foe(i).currentStats;
            // Elements that a foe is weak or strong to would bend the numbers. With 100'000 health
            // a hit of some hundreds does not end it, and 1000 points are one percent.
            stats.weakElements = stats.strongElements = {};
            stats.CurrentHP = stats.BaseMaxHp = 100'000;
        }
        Battle().Begin();
        Hero().SetTarget(&Foe(0));
    }

    // ---- What one can do

    float Deal(float damage, Element element = Element::normal) { return Strike(Hero(), Foe(0), Hit(damage, element)); }
    float Suffer(float damage, Element element = Element::normal) {
        return Strike(Foe(0), Hero(), Hit(damage, element));
    }
    float Extra(Element element = Element::normal) { return Deal(100, element) - 100; } // percent
    std::shared_ptr<StatusEffect> Status(Character& to, const char* name, Character& from) {
        to.ApplyStatusEffect({Definitions::Find<StatusEffect>("Statuses/" + std::string(name))->Clone()}, &from);
        return to.currentStats->statusEffects.empty() ? nullptr : to.currentStats->statusEffects.back();
    }
    void HitWith(const char* status, Element element) {
        auto action = Hit(1, element);
        // Here the status travels in the action, so perks that change what a hit brings along get
        // to see it; Status() goes around them.
        action.debuffs = {Definitions::Find<StatusEffect>("Statuses/" + std::string(status))->Clone()};
        Strike(Hero(), Foe(0), action);
    }
    // A moment of the power-ups of one side.
    template <class... Args, class... Given>
    void Moment(Character& of, void (BattlePowerUp::*hook)(Args...), Given&&... arguments) {
        // Loops over a copy, since a hook may add or remove power-ups of the same character, and
        // the copied pointers keep each one alive until it returns. The arguments go on as plain
        // lvalues: forwarding them would let the first hook take what the next still needs.
        for (auto& powerUp : std::vector(of.battlePowerups)) (powerUp.get()->*hook)(arguments...);
    }
    void Moment(void (BattlePowerUp::*hook)(Character&)) { Moment(Hero(), hook, Hero()); }
    Item& Card(size_t index = 0) { return *Hero().inventory->Items().at(index); }
    void QueueCard() { Moment(Hero(), &BattlePowerUp::OnItemEnqueued, Card(), Hero()); }
    void UseCard() {
        Moment(Hero(), &BattlePowerUp::OnItemUse, Card(), Hero());
        // Lets time pass, so that effects which land later than the hook are counted too.
        Run(1);
    }
    void UseEnergy(Item& card) {
        Hero().OnEnergyUsed(&card, EnergyType::RedEnergy, 1);
        Run(0.5f);
    }

    // ---- What comes of it

    static StatusEffect* Held(Character& by, StatusType type) {
        // Gives the first status of the type. The list keeps ownership, so the pointer is good
        // only as long as something still holds the status.
        for (auto& status : by.currentStats->statusEffects)
            if (status->StatusType() == type) return status.get();
        return nullptr;
    }
    static float Count(StatusEffect* status) {
        // Reads the number that the player sees on the icon. No status, or an icon without a
        // number, counts as 0.
        auto numbers = NumbersIn(status ? status->IconCount() : "");
        return numbers.empty() ? 0 : numbers.front();
    }
    static int Marked(Character& who, StatusType type) {
        auto cards = who.inventory->Items();
        return int(std::count_if(cards.begin(), cards.end(), [&](auto* card) {
            auto& statuses = card->statusEffects;
            return std::any_of(statuses.begin(), statuses.end(),
                               [&](auto& each) { return each->StatusType() == type; });
        }));
    }
    template <class Do> float Healed(Do act) {
        // Half of 1000 leaves room to heal before the maximum cuts it off. The health stays
        // changed afterwards, which later steps have to allow for.
        Health(Hero()) = 500;
        act();
        return Health(Hero()) - 500;
    }
    template <class Do> float Lost(Character& who, Do act) {
        float before = Health(who);
        act();
        return before - Health(who);
    }
    template <class Do> float Drawn(Do act) {
        int before = Hero().hand->cardsInHand();
        act();
        return float(Hero().hand->cardsInHand() - before);
    }
    float DrawnMore() { return float(Hero().hand->cardsInHand() - 3); } // than other heroes, in the first turn
    // How often one does it until that is true.
    template <class Do, class Until> static float Times(Do act, Until done) {
        // Acts first and asks then, so the least count is 1 even if the condition held before.
        // After 49 tries it gives up with 0, so a promise that does not come true fails the
        // comparison instead of hanging.
        for (int times = 1; times < 50; times++) {
            act();
            if (done()) return float(times);
        }
        return 0;
    }
    float TimesUntilHeld(Character& who, StatusType type, const std::function<void()>& act) {
        return Times(act, [&] { return Held(who, type); });
    }
};

// ---- Perks

class PerkPromisesTest : public PromisesTest {
protected:
    float ColoursAdded(EnergyType colour) {
        auto& deck = Hero().currentStats->EnergyDeckStored;
        // The 3 taken off for each colour but green is what a deck holds without a perk, so the
        // result is what the perk added. WhiteWash adds the 3 back, since its text gives the whole
        // count.
        return float(std::count(deck.begin(), deck.end(), colour)) - (colour == EnergyType::GreenEnergy ? 0 : 3);
    }
    float ExtraHealth() { return Hero().currentStats->MaxHP() - 1000; }

    // Maps the name of a perk to a function that plays it and returns the numbers of its text in
    // their order. Nothing is played until an entry is called, so building the map leaves the
    // battle alone. The functions capture this and must not outlive the test. What a text promises
    // without a number is checked by an EXPECT inside, and if it has no number at all the list
    // stays empty.
    std::map<std::string, std::function<Numbers()>> Promises() {
        using enum Element;
        using enum EnergyType;
        using Kind = StatusType;
        using PowerUp = BattlePowerUp;
        return {
            {"SecondHelping", [&] { return Numbers{ExtraHealth()}; }},
            {"ThickSkin", [&] { return Numbers{ExtraHealth() / 10}; }},
            {"ExtraCup", [&] { return Numbers{DrawnMore()}; }},
            {"RedDye", [&] { return Numbers{ColoursAdded(RedEnergy), ExtraHealth()}; }},
            {"GreenDye", [&] { return Numbers{ColoursAdded(GreenEnergy), ExtraHealth()}; }},
            {"BlueDye", [&] { return Numbers{ColoursAdded(BlueEnergy), ExtraHealth()}; }},
            {"WhiteWash", [&] { return Numbers{ColoursAdded(WhiteEnergy) + 3}; }},
            {"GoodCompany", [&] { return Numbers{float(Hero().currentStats->MaxAlliesCount()), ExtraHealth()}; }},

            {"HotTemper",
             [&] {
                 float extra = Extra(fire);
                 HitWith("Burn_1", fire);
                 // Burn_1 marks one card by itself, so only the cards beyond that are the perk's.
                 return Numbers{extra, float(Marked(Foe(0), Kind::Burn) - 1)};
             }},
            {"FlashPoint",
             [&] {
                 Status(Foe(0), "Poison_5", Hero());
                 EXPECT_EQ(Lost(Foe(0), [&] { Status(Foe(0), "Burn_1", Hero()); }), 5);
                 return Numbers{};
             }},
            {"WarmFeet",
             [&] {
                 auto burn = Status(Foe(0), "Burn_1", Hero());
                 Moment(&PowerUp::OnEndTurn);
                 return Numbers{Healed([&] { Foe(0).TakeDamageByStatusEffect(*burn, 1, fire, false, false); })};
             }},
            {"HotHurry",
             [&] {
                 Status(Hero(), "Haste_2", Hero());
                 auto cards = Hero().inventory->Items();
                 auto hasted =
                     std::find_if(cards.begin(), cards.end(), [](auto* card) { return !card->statusEffects.empty(); });
                 // Which card Haste marks is not known here, so the first card with any status is
                 // looked up and two energies go into that one.
                 return Numbers{Lost(Foe(0), [&] { UseEnergy(**hasted), UseEnergy(**hasted); })};
             }},
            {"MatchMaker", [&] { return Numbers{TimesUntilHeld(Foe(0), Kind::Burn, [&] { Deal(1); })}; }},

            {"ColdHands",
             [&] {
                 float extra = Extra(ice);
                 HitWith("Freeze_1", ice);
                 auto* freeze = dynamic_cast<FreezeStatus*>(Held(Foe(0), Kind::Freeze));
                 // Freeze_1 brings 1 by itself, so the rest is the perk's. Without a freeze the
                 // answer is 0, and the comparison fails.
                 return Numbers{extra, freeze ? float(freeze->BaseFreezeHP - 1) : 0};
             }},
            {"Splinters",
             [&] {
                 Moment(&PowerUp::OnEndTurn);
                 auto* card = Foe(0).inventory->Items().at(0);
                 card->OnItemFreezeBroke.Raise(card);
                 return Numbers{Count(Held(Foe(0), Kind::Bleeding))};
             }},
            {"ColdWelcome",
             [&] { return Numbers{float(Marked(Foe(0), Kind::Freeze) + Marked(Foe(1), Kind::Freeze))}; }},
            {"FrostBite", [&] { return Numbers{TimesUntilHeld(Foe(0), Kind::Freeze, [&] { Deal(1); })}; }},

            {"DeepRoots",
             [&] {
                 float extra = Extra(earth);
                 auto poison = Status(Foe(0), "Poison_3", Hero());
                 Moment(&PowerUp::OnEndTurn);
                 // The end of the hero's turn is heard before the start of the foe's, as in a
                 // round. Poison_3 counts 3 by itself; what the icon shows beyond that after its
                 // tick is the growth.
                 poison->OnStartTurn(Foe(0));
                 return Numbers{extra, Count(poison.get()) - 3};
             }},
            {"AcquiredTaste",
             [&] {
                 auto poison = Status(Foe(0), "Poison_5", Hero());
                 // With the poison set to 8, its next tick heals 4, which is half.
                 static_cast<PoisonStatus&>(*poison).poison = 8;
                 Moment(&PowerUp::OnEndTurn);
                 EXPECT_EQ(Healed([&] { poison->OnStartTurn(Foe(0)); }), 4);
                 return Numbers{};
             }},
            {"SoupBones",
             [&] {
                 // One act, two measures: the inner Lost checks the 2 that the foe loses by being
                 // slowed, the outer Healed reports what the hero gains.
                 return Numbers{Healed([&] { EXPECT_EQ(Lost(Foe(0), [&] { Status(Foe(0), "Slow_1", Hero()); }), 2); })};
             }},
            {"Stampede",
             [&] {
                 float loss = 0;
                 // Watches Foe(1), whom the hero does not face, so a loss shows that the blow
                 // reaches others than the target. Times stops at the first loss, and the lambda
                 // leaves that loss behind for the second number.
                 float energies = Times([&] { loss = Lost(Foe(1), [&] { UseEnergy(Card()); }); }, [&] { return loss; });
                 return Numbers{energies, loss};
             }},
            {"BadBreath", [&] { return Numbers{Count(Held(Foe(1), Kind::Poison))}; }},

            {"Breeze",
             [&] {
                 float loss = 0;
                 float heal = Healed([&] { loss = Deal(100, thunder); });
                 // Heal as a percentage of the damage really dealt, bonus included: with 110 dealt
                 // and 11 healed the answer is 10. Rounding removes the small error of healing in
                 // whole points.
                 return Numbers{loss - 100, std::round(heal / loss * 100)};
             }},
            {"StaticSnack", [&] { return Numbers{Healed([&] { Deal(100, thunder); })}; }},
            {"OneTrack",
             [&] {
                 float extra = 0;
                 float hits = Times([&] { extra = Extra(fire); }, [&] { return extra; });
                 return Numbers{hits, extra};
             }},
            {"Kaleidoscope",
             [&] {
                 float first = Extra(fire), last = 0;
                 // first is the bonus after one element, last what six hits in a row with changing
                 // elements have built up.
                 for (auto element : {ice, earth, thunder, fire, ice}) last = Extra(element);
                 return Numbers{first, last};
             }},

            {"DoubleDrip",
             [&] {
                 HitWith("Leak_1", normal);
                 EXPECT_EQ(Count(Held(Foe(0), Kind::Bleeding)), 2);
                 Moment(&PowerUp::OnEndTurn);
                 auto* card = Foe(0).inventory->Items().at(0);
                 // The leak costs health when a card is queued, so that event is raised by hand: 2
                 // health, the doubled amount.
                 EXPECT_EQ(Lost(Foe(0), [&] { Foe(0).OnItemEnqueued.Raise(card); }), 2);
                 return Numbers{};
             }},
            {"MopUp",
             [&] {
                 Status(Foe(0), "Leak_3", Hero());
                 Moment(&PowerUp::OnStartTurn);
                 EXPECT_EQ(Healed([&] { Deal(1); }), 3);
                 return Numbers{};
             }},
            {"SharpEdge",
             [&] {
                 float hits = TimesUntilHeld(Foe(0), Kind::Bleeding, [&] { Deal(1); });
                 return Numbers{hits, Count(Held(Foe(0), Kind::Bleeding))};
             }},

            {"Armored",
             [&] {
                 Hero().UpdateShield(500, 1);
                 NextTurn();
                 // Only a bound, as the text gives no number: of 500 shield, more than 300 must
                 // outlast the turn.
                 EXPECT_GT(Hero().currentStats->CurrentShield, 300);
                 return Numbers{};
             }},
            {"AegisBloom",
             [&] {
                 float shield = TimesUntilHeld(Hero(), Kind::HealRegen, [&] { Hero().UpdateShield(1, 1); });
                 auto* regrowth = Held(Hero(), Kind::HealRegen);
                 float before = Hero().currentStats->CurrentShield;
                 float heal = Healed([&] { regrowth->OnStartTurn(Hero()); });
                 // The regrowth gives as much shield as health; before is read ahead of the heal
                 // because the heal raises it.
                 EXPECT_EQ(Hero().currentStats->CurrentShield - before, heal);
                 return Numbers{shield, heal};
             }},
            {"BusyShell",
             [&] {
                 UseCard();
                 return Numbers{Hero().currentStats->CurrentShield / float(Card().currentCost.size())};
             }},
            {"LidToss",
             [&] {
                 Hero().UpdateShield(100, 1);
                 return Numbers{Lost(Foe(0), [&] { Moment(&PowerUp::OnEndTurn), Run(1); })};
             }},
            {"InnerGlow",
             [&] {
                 Hero().UpdateShield(100, 1);
                 return Numbers{Healed([&] { Moment(&PowerUp::OnEndTurn); })};
             }},
            {"Crust",
             [&] {
                 float shield = Hero().currentStats->CurrentShield;
                 Moment(&PowerUp::OnEndTurn);
                 // The shield from the start of the battle is the promise, and the end of the turn
                 // must give the same amount once more.
                 EXPECT_EQ(Hero().currentStats->CurrentShield, 2 * shield);
                 return Numbers{shield};
             }},
            {"Nightcap",
             [&] {
                 Moment(&PowerUp::OnEndTurn);
                 return Numbers{Hero().currentStats->CurrentShield};
             }},
            {"Prickly", [&] { return Numbers{Count(Held(Hero(), Kind::Thorn))}; }},
            {"LastDrop",
             [&] {
                 Suffer(5000);
                 return Numbers{Health(Hero()), Hero().currentStats->CurrentShield};
             }},
            {"Rubbery", [&] { return Numbers{100 - Suffer(100)}; }},
            {"Padded", [&] { return Numbers{100 - Suffer(100)}; }},
            {"Glazed", [&] { return Numbers{100 - Suffer(100, ice)}; }},

            {"SlowSimmer", [&] { return Numbers{Healed([&] { Moment(&PowerUp::OnStartTurn); }) / 10}; }},
            {"SnackBreak",
             [&] {
                 return Numbers{Healed([&] { Foe(1).CalculateAndApplyDamage(1e6f, normal, false, true, false); })};
             }},
            {"Leftovers",
             [&] {
                 Hero().EnergyRemaining = 1;
                 return Numbers{Healed([&] { Moment(&PowerUp::OnEndTurn); })};
             }},
            {"Thirsty", [&] { return Numbers{Healed([&] { Deal(100); })}; }},
            {"GardenWalk",
             [&] { // the first turn has begun
                 float turns = 1 + TimesUntilHeld(Hero(), Kind::HealRegen, [&] { Moment(&PowerUp::OnPostStartTurn); });
                 return Numbers{turns, Count(Held(Hero(), Kind::HealRegen))};
             }},

            {"Patience", [&] { return Numbers{Drawn([&] { Moment(&PowerUp::OnStartTurn); })}; }},
            {"Juggler",
             [&] {
                 float drawn = 0;
                 float cards = Times([&] { drawn = Drawn([&] { QueueCard(); }); }, [&] { return drawn; });
                 return Numbers{cards, drawn};
             }},
            {"LastSqueeze",
             [&] {
                 EXPECT_EQ(Drawn([&] { QueueCard(); }), 0);
                 Card().forcedExhaust = true;
                 return Numbers{Drawn([&] { QueueCard(); })};
             }},
            {"WakeUpCall",
             [&] {
                 float drawn = 0;
                 // Each hit costs one point, so the count of hits is also the health lost before a
                 // card comes.
                 float health = Times([&] { drawn = Drawn([&] { Suffer(1); }); }, [&] { return drawn; });
                 return Numbers{health, drawn};
             }},
            {"HeadStart", [&] { return Numbers{DrawnMore()}; }},
            {"Encore",
             [&] {
                 Card().CurrentActivations = 1;
                 QueueCard();
                 // The first card gets its activation back, the second does not: within one turn
                 // the perk works once.
                 EXPECT_EQ(Card().CurrentActivations, 0);
                 Card().CurrentActivations = 1;
                 QueueCard();
                 EXPECT_EQ(Card().CurrentActivations, 1);
                 return Numbers{};
             }},
            {"TravelLight", [&] { return Numbers{DrawnMore()}; }},
            {"DeepPockets",
             [&] {
                 NextTurn();
                 return Numbers{DrawnMore()};
             }},
            {"StickyFingers",
             [&] {
                 auto& card = Card(); // with one slot
                 // The count of uses equals the count of slots only for a card with one slot,
                 // hence the check.
                 EXPECT_EQ(card.currentCost.size(), 1u);
                 // Gives the foe something in hand to take.
                 Foe(0).hand->DrawAction(2);
                 float stolen = 0;
                 return Numbers{
                     Times([&] { stolen = Drawn([&] { Moment(Hero(), &PowerUp::OnItemUse, card, Hero()); }); },
                           [&] { return stolen; })};
             }},
            {"Splash",
             [&] {
                 Hero().EnergyRemaining = 1;
                 return Numbers{Lost(Foe(0), [&] { Moment(&PowerUp::OnEndTurn); })};
             }},

            {"BigHands",
             [&] {
                 Card().itemInfo->size = {2, 1};
                 return Numbers{Extra()};
             }},
            {"Breaker",
             [&] {
                 // The same hit before and after: no bonus without the status, the bonus with it.
                 // FirstImpression below is the reverse.
                 EXPECT_EQ(Extra(), 0);
                 Status(Foe(0), "AntiStun", Hero());
                 return Numbers{Extra()};
             }},
            {"FirstImpression",
             [&] {
                 float extra = Extra();
                 Status(Foe(0), "AntiStun", Hero());
                 EXPECT_EQ(Extra(), 0);
                 return Numbers{extra};
             }},
            {"ShowOff",
             [&] {
                 Status(Hero(), "Dodge_1", Hero());
                 return Numbers{Extra()};
             }},
            {"PileOn",
             [&] {
                 Status(Foe(0), "Slow_1", Hero());
                 return Numbers{Extra()};
             }},
            {"Whetstone", [&] { return Numbers{Extra()}; }},
            {"SpiceRack", [&] { return Numbers{Extra(thunder)}; }},
            {"BoilingPoint",
             [&] {
                 float extra = 0;
                 // Each round takes 50 of 1000, five percent, and strikes to see whether the bonus
                 // is there. The first time it is, the health left gives the threshold in percent,
                 // so only thresholds in steps of five come out exact.
                 Times([&] { Suffer(50), extra = Extra(); }, [&] { return extra; });
                 return Numbers{Health(Hero()) / 10, extra};
             }},
            {"FifthTime", [&] { return Numbers{Times([] {}, [&] { return Extra() == 100; })}; }},
            {"Unruffled",
             [&] {
                 EXPECT_EQ(Extra(), 0);
                 // One turn ends and the next begins without a hit taken in between, and now the
                 // bonus must be there.
                 Moment(&PowerUp::OnEndTurn);
                 Moment(&PowerUp::OnStartTurn);
                 return Numbers{Extra()};
             }},
            {"Frenzy",
             [&] {
                 EXPECT_EQ(Extra(), 0);
                 return Numbers{Extra()};
             }},
            {"Grudge",
             [&] {
                 Suffer(1);
                 return Numbers{Extra()};
             }},
            {"PocketPin", [&] { return Numbers{Lost(Foe(0), [&] { UseCard(); })}; }},
            {"GrandFinale",
             [&] {
                 Card().itemInfo->UsesPerTurn = 2;
                 Card().CurrentActivations = 1;
                 // With two uses a turn, the first brings nothing and the last one hits Foe(1),
                 // who is not the target.
                 EXPECT_EQ(Lost(Foe(1), [&] { UseCard(); }), 0);
                 Card().CurrentActivations = 2;
                 return Numbers{Lost(Foe(1), [&] { UseCard(); })};
             }},
            {"StrongBroth", [&] { return Numbers{Extra(earth)}; }},
            {"WateredDown",
             [&] {
                 Give(Foe(0), R"({"type": "WeakenStatus", "Duration": 2})", Hero());
                 return Numbers{Extra()};
             }},
            {"ReturnToSender",
             [&] {
                 Status(Hero(), "Dodge_1", Hero());
                 Hero().SetTarget(&Foe(1));
                 auto action = Hit(100);
                 // The dodged 100 goes on to Foe(1), the hero's target, although the card belongs
                 // to Foe(0).
                 EXPECT_EQ(Lost(Foe(1), [&] { Hero().ApplyAction(Foe(0).inventory->Items().at(0), action); }), 100);
                 EXPECT_EQ(Health(Hero()), 1000);
                 return Numbers{};
             }},
            {"WarmingUp",
             [&] {
                 float cards = TimesUntilHeld(Hero(), Kind::Strength, [&] { QueueCard(); });
                 return Numbers{cards, Count(Held(Hero(), Kind::Strength))};
             }},
            {"FinalWarning",
             [&] {
                 float hits = TimesUntilHeld(Hero(), Kind::Strength, [&] { Suffer(1); });
                 EXPECT_TRUE(Held(Foe(0), Kind::Weaken));
                 return Numbers{hits, Count(Held(Hero(), Kind::Strength))};
             }},
            {"Kettle",
             [&] {
                 float loss = 0;
                 float energies = Times([&] { loss = Lost(Foe(1), [&] { UseEnergy(Card()); }); }, [&] { return loss; });
                 return Numbers{energies, loss};
             }},
            {"BottomlessJar",
             [&] {
                 auto& snack = Card(3);
                 snack.persistanData().currentUses = 1;
                 Moment(&PowerUp::OnBattleEnd);
                 EXPECT_EQ(snack.persistanData().currentUses, 0);
                 return Numbers{};
             }},
            {"Resilient",
             [&] {
                 Status(Hero(), "Poison_3", Foe(0));
                 Status(Hero(), "Weaken_1", Foe(0));
                 EXPECT_FALSE(Held(Hero(), Kind::Poison));
                 EXPECT_TRUE(Held(Hero(), Kind::Weaken));
                 return Numbers{};
             }},
            {"Sunderer",
             [&] {
                 auto action = Hit(100);
                 action.pierceDamage = true;
                 EXPECT_EQ(Strike(Hero(), Foe(0), action), 200);
                 return Numbers{};
             }},
        };
    }

    // Ends the hero's turn and waits for the next one. The foes' cards are set to forcedExhaust
    // first, so that they pass and do not disturb health or shield. The wait goes in steps of
    // Run(0.5f) and gives up after 60 of them. ASSERT_TRUE leaves only this function, so the
    // caller goes on even after a failure.
    void NextTurn() {
        for (size_t i : {0u, 1u}) // they let it pass
            for (auto* card : Foe(i).inventory->Items()) card->forcedExhaust = true;
        Hero().EndTurn();
        Run(0.5f);
        for (int i = 0; i < 60 && !Hero().isCurrentTurn; i++) Run(0.5f);
        ASSERT_TRUE(Hero().isCurrentTurn);
        Run(0.5f);
    }
};

// These change what happens outside of battles, or after them.
const std::set<std::string> playedElsewhere{"Greedy", "GuardianAngel", "Pickpocket",
                                            "Coupon", "SmithFavour",   "Scavenger"};

class PerkPromises : public PerkPromisesTest, public testing::WithParamInterface<std::string> {};

// gtest asks for the names while it registers tests, before a fixture exists, so the folders are
// set here and not by the battle.
std::vector<std::string> VisiblePerks() {
    Scenes::SetAssets(AssetFolder());
    Definitions::SetRoot(AssetFolder() / "data");
    std::vector<std::string> names;
    for (auto& perk : Definitions::Folder<Perk>("Perks"))
        if (!perk->Hidden && !playedElsewhere.contains(perk->name)) names.push_back(perk->name);
    return names;
}

} // namespace

TEST_P(PerkPromises, AreKept) {
    auto perk = Definitions::Find<Perk>("Perks/" + GetParam());
    Begin([&](PlayerState& hero) { hero.baseStats.AddPerk(perk); });
    auto promises = Promises();
    ASSERT_TRUE(promises.contains(GetParam()));
    // The numbers must match the text in count, order and value, without tolerance: a ratio that
    // misses by a fraction fails unless the promise rounds it.
    EXPECT_EQ(promises.at(GetParam())(), NumbersIn(perk->Description.Text())) << perk->Description.Text();
}
// The definition's name becomes the test's name, which gtest accepts only if it is unique and made
// of letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(All, PerkPromises, testing::ValuesIn(VisiblePerks()), [](auto& test) { return test.param; });

// ---- Curses

namespace {

class CursePromises : public PromisesTest, public testing::WithParamInterface<std::string> {
protected:
    static float Shield(Character& who) { return who.currentStats->CurrentShield; }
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
        case ENEMY_REDUCE_DAMAGE: return {100 - Deal(100)};
        case ENEMY_NORMAL_RESISTANCE: return {100 - Deal(100)};
        case ENEMY_ELEMENTAL_RESISTANCE: return {100 - Deal(100, ice)};
        case ENEMY_ENERGIES: return {float(foe.currentStats->EnergyDraw() - foe.currentStats->BaseEnergyDraw)};
        case PLAYER_FATIGUE_ON_START_TURN: return TurnsUntil(StatusType::Fatigue);
        case PLAYER_BURNING_ITEMS: return TurnsUntil(StatusType::Burn);
        // 100'000 divided by 1000 is 100, so a maximum of 120'000 comes out as 20 percent.
        case ENEMY_MAX_HP_PERCENT: return {foe.currentStats->MaxHP() / 1000 - 100};
        case ENEMY_SHIELD_ON_END_TURN: {
            float before = Shield(foe);
            Moment(foe, &PowerUp::OnEndTurn, foe);
            return {Shield(foe) - before};
        }
        case ENEMY_REGEN: return {FoeHealed(foe, [&] { Moment(foe, &PowerUp::OnStartTurn, foe); }) / 1000};
        case ENEMY_LIFE_STEAL: return {FoeHealed(foe, [&] { Suffer(100); })};
        case ENEMY_BERSERKER: {
            // The 50 returned below is not measured: the foe is set to half its health, and the
            // bonus must be there once its turn has started.
            Health(foe) = 50'000;
            Moment(foe, &PowerUp::OnStartTurn, foe);
            return {50, Suffer(100) - 100};
        }
        case ENEMY_LAST_STAND: {
            foe.CalculateAndApplyDamage(1e6f, normal, false, true, false);
            EXPECT_EQ(Health(foe), 1);
            return {Shield(foe)};
        }
        case ENEMY_ENRAGE_ON_HIT: return {TimesUntilHeld(foe, StatusType::Strength, [&] { Deal(1); })};
        case ENEMY_CHARGE_ENERIES_ATTACK: {
            float loss = 0;
            auto* card = foe.inventory->Items().at(0);
            auto use = [&] { foe.OnEnergyUsed(card, EnergyType::RedEnergy, 1), Run(0.1f); };
            float energies = Times([&] { loss = Lost(Hero(), use); }, [&] { return loss; });
            return {energies, loss};
        }
        // A kind without a case returns nothing, and the test fails as soon as its description
        // holds a number. The same goes for the statuses below.
        default: return {};
        }
    }

private:
    Numbers TurnsUntil(StatusType type) { // the first one has begun
        auto next = [&] { Moment(Hero(), &BattlePowerUp::OnPostStartTurn, Hero()); };
        // The 1 added is the turn that has begun before the counting starts. The second 1 is
        // written down, not counted from the cards.
        return {1 + TimesUntilHeld(Hero(), type, next), 1};
    }
};

std::vector<std::string> BattleCurses() {
    Scenes::SetAssets(AssetFolder());
    Definitions::SetRoot(AssetFolder() / "data");
    std::vector<std::string> names;
    for (auto& curse : Definitions::Folder<BattleModifier>("Modifiers")) names.push_back(curse->name);
    return names;
}

} // namespace

TEST_P(CursePromises, AreKept) {
    auto curse = Definitions::Find<Modifier>("Modifiers/" + GetParam());
    Begin([&](PlayerState& hero) {
        hero.AllModifiers = {curse};
        hero.baseStats.AddTemporalPerks(hero.GetPlayerPerksModifiers());
    });
    EXPECT_EQ(Play(curse->modifierType), NumbersIn(curse->Description())) << curse->Description();
}
INSTANTIATE_TEST_SUITE_P(All, CursePromises, testing::ValuesIn(BattleCurses()), [](auto& test) { return test.param; });

// ---- Statuses, by what their icons tell

namespace {

class StatusPromises : public PromisesTest, public testing::WithParamInterface<std::string> {
protected:
    // Plays the status that the test has given the hero and returns the numbers of its tooltip.
    // Cases that start with RemoveAllStatusEffects take the status itself off as well, so they
    // count on the caller to keep it alive.
    Numbers Play(StatusEffect& status) {
        using Kind = StatusType;
        using enum Element;
        // Applies the status under test once more, for songs whose effect comes at the moment they
        // are applied.
        auto sing = [&] { Status(Hero(), GetParam().c_str(), Hero()); }; // once more
        // Counts the starts of a turn until Duration reaches 0; a status that lasts beyond 49
        // gives 0.
        auto turns = [&] { return Times([&] { status.OnStartTurn(Hero()); }, [&] { return status.Duration == 0; }); };
        switch (status.StatusType()) {
        case Kind::Burn:
        case Kind::MegaBurn: {
            auto cards = Hero().inventory->Items();
            auto burning =
                std::find_if(cards.begin(), cards.end(), [](auto* card) { return !card->statusEffects.empty(); });
            auto* energy = Hero().hand->energies.at(0);
            energy->currentItem = *burning;
            return {Lost(Hero(), [&] { (*burning)->AddEnergy(energy, false), Run(0.5f); })};
        }
        case Kind::Poison: return {1, turns()};
        case Kind::Bleeding: return {turns()};
        case Kind::Strength:
        case Kind::MamothAttackStance: return {Extra()};
        case Kind::MamothDefenceStance: {
            float less = 100 - Suffer(100);
            status.OnItemEnqueued(Hero(), Card());
            return {less, Hero().currentStats->CurrentShield / float(Card().currentCost.size())};
        }
        case Kind::Fatigue: return {Lost(Hero(), [&] { status.OnStartTurn(Hero()); })};
        case Kind::BardSongOfValor: {
            Hero().RemoveAllStatusEffects();
            // The test has already applied the song once, before anything was measured. It is
            // taken off and sung again so that the loss of Foe(1) can be seen.
            float damage = Lost(Foe(1), sing);
            return {damage, Extra()};
        }
        case Kind::BardHealingMelody: {
            Hero().RemoveAllStatusEffects();
            for (auto* debuff : {"Poison_1", "Slow_1", "Leak_1"}) Status(Hero(), debuff, Foe(0));
            float heal = Healed(sing);
            // Three debuffs and the song itself make 4, so with two statuses left, two were
            // removed.
            float removed = 4 - float(Hero().currentStats->statusEffects.size());
            float more = Healed([&] { Hero().Heal(100); }) - 100;
            // The song also raises the healing it gives. If Heal(100) brings 120, more is 20, and
            // a first heal of 60 is divided by 1.2 to give the 50 that a text would name.
            return {std::round(heal / (1 + more / 100)), removed, more}; // it strengthens itself
        }
        case Kind::BardSymphonyOfTheElements: return {Count(Held(Foe(1), Kind::Poison)), Extra(thunder)};
        case Kind::BardHarmonyOfProtection: {
            float shield = Hero().currentStats->CurrentShield;
            // A shield would take part of the hit, and the protection would look larger than it
            // is.
            Hero().RemoveShield();
            return {shield, 100 - Suffer(100)};
        }
        case Kind::BardVampireBallad: {
            float leak = Count(Held(Foe(1), Kind::Bleeding)), damage = 0;
            // The leak is read from Foe(1). Foe(0) is stripped before the hit so that no status of
            // its own can change the damage.
            Foe(0).RemoveAllStatusEffects();
            float heal = Healed([&] { damage = Deal(100); });
            return {leak, damage - 100, std::round(heal / damage * 100)};
        }
        case Kind::BardFrenziedRhythm:
            // Braces evaluate from left to right, so the marks are counted before OnStartTurn
            // draws.
            return {float(Marked(Hero(), Kind::Haste)), float(Marked(Foe(0), Kind::Slow)),
                    Drawn([&] { status.OnStartTurn(Hero()); })};
        default: return {};
        }
    }
};

std::vector<std::string> Statuses() {
    Scenes::SetAssets(AssetFolder());
    Definitions::SetRoot(AssetFolder() / "data");
    std::vector<std::string> names;
    for (auto& status : Definitions::Folder<StatusEffect>("Statuses")) names.push_back(status->name);
    return names;
}

} // namespace

TEST_P(StatusPromises, AreKept) {
    Begin([](PlayerState&) {});
    Status(Hero(), GetParam().c_str(), Hero());
    auto kind = Definitions::Find<StatusEffect>("Statuses/" + GetParam())->StatusType();
    // Looked up by kind, since a song may leave another status last in the list. The shared
    // pointer keeps it alive when Play removes every status of the hero.
    auto status = Held(Hero(), kind)->shared_from_this();
    // Taken before playing, because playing runs turns down and can change the numbers in the
    // text.
    auto tooltip = status->Tooltip();
    EXPECT_EQ(Play(*status), NumbersIn(tooltip)) << tooltip;
}
INSTANTIATE_TEST_SUITE_P(All, StatusPromises, testing::ValuesIn(Statuses()), [](auto& test) { return test.param; });
