/*
 * Checks the numbers of items without a battle: copies, prices, scores, and what energies and
 * gestures add or take away. Items keep authored base stats and working current stats, and
 * UpdateStats makes the second from the first, so changes to the current ones last until it is
 * called. Energies and gestures change an action in place, which is why the tests build new
 * actions where they need a known start. Several expected values depend on halves being rounded to
 * the even number.
 */
#include "core/content_fixture.h"
#include "items/item_kinds.h"
#include "items/item_manager.h"
#include "perks/statuses/burn_status.h"
#include "perks/statuses/poison_status.h"

namespace {

struct ItemScriptableTest : ContentTest {
    static ItemAction Action(float damage, float shield = 0, float heal = 0) {
        ItemAction action;
        action.DamageStat = damage;
        action.ShieldStat = shield;
        action.HealStat = heal;
        return action;
    }
    // The clone matters because the tests write to the statuses. The name is made a string first,
    // since a literal and a string_view can't be joined with a plus.
    static std::shared_ptr<StatusEffect> Status(std::string_view name) {
        return Definitions::Find<StatusEffect>("Statuses/" + std::string(name))->Clone();
    }
};

} // namespace

TEST_F(ItemScriptableTest, CopiesAreWorkedOnAndTheDefinitionStays) {
    auto definition = ItemManager::AllItemsByID().at(211);
    auto copy = definition->Clone();
    EXPECT_TRUE(copy->baseStats.actions[0].FromItem);
    // Compares the pointers: a copy shares its cost list with the definition, so a change to the
    // list through one of them shows in both.
    EXPECT_EQ(copy->cost, definition->cost) << "one list for all";

    copy->UpdateStats();
    // The 100 is written to the current stats and disappears at the next UpdateStats, while the
    // definition keeps its damage.
    copy->currentStats.actions[0].DamageStat.CurrentValue = 100;
    copy->UpdateStats();
    EXPECT_EQ(copy->currentStats.actions[0].Damage(), definition->baseStats.actions[0].Damage());
}

TEST_F(ItemScriptableTest, PricesFollowTheRarity) {
    std::vector<int> prices;
    ItemBase item;
    for (int rarity = 0; rarity < 5; rarity++) {
        item.rarity = Rarity(rarity);
        // The price is 20 plus 25 for each step of rarity, so the third one costs 20 + 2 * 25 =
        // 70.
        prices.push_back(item.baseGoldCost());
    }
    EXPECT_EQ(prices, (std::vector{20, 45, 70, 95, 120}));
}

TEST_F(ItemScriptableTest, ColoursCountByTheirShareOfTheCostOnceTheShrineIsBuilt) {
    using enum EnergyType;
    ItemBase item;
    *item.cost = {RedEnergy, WhiteEnergy};
    item.energyInfluenceMultiplier = 1;
    item.baseStats.actions = {Action(5)};
    auto damage = [&] {
        // Starts again from the base damage of 5, so repeated calls don't pile up their bonus.
        item.UpdateStats();
        item.ModifyItemByEnergies({RedEnergy, RedEnergy, GreenEnergy, WhiteEnergy}, true);
        return item.currentStats.actions[0].Damage();
    };
    Account().TownHallUpgrades.PurchasedUpgrades = {};
    EXPECT_EQ(damage(), 5);
    // Without this upgrade the four energies add nothing; with it, the same energies raise 5 to 7.
    Account().TownHallUpgrades.PurchasedUpgrades = {38614};
    EXPECT_EQ(damage(), 7);
    EXPECT_EQ(damage(), 7) << "it doesn't add up";
    item.cost->clear();
    // An empty cost has no shares to count, so the bonus has to be 0 even with the upgrade.
    EXPECT_EQ(damage(), 5);
}

TEST_F(ItemScriptableTest, EnergiesStrengthenWhatIsThere) {
    auto action = Action(5, 8);
    action.ModifyStatsByEnergies(2.5f, 0, 0, 3.5f, 1);
    EXPECT_EQ(action.Damage(), 5 + 2 + 4) << "halves go to the even number";
    EXPECT_EQ(action.ShieldAmount(), 8 + 2 + 4);
    // A stat of 0 stays 0: energies don't give an action healing that it didn't have.
    EXPECT_EQ(action.Heal(), 0);
}

