/*
 * Builds the floors of a map from a seed in passes: nodes get their types and data, paths are laid
 * from the entrance to the boss, nodes off the paths are hidden, and last a check retypes what
 * breaks the rules. The check follows the paths, so it can't come before them. One random source
 * serves all passes, so a draw more, or one fewer, changes what comes after it.
 */
#include "modes/tower_map_plan.h"

#include <numeric>

#include "battle/combatants/enemy_ai_base.h"
#include "zones/tower_manager.h"

namespace {

using Node = TowerMapPlan::Node;
using enum TowerNodeType;

bool IsOneOf(TowerNodeType type, std::initializer_list<TowerNodeType> types) {
    return std::ranges::find(types, type) != types.end();
}

// The order of all draws is part of what a seed means.
class TowerArchitect {
public:
    // With 15 definitions the boss is on floor 14, the campfires on 13 and the chests on 15 / 2 +
    // 1 = 8.
    TowerArchitect(int seed, const TowerZoneDefinition& zone, const TowerMapPlan::Definitions& definitions,
                   const WeightedList<WeightedTowerNode>& weights, std::vector<TowerMapPlan::Floor>& floors)
        : random(seed), zone(zone), definitions(definitions), nodesWeightList(weights), floors(floors),
          topFloor(int(definitions.size()) - 1), restFloor(topFloor - 1), chestFloor(int(definitions.size()) / 2 + 1) {}

    void Build(int nodesPerFloor) {
        auto enemies = zone.Clone();
        for (int floor = 0; floor <= topFloor; floor++) {
            bool isSingle = floor == 0 || floor == topFloor;
            floors.emplace_back(isSingle ? 1 : nodesPerFloor);
            for (auto& node : At(floor)) {
                auto drawn = nodesWeightList.Get(&random)->towerNodeType; // also where the floor decides
                Fill(node, TypeOn(floor).value_or(drawn), *enemies, floor, floor);
            }
        }
        ConnectEntrance();
        // Each path runs to the top, so a node without a way on was never reached. The boss floor
        // is left out, having none by nature.
        for (int floor = 0; floor < topFloor; floor++)
            for (auto& node : At(floor)) node.hidden = node.nextNodes.empty();
        // From the bottom up, since a node may retype one on the floor above, which is then
        // checked in its turn. Hidden nodes are checked too and may use draws.
        for (int floor = 0; floor < topFloor; floor++)
            for (auto& node : At(floor)) CheckNodeRules(node, floor);
    }

private:
    TowerMapPlan::Floor& At(int floor) { return floors[size_t(floor)]; }

    std::optional<TowerNodeType> TypeOn(int floor) const {
        if (floor == 0) return Entrance;
        if (floor == 1) return Encounter;
        if (floor == chestFloor) return Chest;
        if (floor == restFloor) return Campfire;
        if (floor == topFloor) return Boss;
        return {};
    }

    void Fill(Node& node, TowerNodeType type, TowerZoneDefinition& enemies, int definition, int floor) {
        node.NodeType = type;
        node.NodeData =
            TowerGeneratedMap::SetupTowerMapTileData(random, enemies, *definitions[size_t(definition)], type, floor);
    }

    // ---- Paths

    std::vector<int> Shuffled(const std::vector<int>& nodes) {
        std::vector<std::pair<float, int>> keys;
        // One draw for each node, and equal keys keep their order, so the same seed gives the same
        // result.
        for (int node : nodes) keys.emplace_back(float(random.NextDouble() * 100), node);
        std::ranges::stable_sort(keys, {}, &std::pair<float, int>::first);
        std::vector<int> shuffled;
        for (auto& [key, node] : keys) shuffled.push_back(node);
        return shuffled;
    }

    void ConnectEntrance() {
        auto exits = size_t(random.Next(4, 6));
        std::vector<int> nodes(At(1).size());
        std::iota(nodes.begin(), nodes.end(), 0);
        nodes = Shuffled(nodes);
        nodes.resize(std::min(exits, nodes.size()));
        // Each path is finished before the next starts, so MayStep sees all the earlier ones.
        for (int node : nodes) {
            At(0)[0].nextNodes.push_back(node);
            SetupNextConection(1, node);
        }
    }

