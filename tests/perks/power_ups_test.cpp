/*
 * Plays power-ups one at a time and compares health, shield, statuses or drawn cards with exact
 * numbers. A test gives a power-up as JSON to a hero or a foe, whose health starts at 100, then
 * strikes or calls the hook of a moment by hand. Tables of cases share one battle, so each pass
 * has to take the power-ups off again and put back whatever health or shield the next one counts
 * on. The last test leaves this setup and lets whole fights run by themselves, one for each perk
 * and each curse.
 */
#include "battle/energy/hand.h"
#include "battle/flow/automatic_battle.h"
#include "battle/flow/enemy_battle_manager.h"
#include "items/item_scriptable.h"
#include "perks/modifiers/modifier.h"
#include "perks/perks_fixture.h"
#include "perks/powerups/bonus_action.h"
#include "perks/powerups/perk.h"

namespace {

class PowerUpsTest : public PerksTest {
protected:
    PowerUpsTest() {
        SetUpBattle({"MossSnail", "MossSnail"});
        for (Character* each : std::vector<Character*>{&Hero(), &Foe(0), &Foe(1)}) Strengthen(*each, 100);
    }
    ~PowerUpsTest() override { TearDownPerks(); }

    // Takes only the power-ups off. Statuses, health, shield and targets stay as the last hit left
    // them, and a table that cares has to reset those itself.
    void TearDownPerks() {
        for (Character* each : std::vector<Character*>{&Hero(), &Foe(0), &Foe(1)}) each->battlePowerups.clear();
    }
    Item& Card(size_t index) { return *Hero().inventory->Items().at(index); }
    int HeroHolds(StatusType type) { return Count(Hero(), type); }
    // Counts statuses, not stacks: each comparison adds 0 or 1, so a Strength that has grown to
    // two stacks still counts as one.
    static int Count(Character& who, StatusType type) {
        int count = 0;
        for (auto& status : who.currentStats->statusEffects) count += status->StatusType() == type;
        return count;
    }
};

struct HitCase {
    const char* powerUp;
    float damage;
    Element element;
    float expected;
};

} // namespace

TEST_F(PowerUpsTest, ChangeWhatTheirHolderDeals) {
    Foe(0).currentStats->statusEffects.clear();
    // Some rows land on halves. 10 with 25 percent more is 12.5 and counts as 12, 14 becomes 17.5
    // and counts as 18, yet 5 with half more is 7.5 and counts as 7. "percent" is written in
    // hundredths, "PercentDamage" as a fraction.
    for (auto& hit : std::vector<HitCase>{
             {R"({"type": "PercentDamagePowerUp", "percent": 25, "elementsAffected": ["fire"]})", 10, Element::fire,
              12},
             {R"({"type": "PercentDamagePowerUp", "percent": 25, "elementsAffected": ["fire"]})", 10, Element::ice, 10},
             {R"({"type": "PercentDamagePowerUp", "percent": 25, "toAllDamage": true})", 14, Element::ice, 18},
             {R"({"type": "ExtraIceDamagePowerUp", "PercentDamage": 0.5})", 5, Element::ice, 7},
             {R"({"type": "ExtraDamageNoStatusEffectPowerUp", "PercentDamage": 0.5})", 4, Element::ice, 6},
             {R"({"type": "BreakerInstictPowerUp", "PercentDamage": 0.5})", 4, Element::ice, 4},
             {R"({"type": "DoubleDamagePowerUp", "ActionsCooldown": 0})", 4, Element::ice, 8},
         }) {
        Give(Hero(), hit.powerUp);
        // The foe is not healed between rows: together they take 65 of its 100 health, so a
        // further row must leave it alive.
        EXPECT_EQ(Strike(Hero(), Foe(0), Hit(hit.damage, hit.element)), hit.expected) << hit.powerUp;
        TearDownPerks();
    }
}

TEST_F(PowerUpsTest, ChangeWhatTheirHolderTakes) {
    // Tough takes 3 off and stops at 0, so 2 becomes 0 and 5 becomes 2. The last row is a hit of
    // 500 on 100 health that leaves 1, hence 99 lost.
    for (auto& hit : std::vector<HitCase>{
             {R"({"type": "ToughPowerUp", "DamageToReduce": 3})", 2, Element::normal, 0},
             {R"({"type": "ToughPowerUp", "DamageToReduce": 3})", 5, Element::normal, 2},
             {R"({"type": "ResistancePowerUp", "percent": 50, "elementsAffected": ["normal"]})", 10, Element::normal,
              5},
             {R"({"type": "ResistancePowerUp", "percent": 50, "elementsAffected": ["normal"]})", 10, Element::fire, 10},
             {R"({"type": "LastStandPowerUp", "Shield": 7})", 500, Element::normal, 99},
         }) {
        Give(Hero(), hit.powerUp);
        EXPECT_EQ(Strike(Foe(0), Hero(), Hit(hit.damage, hit.element)), hit.expected) << hit.powerUp;
        TearDownPerks();
        Health(Hero()) = 100;
        Hero().currentStats->CurrentShield = 0;
    }
}

