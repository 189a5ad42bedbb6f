#include "engine/frame.h"
#include "perks/powerups/perk.h"
#include "perks/promises_fixture.h"
#include "perks/statuses/freeze_status.h"
#include "perks/statuses/poison_status.h"

namespace {

class PerkPromisesTest : public PromisesTest {
protected:
    float ColoursAdded(EnergyType colour) {
        auto& deck = Hero().currentStats->EnergyDeckStored;
        return float(std::count(deck.begin(), deck.end(), colour)) - (colour == EnergyType::GreenEnergy ? 0 : 3);
    }
    float ExtraHealth() { return Hero().currentStats->MaxHP() - 1000; }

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
                 return Numbers{extra, float(Marked(Foe(0), Kind::Burn) - 1)};
             }},
            {"FlashPoint",
             [&] {
                 Status(Foe(0), "Poison_5", Hero());
                 EXPECT_EQ(Lost(Foe(0), [&] { Status(Foe(0), "Burn_1", Hero()); }), 5);
                 return Numbers{ExtraHealth()};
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
                 return Numbers{Lost(Foe(0), [&] { UseEnergy(**hasted), UseEnergy(**hasted); })};
             }},
            {"MatchMaker", [&] { return Numbers{TimesUntilHeld(Foe(0), Kind::Burn, [&] { Deal(1); })}; }},

            {"ColdHands",
             [&] {
                 float extra = Extra(ice);
                 HitWith("Freeze_1", ice);
                 auto* freeze = dynamic_cast<FreezeStatus*>(Held(Foe(0), Kind::Freeze));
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
                 poison->OnStartTurn(Foe(0));
                 return Numbers{extra, Count(poison.get()) - 3};
             }},
            {"AcquiredTaste",
             [&] {
                 auto poison = Status(Foe(0), "Poison_5", Hero());
                 static_cast<PoisonStatus&>(*poison).poison = 8;
                 Moment(&PowerUp::OnEndTurn);
                 EXPECT_EQ(Healed([&] { poison->OnStartTurn(Foe(0)); }), 4);
                 return Numbers{};
             }},
            {"SoupBones",
             [&] {
                 float loss = 0;
                 float heal = Healed([&] { loss = Lost(Foe(0), [&] { Status(Foe(0), "Slow_1", Hero()); }); });
                 return Numbers{loss, heal};
             }},
            {"Stampede",
             [&] {
                 float loss = 0;
                 float energies = Times([&] { loss = Lost(Foe(1), [&] { UseEnergy(Card()); }); }, [&] { return loss; });
                 return Numbers{energies, loss};
             }},
            {"BadBreath", [&] { return Numbers{Count(Held(Foe(1), Kind::Poison))}; }},

            {"Breeze",
             [&] {
                 float loss = 0;
                 float heal = Healed([&] { loss = Deal(100, thunder); });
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
                 for (auto element : {ice, earth, thunder, fire, ice}) last = Extra(element);
                 return Numbers{first, last};
             }},

            {"DoubleDrip",
             [&] {
                 HitWith("Leak_1", normal);
                 float leak = Count(Held(Foe(0), Kind::Bleeding));
                 Moment(&PowerUp::OnEndTurn);
                 auto* card = Foe(0).inventory->Items().at(0);
                 EXPECT_EQ(Lost(Foe(0), [&] { Foe(0).OnItemEnqueued.Raise(card); }), leak);
                 return Numbers{leak - 1};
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
                 EXPECT_GT(Hero().currentStats->CurrentShield, 300);
                 return Numbers{};
             }},
            {"AegisBloom",
             [&] {
                 float shield = TimesUntilHeld(Hero(), Kind::HealRegen, [&] { Hero().UpdateShield(1, 1); });
                 auto* regrowth = Held(Hero(), Kind::HealRegen);
                 float before = Hero().currentStats->CurrentShield;
                 float heal = Healed([&] { regrowth->OnStartTurn(Hero()); });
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
                 return Numbers{Healed([&] { Moment(&PowerUp::OnEndTurn); }), ExtraHealth()};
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
                 float health = Times([&] { drawn = Drawn([&] { Suffer(1); }); }, [&] { return drawn; });
                 return Numbers{health, drawn};
             }},
            {"HeadStart", [&] { return Numbers{DrawnMore()}; }},
            {"Encore",
             [&] {
                 Card().CurrentActivations = 1;
                 QueueCard();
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
                 return Numbers{DrawnMore(), ExtraHealth()};
             }},
            {"StickyFingers",
             [&] {
                 auto& card = Card(); // with one slot
                 EXPECT_EQ(card.currentCost.size(), 1u);
                 Foe(0).hand->DrawAction(2);
                 float stolen = 0;
                 return Numbers{
                     Times([&] { stolen = Drawn([&] { Moment(Hero(), &PowerUp::OnItemUse, card, Hero()); }); },
                           [&] { return stolen; })};
             }},
            {"Splash",
             [&] {
                 Hero().EnergyRemaining = 1;
                 return Numbers{Lost(Foe(0), [&] { Moment(&PowerUp::OnEndTurn); }), ExtraHealth()};
             }},

            {"BigHands",
             [&] {
                 Card().itemInfo->size = {2, 1};
                 return Numbers{Extra()};
             }},
            {"Breaker",
             [&] {
                 EXPECT_EQ(Extra(), 0);
                 Status(Foe(0), "AntiStun", Hero());
                 return Numbers{Extra(), ExtraHealth()};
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
                 Times([&] { Suffer(50), extra = Extra(); }, [&] { return extra; });
                 return Numbers{Health(Hero()) / 10, extra};
             }},
            {"FifthTime", [&] { return Numbers{Times([] {}, [&] { return Extra() == 100; })}; }},
            {"Unruffled",
             [&] {
                 EXPECT_EQ(Extra(), 0);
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
                 Card().itemInfo->UsesPerTurn = 0; // no limit, so that no use is the last one
                 Card().CurrentActivations = 0;
                 EXPECT_EQ(Lost(Foe(1), [&] { UseCard(); }), 0);
                 Card().itemInfo->UsesPerTurn = 2;
                 Card().CurrentActivations = 1;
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
                 action.user = &Foe(0);
                 EXPECT_EQ(Lost(Foe(1), [&] { Hero().ApplyAction(Foe(0).inventory->Items().at(0), action); }), 100);
                 EXPECT_EQ(Health(Hero()), Hero().currentStats->MaxHP());
                 return Numbers{ExtraHealth()};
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
                 Hero().battlePowerups.at(0)->OnBattleEnd(Hero());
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

std::vector<std::string> VisiblePerks() {
    auto names = NamesIn<Perk>("Perks");
    std::erase_if(names, [](auto& name) {
        return playedElsewhere.contains(name) || Definitions::Find<Perk>("Perks/" + name)->Hidden;
    });
    return names;
}

} // namespace

TEST_F(PerkPromisesTest, WhatAHitAppliesIsStrengthenedInEitherOrder) {
    auto freeze = [&] { return dynamic_cast<FreezeStatus&>(*Held(Foe(0), StatusType::Freeze)).BaseFreezeHP; };
    const struct {
        std::string strengthens, applies;
        StatusType status;
        std::function<int()> strength; // 1 without the first perk
    } pairs[]{
        {"HotTemper", "MatchMaker", StatusType::Burn, [&] { return Marked(Foe(0), StatusType::Burn); }},
        {"DoubleDrip", "SharpEdge", StatusType::Bleeding,
         [&] { return int(Count(Held(Foe(0), StatusType::Bleeding))); }},
        {"ColdHands", "FrostBite", StatusType::Freeze, freeze},
    };
    for (auto& pair : pairs)
        for (auto gained : {std::array{pair.strengthens, pair.applies}, {pair.applies, pair.strengthens}}) {
            Begin([&](PlayerState& hero) {
                for (auto& name : gained) hero.baseStats.AddPerk(Definitions::Find<Perk>("Perks/" + name));
            });
            ASSERT_GT(TimesUntilHeld(Foe(0), pair.status, [&] { Deal(1); }), 0);
            EXPECT_EQ(pair.strength(), 2) << gained[0] << " before " << gained[1];
            Battle().GetObject().Parent()->Destroy();
            Frame::Step(0);
        }
}

TEST_P(PerkPromises, AreKept) {
    auto perk = Definitions::Find<Perk>("Perks/" + GetParam());
    Begin([&](PlayerState& hero) { hero.baseStats.AddPerk(perk); });
    auto promises = Promises();
    ASSERT_TRUE(promises.contains(GetParam()));
    EXPECT_EQ(promises.at(GetParam())(), NumbersIn(perk->Description.Text())) << perk->Description.Text();
}
INSTANTIATE_TEST_SUITE_P(All, PerkPromises, testing::ValuesIn(VisiblePerks()), [](auto& test) { return test.param; });
