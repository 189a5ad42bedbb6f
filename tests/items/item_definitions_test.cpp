// The rules that every authored item keeps.
#include "core/content_fixture.h"
#include "engine/text/texts.h"
#include "items/item_data.h"
#include "items/item_kinds.h"
#include "items/item_manager.h"
#include "modes/daily_challenge_data.h"
#include "perks/statuses/status_effect.h"

namespace {

class ItemDefinitions : public ContentTest {
protected:
    std::vector<Shared<ItemScriptable>> items = Definitions::Folder<ItemScriptable>("Items");

    // Goes on after a broken rule, so one run names each item that breaks it.
    void ExpectAll(const char* rule, const std::function<bool(const ItemScriptable&)>& keeps) {
        for (auto& item : items)
            if (!keeps(*item)) ADD_FAILURE() << item->path << " breaks the rule: " << rule;
    }
};

// The check for an empty list comes first, because statuses[0] would be out of range there.
bool StartsWith(const std::vector<std::shared_ptr<StatusEffect>>& statuses, StatusType type) {
    return !statuses.empty() && statuses[0]->StatusType() == type;
}

} // namespace

TEST_F(ItemDefinitions, KeepTheRulesOfTheirCards) {
    // Without this floor an empty or half-loaded folder would pass the rules below, as there would
    // be little to check.
    ASSERT_GE(items.size(), 300u);
    ExpectAll("numbers start at 1", [](auto& item) { return item.ItemID >= 1; });
    ExpectAll("has a name", [](auto& item) { return Texts::Has("Items", item.Name); });
    ExpectAll("covers whole cells of a 3 x 2 grid, and not all of them", [](auto& item) {
        // The conversion cuts off fractions, so a width of 1.5 becomes 1 and no longer equals the
        // authored size. A card of 3 x 2 is refused because it would fill the grid alone.
        ivec2 cells = item.size;
        return vec2(cells) == item.size && cells.x >= 1 && cells.x <= 3 && cells.y >= 1 && cells.y <= 2 &&
               cells != ivec2(3, 2);
    });
    ExpectAll("one to four energies fire whatever acts", [](auto& item) {
        // An item without actions needs a passive instead, and its cost is not looked at. With
        // actions, the cost has to hold one to four energies.
        return item.baseStats.actions.empty() ? !item.baseStats.Passives.empty()
                                              : item.cost->size() >= 1 && item.cost->size() <= 4;
    });
    ExpectAll("a consumable costs one energy and has one use a turn, two or three in all", [](auto& item) {
        return !item.isConsumable() || (item.cost->size() == 1 && item.UsesPerTurn == 1 && item.baseStats.Uses <= 3);
    });
    ExpectAll("a dart poisons and a torch burns with its first debuff", [](auto& item) {
        // The kind of item decides which status must come first. Other kinds pass.
        if (dynamic_cast<const ItemPoisonDart*>(&item))
            return StartsWith(item.baseStats.actions[0].debuffs, StatusType::Poison);
        if (dynamic_cast<const ItemTorch*>(&item))
            return StartsWith(item.baseStats.actions[0].debuffs, StatusType::Burn);
        return true;
    });
}

TEST_F(ItemDefinitions, LieBesideEachOtherWhereTheyAreLaidOut) {
    auto check = [](const std::string& where, const ItemData& grid) {
        // Collects the cells taken so far in this one grid; a new set for each grid lets different
        // grids use the same cells.
        std::set<std::pair<int, int>> covered;
        for (auto& [name, slot, id, none] : grid.itemData) {
            // A number that no item has makes at() throw, which fails the test as well.
            auto& card = *ItemManager::AllItemsByID().at(id);
            for (int x = 0; x < int(card.size.x); x++)
                for (int y = 0; y < int(card.size.y); y++) {
                    ivec2 cell = ivec2(slot) + ivec2(x, y);
                    // The bounds are tested before the insertion, and emplace reports false for a
                    // cell that is already taken. A card two cells wide in slot {2, 0} reaches x =
                    // 3 and fails, and so does a second card on a covered cell.
                    EXPECT_TRUE(cell.x < 3 && cell.y < 2 && covered.emplace(cell.x, cell.y).second)
                        << where << ": no room for " << card.path;
                }
        }
    };
    // Starting inventories and daily challenges both lay out grids by hand and follow the same
    // rule.
    for (auto& start : Definitions::Folder<StartingInventories>("StartingInventory"))
        for (auto& grid : start->inventories) check(start->path, *grid);
    for (auto& riddle : Definitions::Folder<DailyChallengeData>("DailyChallenges"))
        check(riddle->path, *riddle->inventory);
}

TEST_F(ItemDefinitions, UpgradesAreTheSameThingBetterMade) {
    ExpectAll("fits into the same cells and slots, one rarity higher", [](auto& item) {
        auto& upgrade = item.Upgrade;
        // The costs are compared as lists, so the order of the energies matters too. The same size
        // and category let an upgrade take the place of the old card without moving anything.
        return !upgrade || (upgrade->size == item.size && upgrade->category == item.category &&
                            *upgrade->cost == *item.cost && int(upgrade->rarity) == int(item.rarity) + 1);
    });
    ExpectAll("is seen together with its upgrade", [](auto& item) {
        auto& family = item.familyItems;
        // Looks for the very same upgrade object in the family, not for one with equal values.
        // Items without an upgrade pass.
        return !item.Upgrade || std::find(family.begin(), family.end(), item.Upgrade) != family.end();
    });
}

TEST_F(ItemDefinitions, ChestsHoldEnoughOfEachRarity) {
    auto& registry = Registry();
    // The addresses are listed, so the loop goes over the registry's own chests and not over
    // copies.
    for (auto* chest : {&registry.ChestItems, &registry.AscendedChestItems}) {
        std::map<Rarity, int> counts;
        for (auto& item : *chest) counts[item->rarity]++;
        // The map holds the rarities that occur, so a missing one would not show up as a count of
        // 0 below. At least three must be there before their numbers are checked.
        EXPECT_GE(counts.size(), 3u);
        for (auto& [rarity, count] : counts) EXPECT_GE(count, 4) << NameOf(rarity);
    }
}