// What a row of equal hits loses to a perk that grows or counts.
TEST_F(PowerUpsTest, GrowFromHitToHit) {
    // A cooldown of 2 lets two hits pass and doubles the third, then starts again. Frenzy adds a
    // tenth after each hit, so the first is still 10. The overflow adds its own action of 5 to the
    // third hit.
    struct {
        const char* powerUp;
        std::vector<float> lost; // by hits for 10
    } cases[]{
        {R"({"type": "DoubleDamagePowerUp", "ActionsCooldown": 2})", {10, 10, 20, 10, 10, 20}},
        {R"({"type": "FrenzyPowerUp", "damagePercentPerHit": 0.1})", {10, 11, 12, 13}},
        {R"({"type": "ElementOverflowPowerUp", "timeToDamage": 3, "ActionToExecute": {"DamageStat": 5}})",
         {10, 10, 15, 10}},
    };
    for (auto& each : cases) {
        // The first row alone takes 80, so without a refill the second would kill the foe and cut
        // its own numbers short.
        Health(Foe(0)) = 100;
        Give(Hero(), each.powerUp);
        std::vector<float> lost;
        for (size_t i = 0; i < each.lost.size(); i++) lost.push_back(Strike(Hero(), Foe(0), Hit(10)));
        EXPECT_EQ(lost, each.lost) << each.powerUp;
        TearDownPerks();
    }
}

TEST_F(PowerUpsTest, RewardChangesOfTheElement) {
    Give(Hero(), R"({"type": "ElementsDamageIncreasePowerUp", "DamageIncreasePercent": 10, "TimesToIncrease": 3})");
    std::vector<float> lost;
    for (auto element :
         {Element::fire, Element::ice, Element::earth, Element::thunder, Element::thunder, Element::normal})
        lost.push_back(Strike(Hero(), Foe(0), Hit(10, element)));
    // Each change of element adds 10 percent, up to three times: 11, 12, 13, and the fourth
    // element stays at 13. The second thunder in a row drops back to 10, and normal counts as a
    // change again, from the start.
    EXPECT_EQ(lost, (std::vector<float>{11, 12, 13, 13, 10, 11}));
}

TEST_F(PowerUpsTest, RoundTheHalfPointThatAPercentageMakes) {
    Give(Hero(), R"({"type": "PercentDamagePowerUp", "percent": 15, "toAllDamage": true})");
    EXPECT_EQ(Strike(Hero(), Foe(0), Hit(10)), 12);
}

TEST_F(PowerUpsTest, RememberAGrudgeUntilTheNextHit) {
    Give(Hero(), R"({"type": "GainDamagePerTakeDamagePowerUp", "damagePercentPerHit": 0.25})");
    for (int i = 0; i < 2; i++) Strike(Foe(0), Hero(), Hit(1));
    // Two hits taken at a quarter each make 50 percent, so 10 becomes 15. That hit spends the
    // grudge, and the next is 10 again.
    EXPECT_EQ(Strike(Hero(), Foe(0), Hit(10)), 15);
    EXPECT_EQ(Strike(Hero(), Foe(0), Hit(10)), 10);
}

TEST_F(PowerUpsTest, StayArmedAfterAHealUntilTheyLookAgain) {
    auto rage = Give(Hero(), R"({"type": "DamageIncreaseOnHPPercBattlePowerUp", "damageMultiplierIncrease": 1.5,
                                 "hpMissingPercentageActivation": 0.5})");
    Strike(Foe(0), Hero(), Hit(50));
    EXPECT_EQ(Strike(Hero(), Foe(0), Hit(10)), 15);
    // At 80 health the condition no longer holds, but the power-up stays armed until OnStartTurn
    // checks it, so 15 comes once more.
    Hero().Heal(30);
    EXPECT_EQ(Strike(Hero(), Foe(0), Hit(10)), 15);
    rage->OnStartTurn(Hero());
    EXPECT_EQ(Strike(Hero(), Foe(0), Hit(10)), 10);
}

