#include "battle/flow/encounter_data.h"

#include "battle/combatants/enemy_ai_base.h"
#include "core/player_state.h"

EncounterData::EncounterData(const std::vector<std::shared_ptr<const EnemyAIBase>>& enemies,
                             const std::string& environmentName, bool arenaMode, bool isBossEncounter, int seed,
                             const std::vector<std::shared_ptr<PlayerState>>& enemyState,
                             const ZoneDefinition* zoneDefinition,
                             std::shared_ptr<const AllyScriptable> forcedForcedAlly)
    : IsBossEncounter(isBossEncounter), Seed(seed), ForcedAllyDefinition(std::move(forcedForcedAlly)),
      Enviroment("BattleEnviroment/" + environmentName), arenaMode(arenaMode), definitions(enemies),
      zoneDefinition(zoneDefinition) {
    EnemyBrainInstance.resize(enemies.size());
    for (size_t i = 0; i < std::min(enemies.size(), enemyState.size()); i++) {
        if (!enemyState[i]) continue;
        EnemyBrainInstance[i] = EnemyAIBase::CreateInstance(enemyState[i]);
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
