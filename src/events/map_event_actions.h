// The MapEventActions that other code has to name, to fill them in. All others are declared in the .cpp files beside
// this one and named by data only.
#pragma once

#include "events/map_event_asset.h"

class AllyScriptable;
class EnemyAIBase;
class EncounterData;
class ItemScriptable;
class MapTile;
class Modifier;
class Perk;

// Marks what a random reward may be.
class MapEventActionRewardBase : public MapEventAction {
public:
    REFLECTED(MapEventActionRewardBase)
};

class MapEventActionGiveCustomGold : public MapEventAction {
public:
    REFLECTED_TYPE(MapEventActionGiveCustomGold)
    float goldToGive = 0;

    void Setup(MapEventButton& button) override;
    void Execute() override;
};

class MapEventActionGiveCustomItem : public MapEventAction {
public:
    REFLECTED_TYPE(MapEventActionGiveCustomItem)
    Shared<ItemScriptable> itemToGive;

    void Setup(MapEventButton& button) override;
    void Execute() override;
};

class MapEventActionGiveCustomPerk : public MapEventAction {
public:
    REFLECTED_TYPE(MapEventActionGiveCustomPerk)
    Shared<Perk> perkToGive;

    void Setup(MapEventButton& button) override;
    void Execute() override;
};

class MapEventActionItemsSelection : public MapEventAction {
public:
    REFLECTED_TYPE(MapEventActionItemsSelection)
    std::vector<Shared<ItemScriptable>> itemsToSelectFrom;

    void Execute() override;
};

class MapEventActionRemoveModifier : public MapEventAction {
public:
    REFLECTED_TYPE(MapEventActionRemoveModifier)
    Shared<Modifier> modifierToRemove;

    void Setup(MapEventButton& button) override;
    void Execute() override;
};

// A fight against the hero's own reflection.
class MapEventActionFightClone : public MapEventAction {
public:
    REFLECTED_TYPE(MapEventActionFightClone)

    void Setup(MapEventButton& button) override;
    void Execute() override;

    // The same one whenever the same hero asks on the same tile.
    std::shared_ptr<EncounterData> MakeEncounter(const MapTile& tile) const;
    std::shared_ptr<EncounterData> MakeEncounter(int seed, const std::string& environment) const;
    // The one that such an enemy stands for; none for all others.
    static const MapEventActionFightClone* Find(std::string_view enemyID);

private:
    float hpMultiplier = 1;
    int lessEnergiesToDraw = 0, minEnergiesToDraw = 0;
    Shared<EnemyAIBase> doppelganger;
};
