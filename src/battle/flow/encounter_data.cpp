#include "battle/flow/encounter_data.h"

#include "battle/combatants/enemy_ai_base.h"
#include "classes/class_scriptable.h"
#include "classes/skill_definition.h"
#include "core/player_state.h"
#include "core/save_manager.h"

// An enemy with a class fights like a hero of it, new at the game.
static std::shared_ptr<PlayerState> MakeHero(const ClassScriptable& enemyClass) {
    auto record = SaveManager::CreateStateData(enemyClass);
    auto skill = enemyClass.GetCurrentSkill(0);
    record->skillActivationProgress = {0, skill ? float(skill->targetDamageToActivate) : 0};
    auto state = std::make_shared<PlayerState>();
    state->LoadState(*record);
    return state;
}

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
        if (enemy->enemyClass) enemy->playerState = MakeHero(*enemy->enemyClass);
        enemy->fromArena = arenaMode;
        EnemyBrainInstance.push_back(std::move(enemy));
    }
}
