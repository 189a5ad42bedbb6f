// Ways over a map: what the hero can reach, and by which roads.
#include <deque>
#include <set>

#include "map/generated_map.h"

static bool Has(const std::set<const MapTile*>& tiles, const MapTile* tile) { return tiles.count(tile) > 0; }

// Searches outward from one tile, nearer tiles first. An occupied tile blocks the way through but
// still counts as reached when it is the goal, and the first tile may be occupied too.
bool GeneratedMap::Reacheable(const MapTile& from, const MapTile& to) const {
    std::set<const MapTile*> visited;
    std::deque<const MapTile*> next{&from};
    while (!next.empty()) {
        auto* tile = next.front();
        next.pop_front();
        if (tile == &to) return true;
        visited.insert(tile);
        for (auto* neighbour : tile->connectedTiles) {
            if (neighbour == &to) return true;
            if (Has(visited, neighbour) || neighbour->isOcupated) continue;
            if (neighbour == startingTile) return true; // what can be reached is what the start leads to
            next.push_back(neighbour);
        }
    }
    return false;
}

std::vector<MapTileConnection> GeneratedMap::FindWay(MapTile& from, MapTile& to) const {
    // A goal cut off from the start has no way. The result is also empty when both tiles are the
    // same, as the first one is visited at once and then skipped as a neighbour.
    if (!Reacheable(to, *startingTile)) return {};
    std::set<const MapTile*> visited;
    std::map<MapTile*, MapTile*> cameFrom;
    std::deque<MapTile*> next{&from};
    while (!next.empty()) {
        auto* tile = next.front();
        next.pop_front();
        visited.insert(tile);
        for (auto* neighbour : tile->connectedTiles) {
            if (Has(visited, neighbour) || (neighbour->isOcupated && neighbour != &to)) continue;
            if (!Reacheable(*startingTile, *neighbour)) continue;
            cameFrom[neighbour] = tile;
            if (neighbour != &to) {
                next.push_back(neighbour);
                continue;
            }
            std::vector<MapTileConnection> way;
            // Goes back from the goal, so A to C over B is gathered as B-C, A-B and then turned
            // round. It ends because cameFrom leads to tiles taken from the queue earlier.
            for (auto* end = neighbour; end != &from; end = cameFrom[end])
                if (auto* connection = cameFrom[end]->ConnectionTo(*end)) way.push_back(*connection);
            std::reverse(way.begin(), way.end());
            return way;
        }
    }
    return {};
}

std::vector<MapTile*> GeneratedMap::UnlockedTiles(const MapTile* origin) const {
    std::vector<MapTile*> unlocked;
    std::set<const MapTile*> visited;
    std::deque<MapTile*> next{startingTile};
    while (!next.empty()) {
        auto* tile = next.front();
        next.pop_front();
        // Several neighbours may have queued the tile before its first visit.
        if (!visited.insert(tile).second) continue;
        unlocked.push_back(tile);
        // Such a tile is itself in the result, but the search doesn't go on from it.
        if (tile == origin || tile->isOcupated) continue;
        for (auto* neighbour : tile->connectedTiles)
            if (!Has(visited, neighbour)) next.push_back(neighbour);
    }
    return unlocked;
}
