/*
 * Asks for tower plans by seed and checks them in two ways: as flat text, to compare whole plans,
 * and floor by floor, against the allowed kinds of node and the rules for links. The fixture
 * starts the game with one champion and enters his tower state in the account before the game is
 * set up for him. The floors are walked upward, as each one's visible nodes are known only from
 * the links below.
 */
#include "modes/tower_map_plan.h"

#include "battle/combatants/enemy_ai_base.h"
#include "core/game_test.h"
#include "zones/tower_manager.h"
#include "zones/tower_map_definition.h"
#include "zones/zone_definition.h"

namespace {

using enum TowerNodeType;

class TowerMapPlanTest : public GameTest {
protected:
    void SetUp() override {
        ASSERT_LT(StartGame(), 5);
        auto champion = NewHero();
        champion->isChampion = true;
        Account().AllTowerStates.push_back({.Champion = champion});
        Saves().InitBaseState(champion);
        Game().SetupState(champion);
    }
    static TowerMapPlan Plan(int seed) { return TowerMapPlan(seed); }
    static std::string Text(const TowerMapPlan& plan) {
        std::string text;
        for (auto& floor : plan.floors)
            for (auto& node : floor)
                text += std::string(NameOf(node.NodeType)) + ToSaveText(node.NodeData) + ToSaveText(node.nextNodes) +
                        (node.hidden ? "-" : "+");
        return text;
    }
};

constexpr int seeds[]{INT32_MIN, -1, 0, 2, 20260101};

TEST_F(TowerMapPlanTest, IsTheSameForTheSameSeed) {
    std::set<std::string> plans;
    for (int seed : seeds) plans.insert(Text(Plan(seed)));
    // The set drops equal texts, so five seeds must leave five entries; two seeds with the same
    // plan would leave four.
    EXPECT_EQ(plans.size(), std::size(seeds));
    for (int seed : seeds) EXPECT_TRUE(plans.contains(Text(Plan(seed)))) << seed;
}

std::set<TowerNodeType> KindsOn(size_t floor) {
    switch (floor) {
    case 0: return {Entrance};
    case 1: return {Encounter};
    case 8: return {Chest};
    case 13: return {Campfire};
    case 14: return {Boss};
    default: break;
    }
    // Here remain floors 2 to 4; 5 to 7 and 9 to 12 fall through to the wider set. These are the
    // kinds a floor may hold, not ones it must.
    if (floor <= 4) return {Encounter, Event};
    return {Encounter, Event, EncounterElite, Shop, Campfire};
}

void ExpectRightKinds(const TowerMapPlan& plan) {
    for (size_t floor = 0; floor < plan.floors.size(); floor++)
        for (auto& node : plan.floors[floor]) {
            EXPECT_TRUE(KindsOn(floor).contains(node.NodeType)) << floor;
            // Hidden nodes are checked too: they need data like the visible ones.
            EXPECT_EQ(node.NodeData.data.empty(), node.NodeType == Entrance);
        }
}

// All that can be seen can be reached, leads to the boss, and nobody's way crosses another's.
void ExpectSoundPaths(const TowerMapPlan& plan) {
    std::set<int> exits(plan.floors[0][0].nextNodes.begin(), plan.floors[0][0].nextNodes.end()), reached = exits;
    EXPECT_TRUE(exits.size() == 4 || exits.size() == 5);
    for (size_t floor = 1; floor + 1 < plan.floors.size(); floor++) {
        auto& nodes = plan.floors[floor];
        std::set<int> next;
        int furthest = 0;
        for (int i = 0; i < int(nodes.size()); i++) {
            auto& node = nodes[size_t(i)];
            EXPECT_EQ(node.hidden, !reached.contains(i));
            EXPECT_EQ(node.hidden, node.nextNodes.empty());
            // The floor below the boss skips the span check: a node 4 that leads to a boss at
            // index 0 would break the lower limit of 3.
            if (node.hidden || floor + 2 == plan.floors.size()) continue;
            auto [least, most] = std::minmax_element(node.nextNodes.begin(), node.nextNodes.end());
            // If node 1 leads to 1 and 2, node 2 may start at 2 but not at 1: sharing a target is
            // allowed, crossing isn't.
            EXPECT_GE(*least, std::max(i - 1, furthest));
            EXPECT_LE(*most, i + 1);
            furthest = *most;
            next.insert(node.nextNodes.begin(), node.nextNodes.end());
        }
        reached = next;
    }
}

TEST_F(TowerMapPlanTest, KeepsItsRulesWhateverTheSeed) {
    for (int seed = -1000; seed <= 0 && !HasFailure(); seed++) {
        SCOPED_TRACE(seed);
        auto plan = Plan(seed);
        // Must stop here on failure, because the helpers index the floors without asking whether
        // they exist.
        ASSERT_EQ(plan.floors.size(), 15u);
        ExpectRightKinds(plan);
        ExpectSoundPaths(plan);
    }
}

} // namespace
