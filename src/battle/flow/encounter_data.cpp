#include "battle/flow/encounter_data.h"

#include "battle/combatants/enemy_ai_base.h"
#include "core/player_state.h"

EncounterData::EncounterData(const std::vector<std::shared_ptr<const EnemyAIBase>>& enemies,
                             const std::string& environmentName, bool arenaMode, bool isBossEncounter, int seed,
                             const std::vector<std::shared_ptr<PlayerState>>& enemyState,
                             const ZoneDefinition* zoneDefinition,
                             std::shared_ptr<const AllyScriptable> forcedForcedAlly)
    : IsBossEncounter(isBossEncounter), Seed(seed), ForcedAllyDefinition(std::move(forcedForcedAlly)),
      Enviroment("BattleEnviroment/" + environmentName), arenaMode(arenaMode) {
    for (size_t i = 0; i < enemies.size(); i++) {
        if (i < enemyState.size() && enemyState[i]) {
            EnemyBrainInstance.push_back(EnemyAIBase::CreateInstance(enemyState[i]));
            continue;
        }
        auto enemy = EnemyAIBase::CreateInstance(*enemies[i], zoneDefinition);
        if (enemy->enemyClass) enemy->playerState = PlayerState::NewHero(*enemy->enemyClass);
        enemy->fromArena = arenaMode;
        EnemyBrainInstance.push_back(std::move(enemy));
    }
}