TEST_F(ItemScriptableTest, EnergiesAddStatusesOfAKindOnce) {
    auto action = Action(0);
    action.debuffs = {Status("Burn_1"), Status("Burn_1"), Status("Poison_2")};
    for (auto& status : action.debuffs) status->EfficiencyMultiplier = 1;
    // Two more statuses come for each kind, not for each entry. Two burns become 4 and one poison
    // becomes 3, which makes 7; counting per entry would give 6 burns.
    action.ModifyStatsByEnergies(2, 0, 0, 0, 1);
    auto burns = std::count_if(action.debuffs.begin(), action.debuffs.end(),
                               [](auto& status) { return status->StatusType() == StatusType::Burn; });
    EXPECT_EQ(burns, 4);
    EXPECT_EQ(action.debuffs.size(), 7u);
    static_cast<BurnStatus&>(*action.debuffs[0]).itemsToApply++; // by a perk
    // Merging leaves one status per kind. The burns add up to 4 * 1 + 1 = 5, and the second call
    // gives the same sum because merging does not change the list.
    EXPECT_EQ(action.GetDebuffsMerged().size(), 2u);
    EXPECT_EQ(static_cast<BurnStatus&>(*action.GetDebuffsMerged()[0]).CardCount(), 5);
}

TEST_F(ItemScriptableTest, ScoresWeighWhatAnItemDoes) {
    ItemBase item;
    auto cure = Action(0, 0, 10);
    // Healing aimed at the user counts as defence and leaves the offence at 0.
    cure.self = true;
    item.currentStats.actions = {cure};
    EXPECT_EQ(item.OffenceScore(), 0);
    EXPECT_EQ(item.DefenseScore(), 10);

    auto hit = Action(10);
    hit.pierceDamage = true;
    hit.debuffs = {Status("Stun_1"), Status("DryingOut")}; // the last one has no weight
    item.currentStats.actions = {hit};
    // The parts add up to 16.8, and the status without weight adds nothing.
    EXPECT_FLOAT_EQ(item.OffenceScore(), 7 + 5 + 8 * 0.6f);
}

TEST_F(ItemScriptableTest, GesturesMakeActionsStrongerOrWeaker) {
    struct Case {
        float result, sword, shield;
    };
    // The first entry names its type so that the others can be written in braces. Results of 0.9
    // and 0.5 leave the stats at 9 and 8, a 1 raises them, and 0.1 and 0 lower them.
    for (auto& [result, sword, shield] : {Case{1, 11, 12}, {0.9f, 9, 8}, {0.5f, 9, 8}, {0.1f, 7, 6}, {0, 4, 1}}) {
        // New actions for each result, because ApplyChallenge changes the one it gets and the
        // bonuses would add up.
        auto hit = Action(9), guard = Action(0, 8);
        ItemSword().ApplyChallenge(hit, result);
        ItemShield().ApplyChallenge(guard, result);
        EXPECT_EQ(hit.Damage(), sword) << result;
        EXPECT_EQ(guard.ShieldAmount(), shield) << result;
    }
}

TEST_F(ItemScriptableTest, GesturesChangeTheFirstPoisonOrBurn) {
    auto dart = Action(2);
    ItemPoisonDart().ApplyChallenge(dart, 1);
    EXPECT_EQ(dart.Damage(), 4) << "also without a debuff";

    dart.debuffs = {Status("Poison_2")};
    // Looks the status up in the list again at each call, so it reads what lies there after the
    // latest gesture.
    auto poison = [&] { return std::dynamic_pointer_cast<PoisonStatus>(dart.debuffs[0])->poison; };
    ItemPoisonDart().ApplyChallenge(dart, 1);
    EXPECT_EQ(poison(), 3);
    // The gestures build on each other here: the perfect one made 2 into 3, and the failed one
    // takes 3 down to 1.
    ItemPoisonDart().ApplyChallenge(dart, 0);
    EXPECT_EQ(poison(), 1);

    auto torch = Action(3);
    torch.debuffs = {Status("Burn_1")};
    ItemTorch().ApplyChallenge(torch, 0.1f);
    EXPECT_EQ(std::dynamic_pointer_cast<BurnStatus>(torch.debuffs[0])->burnDamage, 3);
}
