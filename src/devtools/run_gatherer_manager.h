// Notes for the balance how runs go: what the hero is made of at the end of each map, and what each battle cost him.
// Lives as long as the developer's panel, and forgets with it; the last launch can be read in the preferences.
#pragma once

#include "core/common_types.h"
#include "engine/scenes.h"

struct OnRunCompleted;

struct GathererEnemyDamage {
    std::string enemyName; // "Moss snail/Aphid"
    float damage = 0;      // negative when life was lost

    REFLECTED(GathererEnemyDamage)
};

struct GathererMapData {
    std::vector<GathererEnemyDamage> enemyDamages;
    std::vector<EnergyType> currentDeck;
    std::vector<int> inventoryIDs, itemSlotX, itemSlotY; // one each for every card
    std::vector<int> perks;
    int playerLevel = 0;
    float playerHP = 0, playerMaxHP = 0;

    REFLECTED(GathererMapData)
};

struct GathererRunData {
    bool won = false;
    std::string zone;
    std::vector<GathererMapData> maps;
    bool shrineUpgrade = false;

    REFLECTED(GathererRunData)
};

class RunGathererManager : public Component, public Single<RunGathererManager> {
public:
    REFLECTED_TYPE(RunGathererManager)

    GathererRunData currentRun;
    GathererMapData currentMap;
    std::vector<GathererRunData> allRuns;

    void DeleteData();

protected:
    void Awake() override;

private:
    void OnRunRestartedHandler();
    void OnEnterMapHandler() { isMapNoted = false; }
    void OnStartBattleHandler();
    void OnEndBattleHandler();
    void OnMapCompletedHandler();
    void OnRunCompletedHandler(const OnRunCompleted& onRunCompleted);
    void AddMapData();

    float playerHPOnBattleStart = 0;
    bool isMapNoted = false; // the hero has left it, or its run has ended
};