TEST_F(PowerUpsTest, StrikeAfterSoManyEnergies) {
    Give(Hero(), R"({"type": "EarthquakePowerUp", "totalEarthquakeEnergies": 3,
                     "action": {"DamageStat": 6, "element": "earth"}})");
    for (int i = 0; i < 2; i++) Hero().OnEnergyUsed(&Card(0), EnergyType::RedEnergy, 1);
    EXPECT_EQ(Health(Foe(1)), 100);
    Hero().OnEnergyUsed(&Card(0), EnergyType::RedEnergy, 1);
    EXPECT_EQ(Health(Foe(0)), 94);
    EXPECT_EQ(Health(Foe(1)), 94);
}

TEST_F(PowerUpsTest, SetPoisonOffWithFire) {
    Give(Hero(), R"({"type": "CombustionPowerUp", "extraPercentOfDamage": 0.5})");
    Give(Foe(0), R"({"type": "PoisonStatus", "Duration": 7, "poison": 7})", Hero());
    Give(Foe(0), R"({"type": "BurnStatus", "Duration": 2, "itemsToApply": 0})", Hero());
    // Half of 7 poison is 3.5, and 4 health goes. The burn uses the poison up and stays itself.
    EXPECT_EQ(Health(Foe(0)), 96);
    EXPECT_EQ(Count(Foe(0), StatusType::Poison), 0);
    EXPECT_EQ(Count(Foe(0), StatusType::Burn), 1);
}

TEST_F(PowerUpsTest, DrainOnceForEachKindOfDebuff) {
    Give(Hero(), R"({"type": "EssenceLeechPowerUp", "action": {"DamageStat": 2, "element": "normal"}})");
    Health(Hero()) = 50;
    auto action = Hit(0);
    for (auto* status : {R"({"type": "PoisonStatus", "Duration": 1, "poison": 1, "isDebuff": true})",
                         R"({"type": "PoisonStatus", "Duration": 1, "poison": 1, "isDebuff": true})",
                         R"({"type": "WeakenStatus", "Duration": 1, "isDebuff": true})"})
        action.debuffs.push_back(Read<StatusEffect>(status)->Clone());
    Foe(0).SetTarget(&Hero());
    Hero().SetTarget(&Foe(0));
    // As an item of the hero does it.
    Hero().battlePowerups.at(0)->OnBeforeActionUse(action, Hero());
    Foe(0).ApplyStatusEffect(action.debuffs, &Hero());
    // Three debuffs but two kinds: 2 damage for each kind makes 4, and the hero gains the same 4
    // on its 50.
    EXPECT_EQ(Health(Foe(0)), 96);
    EXPECT_EQ(Health(Hero()), 54);
}

TEST_F(PowerUpsTest, HandStatusesOutAfterSoManyCards) {
    auto warmth = Give(Hero(), R"({"type": "GainStatusEffectPerUseItemPowerUp", "totalItemUsages": 3,
                                   "statusEffects": ["Statuses/Strength"]})");
    for (int i = 1; i <= 6; i++) {
        warmth->OnItemEnqueued(Card(0), Hero());
        EXPECT_EQ(HeroHolds(StatusType::Strength), i >= 3) << i;
        // The icon counts down 2, 1 and jumps back to 3 on the card that pays out. The second
        // payout, at card 6, adds a stack to the Strength already held, which is why one status
        // with two stacks is expected.
        EXPECT_EQ(warmth->IconCount(), std::to_string(3 - i % 3));
    }
    EXPECT_EQ(Hero().currentStats->statusEffects.at(0)->CurrentStacks, 2);
}

TEST_F(PowerUpsTest, TurnShieldIntoStatuses) {
    Give(Hero(), R"({"type": "AegisBloomPowerUp", "shieldCooldown": 10, "statusToAdd": "Statuses/Strength"})");
    Hero().UpdateShield(25, 1);
    // 25 shield pays for two statuses at 10 each and leaves 5. The icon shows 5, which is both the
    // part left over and the part still needed.
    EXPECT_EQ(Hero().currentStats->statusEffects.at(0)->CurrentStacks, 2);
    EXPECT_EQ(Hero().battlePowerups.at(0)->IconCount(), "5");
}

