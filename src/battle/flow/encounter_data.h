// One battle before it begins: who fights, where, and by which seed.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/ref.h"

class AllyScriptable;
class EnemyAIBase;
class PlayerState;
class ZoneDefinition;

class EncounterData : public Referable {
public:
    bool IsBossEncounter;
    int Seed;
    std::vector<std::shared_ptr<EnemyAIBase>> EnemyBrainInstance; // made for this battle, in the order of their places
    std::shared_ptr<const AllyScriptable> ForcedAllyDefinition;   // or none
    std::string Enviroment;                                       // template of the backdrop
    bool arenaMode;

    // enemyState: none, or for each enemy the saved hero that fights in its place, or none.
    // zoneDefinition: none for that of the run.
    EncounterData(const std::vector<std::shared_ptr<const EnemyAIBase>>& enemies, const std::string& environmentName,
                  bool arenaMode, bool isBossEncounter, int seed,
                  const std::vector<std::shared_ptr<PlayerState>>& enemyState = {},
                  const ZoneDefinition* zoneDefinition = nullptr,
                  std::shared_ptr<const AllyScriptable> forcedForcedAlly = nullptr);

    void MakeEnemies(); // again, after their definitions were changed; saved heroes stay

private:
    std::vector<std::shared_ptr<const EnemyAIBase>> definitions; // none for a saved hero
    const ZoneDefinition* zoneDefinition;
};
