/*
 * Turns the description of a fight into the enemy brains that will fight it. The constructor notes
 * the run's strength once, puts saved heroes into their slots, and lets MakeEnemies fill the other
 * slots from the definitions. A later call of MakeEnemies replaces those other enemies with fresh
 * ones of the same strength.
 */
#include "battle/flow/encounter_data.h"

#include "battle/combatants/enemy_ai_base.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "zones/tower_manager.h"

static EnemyStrength StrengthOnTheRun(const ZoneDefinition* zone) {
    auto* game = GameManager::Instance();
    if (!game) return {zone};
    auto& record = game->CurrentPlayerState();
    // A zone named by the encounter wins over the run's own, and without a player state the map
    // level counts as 0.
    EnemyStrength strength{zone ? zone : game->CurrentZoneDefinition().get(), record ? record->mapLevel : 0,
                           TowerManager::Height()};
    if (game->playerState) strength.perksOfCurses = game->playerState->GetEnemyPerksModifiers();
    return strength;
}

EncounterData::EncounterData(const Encounter& encounter)
    : IsBossEncounter(encounter.isBoss), Seed(encounter.seed), ForcedAllyDefinition(encounter.ally),
      Enviroment("BattleEnviroment/" + encounter.environment), arenaMode(encounter.arenaMode),
      purpose(encounter.purpose), strength(StrengthOnTheRun(encounter.zone)), definitions(encounter.enemies) {
    auto& heroes = encounter.heroes;
    // Enemies and heroes are matched by index, and either list may be the longer one: 1 enemy and
    // 3 heroes make 3 slots.
    definitions.resize(std::max(definitions.size(), heroes.size()));
    EnemyBrainInstance.resize(definitions.size());
    for (size_t i = 0; i < heroes.size(); i++) {
        if (!heroes[i]) continue;
        EnemyBrainInstance[i] = EnemyAIBase::CreateInstance(heroes[i], strength);
        EnemyBrainInstance[i]->fromArena = arenaMode;
        // An empty definition beside a finished brain is the sign by which MakeEnemies knows a
        // saved hero and leaves it alone.
        definitions[i] = nullptr;
    }
    MakeEnemies();
}

void EncounterData::MakeEnemies() {
    EnemyBrainInstance.resize(definitions.size()); // a won battle has left out whom the Necromancer trapped
    for (size_t i = 0; i < definitions.size(); i++) {
        if (!definitions[i] && EnemyBrainInstance[i]) continue; // a saved hero
        auto enemy = EnemyAIBase::CreateInstance(*definitions[i], strength);
        if (enemy->enemyClass) enemy->playerState = PlayerState::NewHero(*enemy->enemyClass);
        enemy->fromArena = arenaMode;
        EnemyBrainInstance[i] = std::move(enemy);
    }
}
