/*
 * Tests how perks, curses and zones change a character's numbers. Perks are read from JSON and
 * added either for good with AddPerk or as the perks of curses with AddTemporalPerks; the derived
 * values are then computed from both groups. The order of perks matters, because every step of the
 * fold works on the result of the one before.
 */
#include "core/character_stats.h"

#include <gtest/gtest.h>

#include "engine/json.h"
#include "perks/powerups/battle_power_up.h"
#include "perks/powerups/perk.h"
#include "zones/zone_definition.h"

namespace {

// Goes through the JSON reader, which picks the class of each power-up by its "type". Perks made
// without an id all share id 1.
Shared<Perk> MakePerk(const std::string& powerUps, int id = 1) {
    Shared<Perk> perk;
    ReadValue(Json{{"type", "Perk"}, {"ID", id}, {"allPowerUps", Json::parse(powerUps)}}, perk);
    return perk;
}

const char* flat2 = R"([{"type": "StatPowerUp", "ExtraFlatHP": 2}])";
const char* quarter = R"([{"type": "StatPowerUp", "ExtraPercentHP": 0.25}])";

CharacterStats Stats(float hp = 100) {
    CharacterStats stats;
    stats.BaseMaxHp = stats.CurrentHP = hp;
    stats.BaseEnergyDraw = 3;
    return stats;
}

} // namespace

TEST(CharacterStats, FoldsPerksIntoTheMaximumInTheirOrder) {
    auto stats = Stats();
    stats.AddPerk({MakePerk(flat2), MakePerk(quarter), MakePerk(quarter)});
    EXPECT_EQ(stats.MaxHP(), 160); // 102, 128, 160
    // Current health gained the flat 2 but nothing from the percentages.
    EXPECT_EQ(stats.CurrentHP, 102);

    stats = Stats();
    stats.AddPerk({MakePerk(quarter), MakePerk(quarter), MakePerk(flat2)});
    EXPECT_EQ(stats.MaxHP(), 158); // 125, 156, 158

    stats = Stats();
    stats.AddPerk(MakePerk(quarter));
    stats.AddTemporalPerks({MakePerk(flat2)});
    // (100 + 2) * 1.25 is 127.5, which becomes 128; the other order would give 125 + 2 = 127.
    EXPECT_EQ(stats.MaxHP(), 128); // those of curses come first
}

TEST(CharacterStats, KeepsWhatCursesGiveApart) {
    auto stats = Stats();
    auto energies = MakePerk(
        R"([{"type": "StatPowerUp", "ExtraEnergies": 2, "ExtraAllyCount": 1, "EnergiesToAddToPool": ["RedEnergy"]}])",
        348066);
    stats.AddTemporalPerks({energies});
    EXPECT_EQ(stats.EnergyDraw(), 5);
    EXPECT_EQ(stats.MaxAlliesCount(), 1);
    EXPECT_EQ(stats.TemporalPerksDeckStored.size(), 1u);
    EXPECT_TRUE(stats.EnergyDeckStored.empty());
    EXPECT_FALSE(stats.HasArmoredPerk());
    // A clone leaves the perks of curses behind.
    EXPECT_EQ(stats.Clone().EnergyDraw(), 3);

    // The call replaces the earlier temporal perks, so an empty list takes them all away.
    stats.AddTemporalPerks({});
    EXPECT_EQ(stats.EnergyDraw(), 3);
    stats.AddPerk(energies);
    EXPECT_TRUE(stats.HasArmoredPerk());
    EXPECT_EQ(stats.EnergyDeckStored.size(), 1u);
}

TEST(CharacterStats, ListsMapPowerUpsOfCursesFirstAndEachGroupByOrder) {
    auto greedy = [](int order) { return R"([{"type": "GreedyPowerUp", "Order": )" + std::to_string(order) + "}]"; };
    auto stats = Stats();
    stats.AddPerk({MakePerk(greedy(4)), MakePerk(greedy(9))});
    stats.AddTemporalPerks({MakePerk(greedy(1))});
    std::vector<int> orders;
    for (auto& powerUp : stats.GetAllMapPowerUps()) orders.push_back(powerUp->Order);
    // Inside a group the higher Order comes first, whatever the order of adding.
    EXPECT_EQ(orders, (std::vector{1, 9, 4}));
}

TEST(CharacterStats, GrowsWithZoneAndLevel) {
    ZoneDefinition zone;
    zone.extraHPPercentPerLevel = 0.125f; // 2.5 a level, which is 2
    zone.extraFlatHP = 5;
    zone.enemyExtraEnergies = -5;
    auto grown = Stats(20).CloneApplyZoneDefinition(zone, 3);
    // Level 3 counts two steps above the first: 20 + 5 + 2 * 2 = 29.
    EXPECT_EQ(grown.MaxHP(), 29);
    EXPECT_EQ(grown.CurrentHP, 29);
    // 3 - 5 would be -2, but the draw stays at least 1.
    EXPECT_EQ(grown.EnergyDraw(), 1);
}
