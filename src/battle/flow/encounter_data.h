// One battle before it begins: who fights, where, by which seed, and what for.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "battle/combatants/enemy_strength.h"
#include "engine/definition.h"
#include "engine/ref.h"

class AllyScriptable;
class BattlePurpose;
class EnemyAIBase;
class PlayerState;

// What an encounter is made from. Only the enemies are a must.
struct Encounter {
    std::vector<Shared<EnemyAIBase>> enemies;
    std::vector<std::shared_ptr<PlayerState>> heroes; // for each enemy the saved hero that fights in its place, or none
    std::string environment = "Colliseum_environment";
    int seed = 0;
    bool isBoss = false;
    bool arenaMode = false;                 // nobody has a say: both sides play by themselves
    const ZoneDefinition* zone = nullptr;   // none: that of the run
    Shared<AllyScriptable> ally;            // who helps from the first turn on
    std::shared_ptr<BattlePurpose> purpose; // none: a stop on a run's way
};

class EncounterData : public Referable {
public:
    bool IsBossEncounter;
    int Seed;
    std::vector<std::shared_ptr<EnemyAIBase>> EnemyBrainInstance; // made for this battle, in the order of their places
    Shared<AllyScriptable> ForcedAllyDefinition;                  // or none
    std::string Enviroment;                                       // template of the backdrop
    bool arenaMode;
    std::shared_ptr<BattlePurpose> purpose;
    EnemyStrength strength; // as the run stood when the encounter was made

    explicit EncounterData(const Encounter& encounter);
    EncounterData(const std::vector<Shared<EnemyAIBase>>& enemies, const std::string& environmentName, bool arenaMode,
                  bool isBossEncounter, int seed)
        : EncounterData(Encounter{.enemies = enemies,
                                  .environment = environmentName,
                                  .seed = seed,
                                  .isBoss = isBossEncounter,
                                  .arenaMode = arenaMode}) {}

    void MakeEnemies(); // again, after their definitions were changed; saved heroes stay

private:
    std::vector<Shared<EnemyAIBase>> definitions; // none for a saved hero
};
