#include "devtools/battle_starter.h"

#include "battle/combatants/enemy_ai_base.h"
#include "battle/flow/encounter_data.h"
#include "core/game_manager.h"
#include "core/save_manager.h"

REFLECTION_TYPE(BattleStarter, Component, enemies, heroClass, seed)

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

Task<> BattleStarter::StartBattle() {
    auto& game = *GameManager::Instance();
    co_await Until([&game] { return game.Initialized(); });
    auto hero = game.GetDeravClass(heroClass);
    if (!hero) throw std::runtime_error("there is no class " + heroClass);
    game.saveManager->InitBaseState(SaveManager::CreateStateData(*hero));
    game.SetupState(*game.CurrentPlayerState());
    game.EncounterData = std::make_shared<EncounterData>(FindEnemies(enemies), "RuinsEnviroment", false, false, seed);
    game.StartBattle();
}
