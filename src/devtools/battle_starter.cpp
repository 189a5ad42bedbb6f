#include "devtools/battle_starter.h"

#include "battle/combatants/ally_scriptable.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/encounter_data.h"
#include "battle/flow/enemy_battle_manager.h"
#include "core/game_manager.h"
#include "core/save_manager.h"
#include "core/seed_manager.h"
#include "items/item_data.h"
#include "perks/statuses/status_effect.h"

REFLECTION_TYPE(BattleStarter, Component, enemies, heroClass, seed, crowded)

static std::vector<std::shared_ptr<const EnemyAIBase>> FindEnemies(std::string_view names) {
    std::vector<std::shared_ptr<const EnemyAIBase>> found;
    while (!names.empty()) {
        auto name = names.substr(0, names.find('+'));
        names.remove_prefix(std::min(name.size() + 1, names.size()));
        found.push_back(Definitions::Find<EnemyAIBase>("Enemies/" + std::string(name)));
        if (!found.back()) throw std::runtime_error("there is no enemy " + std::string(name));
    }
    return found;
}

void BattleStarter::Check() const {
    FindEnemies(enemies);
    if (!GameManager::Instance()->GetDeravClass(heroClass)) throw std::runtime_error("there is no class " + heroClass);
}

Task<> BattleStarter::StartBattle() {
    auto& game = *GameManager::Instance();
    co_await Until([&game] { return game.Initialized(); });
    auto hero = game.GetDeravClass(heroClass);
    game.saveManager->InitBaseState(SaveManager::CreateStateData(*hero));
    game.SetupState(game.CurrentPlayerState());
    SeedManager::Instance()->StartNewRun(std::to_string(seed)); // level-ups and rewards draw from it
    game.EncounterData = std::make_shared<EncounterData>(FindEnemies(enemies), "RuinsEnviroment", false, false, seed);
    game.StartBattle();
    if (!crowded) co_return;
    co_await Until([] { return BattleManager::Instance() && BattleManager::Instance()->Player->isCurrentTurn; });
    Crowd();
}

void BattleStarter::Crowd() {
    auto& battle = *BattleManager::Instance();
    for (auto* name : {"little_one", "paladin_ally"}) {
        auto ally = Definitions::Find<AllyScriptable>("Allies/" + std::string(name));
        auto& level = ally->LevelDefinition(0);
        battle.Player->SpawnAlly(ally->id, ally->deravName, ally->allyClass,
                                 std::make_shared<CharacterStats>(level.Stats()), level.Inventory(), false);
    }
    std::vector<Character*> everybody = battle.Allies;
    auto enemies = battle.enemyBattleManager->EnemiesAlive();
    everybody.insert(everybody.end(), enemies.begin(), enemies.end());
    const char* statuses[]{"Poison_2", "Thorn_2", "Regen_1", "Weaken_1", "Burn_1", "Dodge_1", "Haste_1", "Leak_2"};
    for (size_t i = 0; i < everybody.size(); i++)
        for (size_t j = 0; j < 4; j++) {
            auto status = Definitions::Find<StatusEffect>("Statuses/" + std::string(statuses[(i * 3 + j) % 8]));
            everybody[i]->ApplyStatusEffect({status->Clone()}, everybody[i]);
        }
}
