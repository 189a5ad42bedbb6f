#include "battle/flow/encounter_data.h"

#include "battle/combatants/enemy_ai_base.h"
#include "core/player_state.h"

EncounterData::EncounterData(const Encounter& encounter)
    : IsBossEncounter(encounter.isBoss), Seed(encounter.seed), ForcedAllyDefinition(encounter.ally),
      Enviroment("BattleEnviroment/" + encounter.environment), arenaMode(encounter.arenaMode),
      purpose(encounter.purpose), definitions(encounter.enemies), zoneDefinition(encounter.zone) {
    auto& heroes = encounter.heroes;
    definitions.resize(std::max(definitions.size(), heroes.size()));
    EnemyBrainInstance.resize(definitions.size());
    for (size_t i = 0; i < heroes.size(); i++) {
        if (!heroes[i]) continue;
        EnemyBrainInstance[i] = EnemyAIBase::CreateInstance(heroes[i]);
        definitions[i] = nullptr;
    }
    MakeEnemies();
}

void EncounterData::MakeEnemies() {
    for (size_t i = 0; i < definitions.size(); i++) {
        if (!definitions[i]) continue;
        auto enemy = EnemyAIBase::CreateInstance(*definitions[i], zoneDefinition);
        if (enemy->enemyClass) enemy->playerState = PlayerState::NewHero(*enemy->enemyClass);
        enemy->fromArena = arenaMode;
        EnemyBrainInstance[i] = std::move(enemy);
    }
}