    // A path from there up to the boss.
    void SetupNextConection(int floor, int node) {
        for (; floor < topFloor; floor++) {
            std::vector<int> candidates;
            for (int next = 0; next < int(At(floor + 1).size()); next++)
                if (MayStep(floor, node, next)) candidates.push_back(next);
            int next = Shuffled(candidates)[0]; // straight on is always possible
            At(floor)[size_t(node)].nextNodes.push_back(next);
            node = next;
        }
    }

    // At most one place aside, and never across another path.
    bool MayStep(int floor, int from, int to) {
        if (floor + 1 == topFloor || to == from) return true;
        if (std::abs(to - from) > 1) return false;
        auto& neighbour = At(floor)[size_t(to)].nextNodes;
        // A step from 3 to 2 is barred once node 2 leads to 3 or beyond, since the two would
        // cross; likewise from 2 to 3 once node 3 leads to 2 or below.
        return std::ranges::none_of(neighbour, [&](int next) { return to < from ? next >= from : next <= from; });
    }

    // ---- What must not come early, nor twice

    template <class Accepts> TowerNodeType DrawType(Accepts accepts) {
        auto type = Encounter;
        int draws = 0;
        // Each draw takes its entry out, so rejected ones don't come back; ResetWeights restores
        // them for the next call.
        do type = nodesWeightList.GetAndRemove(&random)->towerNodeType;
        while (!accepts(type) && ++draws < 100);
        nodesWeightList.ResetWeights();
        if (accepts(type)) return type;
        return accepts(Encounter) ? Encounter : Event; // the weights have nothing that fits
    }

    void CheckNodeRules(Node& node, int floor) {
        if (floor == 0 || floor == restFloor) return;
        std::shared_ptr<TowerZoneDefinition> enemies; // all of them again
        auto retype = [&](Node& changed, TowerNodeType type, int definition) {
            if (!enemies) enemies = zone.Clone();
            Fill(changed, type, *enemies, definition, floor);
        };
        // An elite on floor 7 is replaced, one on 8 may stay. The return skips the checks below.
        if ((floor <= 4 && IsOneOf(node.NodeType, {Shop, Campfire})) || (floor <= 7 && node.NodeType == EncounterElite))
            return retype(node, float(random.NextDouble() * 100) < 50 ? Event : Encounter, floor);

        auto& next = node.nextNodes;
        auto& above = At(floor + 1);
        auto typeOf = [&](int index) { return above[size_t(index)].NodeType; };
        bool mayVary = floor + 1 != chestFloor && floor + 1 != restFloor && next.size() > 1;
        if (mayVary && std::ranges::all_of(next, [&](int each) { return typeOf(each) == typeOf(next[0]); })) {
            // The same limits as above, counted for the floor of the changed node: elites from 8,
            // campfires and shops from 5.
            auto type = DrawType([&](TowerNodeType drawn) {
                return drawn != typeOf(next[0]) && (drawn != EncounterElite || floor + 1 >= 8) &&
                       (!IsOneOf(drawn, {Campfire, Shop}) || floor + 1 >= 5);
            });
            retype(above[size_t(next[0])], type, floor + 1);
        }
        // Two of these in a row on a path change the lower one: a shop on 6 below a shop on 7 is
        // drawn anew.
        for (int each : next)
            if (typeOf(each) == node.NodeType && IsOneOf(node.NodeType, {Chest, Campfire, Shop, EncounterElite}))
                retype(node, DrawType([&](TowerNodeType drawn) { return drawn != node.NodeType; }), floor);
    }

    SeededRandom random;
    const TowerZoneDefinition& zone;
    const TowerMapPlan::Definitions& definitions;
    // A copy, since DrawType removes entries from it.
    WeightedList<WeightedTowerNode> nodesWeightList;
    std::vector<TowerMapPlan::Floor>& floors;
    // Members are initialized in this order, and restFloor needs topFloor.
    int topFloor, restFloor, chestFloor;
};

} // namespace

TowerMapPlan::TowerMapPlan(int seed) {
    auto& tower = *TowerManager::Instance();
    TowerArchitect(seed, tower.CurrentTowerZone(), tower.allFloorTowerMapDefinitions, tower.nodesWeightList, floors)
        .Build(tower.totalNodesPerFloor);
}
