// What the arena's data must keep to, so that no honest run is ever worth more than it was paid.
#include "arena/arena_economy_so.h"

#include "arena/arena_manager.h"
#include "arena/arena_tier_info_asset.h"
#include "battle/combatants/enemy_ai_base.h"
#include "classes/class_scriptable.h"
#include "core/content_fixture.h"
#include "engine/text/texts.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "perks/powerups/perk.h"

namespace {

// Holds the arena's data against the rules that its economy rests on, without playing a run. The
// tests read the shared economy asset, the class definitions and the list of tiers, and go through
// them entry by entry. They compare prices with returns, the cost of levels with the gold of a
// whole run, and the pools for drawing with what may be drawn from them.
class ArenaEconomy : public ContentTest {
protected:
    const ArenaEconomySO& economy = ArenaEconomySO::Get();
    static constexpr Rarity rarities[]{Rarity::COMMON, Rarity::UNCOMMON, Rarity::RARE, Rarity::EPIC, Rarity::LEGENDARY};
};

TEST_F(ArenaEconomy, NothingGrowsInValueByTrade) {
    for (auto rarity : rarities) {
        // Selling always brings something, but never more than the card's price, or buying and
        // selling would make gold.
        EXPECT_GE(economy.GetTrashValue(rarity), 1);
        EXPECT_LE(economy.GetTrashValue(rarity), economy.GetItemCost(rarity));
    }
    for (auto& offered : economy.allItemsInArena)
        for (auto item = offered; item->Upgrade; item = item->Upgrade)
            EXPECT_GE(economy.GetUpgradeValue(item->rarity) + economy.GetItemCost(item->rarity),
                      economy.GetItemCost(item->Upgrade->rarity))
                << item->path;
    EXPECT_GE(economy.GoldPerRound, 10);
}

TEST_F(ArenaEconomy, HeroesStartWithNothingAndLearnInWholeSteps) {
    auto classes = Definitions::Folder<ClassScriptable>("ArenaClassData");
    ASSERT_EQ(classes.size(), 8u);
    for (auto& definition : classes) {
        SCOPED_TRACE(definition->path);
        EXPECT_EQ(definition->baseStats.Level, 1);
        // The backpack may be missing altogether, but the inventory must exist, if only empty.
        EXPECT_TRUE(!definition->startingBackpack || definition->startingBackpack->itemData.empty());
        EXPECT_TRUE(definition->startingInventory->itemData.empty());
        auto& thresholds = definition->LevelThresholds;
        // Counts down the gold of all rounds. Once it is below 0, no hero could pay for further
        // levels, and their thresholds are not checked.
        int left = economy.GoldPerRound * ArenaManager::TOTAL_ROUNDS; // nobody learns more than it pays for
        for (size_t level = 0; level < thresholds.size() && left >= 0; level++) {
            auto& offer = economy.GetExpCost(int(level));
            // Has to stop the test when it fails, since the experience is a divisor just below.
            ASSERT_GE(offer.Exp, 1);
            EXPECT_GE(offer.Cost, 1);
            // A threshold of 12 with 4 experience per purchase takes three purchases. With 10 a
            // part of the last purchase would be left over.
            EXPECT_EQ(thresholds[level] % offer.Exp, 0) << "level " << level + 1;
            left -= thresholds[level] / offer.Exp * offer.Cost;
        }
    }
}

TEST_F(ArenaEconomy, HasWhateverItMayDraw) {
    auto offers = [&](Rarity rarity) {
        return std::ranges::any_of(economy.allItemsInArena, [&](auto& item) { return item->rarity == rarity; });
    };
    for (auto rarity : rarities) EXPECT_TRUE(offers(rarity));
    for (auto type : {EnemyType::Companion, EnemyType::Common, EnemyType::Elite, EnemyType::Boss})
        EXPECT_TRUE(
            std::ranges::any_of(economy.allEnemiesForNecro, [&](auto& enemy) { return enemy->enemyType == type; }));
    EXPECT_GE(std::ranges::count_if(economy.allArenaPerks, [](auto& perk) { return perk->MinimunLevel <= 1; }), 12);
}

TEST_F(ArenaEconomy, BowlsGrowWithThePoints) {
    auto& tiers = ArenaTierInfoAsset::All();
    // The entry at index 1 is used below, so a list too short must end the test here.
    ASSERT_GE(tiers.size(), 5u);
    EXPECT_GT(tiers[1]->baseEloRating, 10) << "else a new account is promoted at once";
    for (auto& tier : tiers) EXPECT_TRUE(Texts::Has("Arena", tier->name)) << tier->name;
    // Points below 0 belong to the first tier and points beyond the last bound to the last. A
    // bound belongs to the upper tier: 49.5 is still the first, 50 already the second. Comparing
    // addresses shows that Of returns the entries of All themselves.
    EXPECT_EQ(&ArenaTierInfoAsset::Of(-5), tiers.front().get());
    EXPECT_EQ(&ArenaTierInfoAsset::Of(49.5), tiers[0].get());
    EXPECT_EQ(&ArenaTierInfoAsset::Of(50), tiers[1].get());
    EXPECT_EQ(&ArenaTierInfoAsset::Of(99999), tiers.back().get());
}

} // namespace
