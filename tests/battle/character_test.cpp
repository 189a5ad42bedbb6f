/*
 * Checks how a single character takes damage, heals, dies and holds statuses. The fixture sets up
 * a hero and one snail but doesn't begin the battle, so no turn changes the numbers between a step
 * and its check. The tests write straight into currentStats, call the character and read the same
 * stats again.
 */
#include "battle/battle_fixture.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/player.h"
#include "battle/flow/enemy_battle_manager.h"
#include "perks/statuses/status_effect.h"

namespace {

class CharacterTest : public BattleTest {
protected:
    CharacterTest() { SetUpBattle({"MossSnail"}); }
};

// One blow with the shield before it and what must be left after it; the name is shown when a row
// fails.
struct Hit {
    const char* name;
    float damage;
    Element element;
    bool pierces;
    float shield;
    float healthLost, shieldLeft;
};

} // namespace

TEST_F(CharacterTest, TakesHitsAfterItsElementsAndItsShield) {
    auto& stats = *Hero().currentStats;
    stats.weakElements = {Element::fire};
    stats.strongElements = {Element::ice};
    // Fire at half as much again gives 10.5, which becomes 10. A piercing 4 counts as 8 against
    // the shield of 5 and leaves 3 for the health, but without a shield it stays 4.
    for (auto& hit : std::vector<Hit>{
             {"half of 10.5 goes to the even number", 7, Element::fire, false, 0, 10, 0},
             {"resisted", 7, Element::ice, false, 0, 5, 0},
             {"the shield holds", 3, Element::normal, false, 5, 0, 2},
             {"piercing counts double against a shield", 4, Element::normal, true, 5, 3, 0},
             {"exactly the shield", 5, Element::normal, false, 5, 0, 0},
             {"piercing without a shield", 4, Element::normal, true, 0, 4, 0},
         }) {
        // Health and shield are set anew for each row, so the rows don't depend on their order.
        stats.CurrentHP = 50;
        stats.CurrentShield = hit.shield;
        Hero().CalculateAndApplyDamage(hit.damage, hit.element, hit.pierces, false, false);
        EXPECT_EQ(50 - stats.CurrentHP, hit.healthLost) << hit.name;
        EXPECT_EQ(stats.CurrentShield, hit.shieldLeft) << hit.name;
    }
}

TEST_F(CharacterTest, CountsOnlyTheHealthThatItGotBack) {
    auto& stats = *Hero().currentStats;
    stats.CurrentHP = 45;
    Hero().Heal(10);
    EXPECT_EQ(stats.CurrentHP, 50);
    // From 45 to the maximum of 50 only 5 of the 10 points had an effect, and only those are
    // counted.
    EXPECT_EQ(Hero().TotalHealedDuringBattle, 5);
}

TEST_F(CharacterTest, DiesOnce) {
    struct : Referable {
        int count = 0;
    } deaths;
    Foe(0).OnDie.Add(&deaths, [&](Character*) { deaths.count++; });
    Foe(0).CalculateAndApplyDamage(500, Element::normal, false, true, false);
    // He is dead already, so this second death must raise no event.
    Foe(0).Kill();
    EXPECT_EQ(deaths.count, 1);
    EXPECT_EQ(Foe(0).currentStats->CurrentHP, 0);
    EXPECT_TRUE(Hero().targets.empty());
}

TEST_F(CharacterTest, StacksAStatusInPlaceOfTheLiveOne) {
    auto weaken = Definitions::Find<StatusEffect>("Statuses/Weaken_1");
    ASSERT_TRUE(weaken);
    Hero().ApplyStatusEffect({weaken->Clone()}, &Foe(0));
    auto first = Hero().currentStats->statusEffects.at(0);
    Hero().ApplyStatusEffect({weaken->Clone()}, &Foe(0));
    auto& held = Hero().currentStats->statusEffects;
    ASSERT_EQ(held.size(), 1u);
    // Stacking puts a new object with both stacks into the list, so a pointer kept from before no
    // longer names the live status.
    EXPECT_NE(held[0], first);
    EXPECT_EQ(held[0]->CurrentStacks, 2);

    // A status that has run out stays in the list until UpdateStatus removes it.
    held[0]->Duration = 0;
    Hero().UpdateStatus();
    EXPECT_TRUE(held.empty());
}
