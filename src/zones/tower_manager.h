// The endless tower: the curses that its floors offer, and what each is worth when the climb ends.
#pragma once

#include "core/common_types.h"
#include "core/weighted_list.h"
#include "engine/definition.h"
#include "engine/scenes.h"
#include "zones/tower_map_definition.h"

class Modifier;
class PlayerStateData;
class TowerZoneDefinition;
class ZoneDefinition;
enum class ModifierType;
struct TowerState;

struct TowerModifierReward {
    Rarity rarity = Rarity::COMMON;
    float goldReward = 0;

    REFLECTED(TowerModifierReward)
};

class TowerManager : public Component, public Single<TowerManager> {
public:
    REFLECTED_TYPE(TowerManager)

    std::vector<Shared<TowerZoneDefinition>> allTowerZonesByDifficulty; // the easiest first
    std::vector<Shared<TowerMapDefinition>> allFloorTowerMapDefinitions;
    WeightedList<WeightedTowerNode> nodesWeightList; // where a floor doesn't ask for its own kind
    int totalNodesPerFloor = 1;

    static TowerState* TowerOf(const PlayerStateData& champion); // or none
    static TowerState* SelectedTowerState();                     // of the champion who is climbing; none on other runs
    static int Resets(); // how often this climb was begun anew; 0 when nobody climbs
    static int Height(); // all floors climbed so far, those before a new beginning included
    const TowerZoneDefinition& CurrentTowerZone() const;
    void SetDifficulty(const PlayerStateData& champion, const ZoneDefinition& zone); // saves
    void AddAResetToTheCurrentTower();                                               // from the bottom again; saves

    // Ids of two curses at most, of different types and none of these. One that the hero carries comes stronger.
    std::vector<int> GetCurrentFloorModifiers(const std::vector<ModifierType>& exceptList) const;
    // All of that rarity whose type the hero doesn't carry, in a random order.
    std::vector<int> GetAllNotOwnedModifiers(Rarity rarity) const;

    float GetModifierGoldReward(const Modifier& modifier) const;

protected:
    void Awake() override;

private:
    std::vector<TowerModifierReward> towerModifierRewards;
};