TEST_F(PowerUpsTest, DrawForLostHealth) {
    Give(Hero(), R"({"type": "DrawEnergyOnLoseHPPowerUp", "DrawCount": 1, "hpCooldown": 10})");
    int before = Hero().hand->cardsInHand();
    Strike(Foe(0), Hero(), Hit(25));
    EXPECT_EQ(Hero().hand->cardsInHand(), before + 2);
    EXPECT_EQ(Hero().battlePowerups.at(0)->IconCount(), "5");
}

TEST_F(PowerUpsTest, ThrowDodgedHitsAtTheirTarget) {
    Give(Hero(), R"({"type": "CounterAttackPowerUp"})");
    Give(Hero(), R"({"type": "DodgeStatus", "Duration": 1, "totalDodges": 1})", Hero());
    Hero().SetTarget(&Foe(1));
    auto action = Hit(8);
    // The user is Foe(0), but the hero faces Foe(1) and the dodged 8 lands there: the hero's
    // target decides, not who struck. The single dodge is used up by it.
    action.user = &Foe(0);
    Hero().ApplyAction(&Card(0), action);
    EXPECT_EQ(Health(Hero()), 100);
    EXPECT_EQ(Health(Foe(1)), 92);
    EXPECT_EQ(HeroHolds(StatusType::Dodge), 0);
}

// Nobody who is hit has to face whoever strikes.
TEST_F(PowerUpsTest, CountForWhoeverStrikes) {
    // The hero faces a bystander loaded with bonuses while Foe(0) strikes. If damage or drains
    // were asked of the hero's target instead of the striker, the 4 would grow and the checks
    // below would fail.
    auto& bystander = Foe(1);
    for (int i = 0; i < 10; i++) Give(bystander, R"({"type": "StrengthStatus", "Duration": 1})", bystander);
    bystander.currentStats->AddPerk(Definitions::Find<Perk>("Perks/Sunderer"));
    Give(bystander, R"({"type": "PercentDamagePowerUp", "percent": 100, "toAllDamage": true})");
    Give(bystander, R"({"type": "EssenceLeechPowerUp", "action": {"DamageStat": 3}})");
    Hero().SetTarget(&bystander);

    auto pierce = Hit(4);
    pierce.pierceDamage = true;
    EXPECT_EQ(Strike(Foe(0), Hero(), pierce), 4);
    auto bonus = Hit(4);
    bonus.buffs = {Read<StatusEffect>(R"({"type": "DodgeStatus", "Duration": 1, "totalDodges": 1})")->Clone()};
    LandBonusAction(Foe(0), bonus, {&Hero()});
    EXPECT_EQ(Health(Hero()), 100 - 4 - 4);
    EXPECT_EQ(Count(Foe(0), StatusType::Dodge), 1);
    EXPECT_EQ(Count(bystander, StatusType::Dodge), 0);

    auto fire = Hit(0);
    fire.debuffs = {Read<StatusEffect>(R"({"type": "BurnStatus", "itemsToApply": 9, "Duration": 2,
                                           "MegaBurnStatus": "Statuses/MegaBurn"})")
                        ->Clone()};
    EXPECT_EQ(Strike(Foe(0), Hero(), fire), 0) << "the bystander drains whom it sets on fire itself";
    EXPECT_EQ(Count(Hero(), StatusType::MegaBurn), 1);

    Give(Hero(), R"({"type": "PercentDamagePowerUp", "percent": 50, "toAllDamage": true})");
    Foe(0).SetTarget(&bystander); // as one that faces a friend of the hero
    LandBonusAction(Hero(), Hit(10), Hero().targets);
    EXPECT_EQ(Health(Foe(0)), 85);
    EXPECT_EQ(Health(bystander), 85);
}

TEST_F(PowerUpsTest, SaveFromTheFirstDeadlyHitAndNoOther) {
    for (float shield : {40, 5}) {
        Give(Hero(), R"({"type": "LastStandPowerUp", "Shield": 3})");
        Health(Hero()) = 10;
        Hero().currentStats->CurrentShield = shield;
        Strike(Foe(0), Hero(), Hit(12));
        // A shield of 40 takes all 12. A shield of 5 lets 7 through and leaves 3 of 10. Neither
        // hit would kill, so LastStand must still be there for the hit of 100 that follows.
        EXPECT_EQ(Health(Hero()), shield == 5 ? 3 : 10) << "no hit to die of";
        Strike(Foe(0), Hero(), Hit(100));
        EXPECT_EQ(Health(Hero()), 1);
        EXPECT_EQ(Hero().currentStats->CurrentShield, 3);
        TearDownPerks();
    }
}

TEST_F(PowerUpsTest, CallNobodyOnceTheirHolderHasDied) {
    for (bool lives : {false, true}) {
        Give(Foe(0), R"({"type": "SpawnEnemyPowerUp", "enemiesToSpawn": ["Enemies/Aphid"], "spawnEnemyOnTurns": 1})");
        Give(Foe(0), R"({"type": "PoisonStatus", "poison": 60, "Duration": 60})", Hero());
        // Poison takes 60 at the start of the turn: a foe with 50 health dies of it and calls
        // nobody, one with 100 survives and a third enemy joins.
        Health(Foe(0)) = lives ? 100 : 50;
        Foe(0).StartTurn();
        EXPECT_EQ(Foe(0).IsAlive(), lives);
        EXPECT_EQ(Battle().enemyBattleManager->Enemies.size(), lives ? 3u : 2u);
        if (!lives) SetUpBattle({"MossSnail", "MossSnail"});
    }
}

TEST_F(PowerUpsTest, HealAndShieldAtTheirMoments) {
    struct {
        const char* powerUp;
        void (BattlePowerUp::*hook)(Character&);
        float health, shield; // after it, from 40 of 100
    } cases[]{
        {R"({"type": "HpPercentRegenPowerUp", "percent": 0.05})", &BattlePowerUp::OnStartTurn, 45, 10},
        {R"({"type": "HealLeftOverEnergyPowerUp", "heal": 2})", &BattlePowerUp::OnEndTurn, 46, 10},
        {R"({"type": "GainShieldOnEndTurnPowerUp", "shield": 3})", &BattlePowerUp::OnEndTurn, 40, 13},
        {R"({"type": "ShieldHealOnEndBattlePowerUp", "shieldPercentHeal": 0.25})", &BattlePowerUp::OnEndTurn, 42, 10},
    };
    for (auto& each : cases) {
        // From 40 health, 10 shield and 3 energies: 0.05 of 100 gives 5, three energies at 2 give
        // 6, and a quarter of the shield is 2.5, of which 2 are healed.
        Health(Hero()) = 40;
        Hero().currentStats->CurrentShield = 10;
        Hero().EnergyRemaining = 3;
        auto powerUp = Give(Hero(), each.powerUp);
        (powerUp.get()->*each.hook)(Hero());
        EXPECT_EQ(Health(Hero()), each.health) << each.powerUp;
        EXPECT_EQ(Hero().currentStats->CurrentShield, each.shield) << each.powerUp;
        TearDownPerks();
    }
}

TEST_F(PowerUpsTest, EndTheirHolderWhenItsTurnsAreUp) {
    auto timer = Give(Foe(0), R"({"type": "DieAfterTurnsPowerUp", "TurnDelay": 3})");
    for (int turn = 1; turn <= 3; turn++) {
        EXPECT_FALSE(Foe(0).IsDead);
        timer->OnStartTurnPostEffects(Foe(0));
    }
    EXPECT_TRUE(Foe(0).IsDead);
}

TEST_F(PowerUpsTest, BurstOnceAtTheEnd) {
    Give(Foe(0), R"({"type": "ExplotingOnDeathPowerUp", "damage": 8, "damageElement": "earth", "eventSound": ""})");
    Foe(0).CalculateAndApplyDamage(500, Element::normal, false, true, false);
    EXPECT_EQ(Health(Hero()), 92);
}

// Whatever a hero holds and whatever curses its run: each fight comes to its end, and every hook is heard.
TEST_F(BattleTest, EveryPerkAndCurseFightsToTheEnd) {
    auto fight = [&](const std::string& name, auto prepare) {
        auto hero = MakeHero({knife, lid, charcoal});
        // prepare runs before the enemies are met, so that the meeting already sees the perk or
        // the curse.
        prepare(*hero);
        auto encounter = MeetOnRun(hero, {"MossSnail", "EmberMite"}, 5);
        EXPECT_TRUE(AutomaticBattle::Play(encounter, hero, 5).ended) << name;
    };
    for (auto& perk : Definitions::Folder<Perk>("Perks"))
        fight(perk->name, [&](PlayerState& hero) { hero.baseStats.AddPerk(perk); });
    for (auto& curse : Definitions::Folder<BattleModifier>("Modifiers"))
        fight(curse->name, [&](PlayerState& hero) {
            // GetPlayerPerksModifiers takes no argument, so the hero must hold the curse before it
            // is asked for the perks that come with it.
            hero.AllModifiers = {curse};
            hero.baseStats.AddTemporalPerks(hero.GetPlayerPerksModifiers());
        });
}
