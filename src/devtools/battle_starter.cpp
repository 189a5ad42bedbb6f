/*
 * Sets up a hero, his perks and cards and an encounter from the names in the fields, then starts
 * the battle without passing through the menus. StartBattle is a task that waits twice: for the
 * game to be initialized and, if crowded is set, for the player's first turn. Names are resolved
 * by FindAll, which throws on an unknown one, and Check runs the same searches without starting
 * anything.
 */
#include "devtools/battle_starter.h"

#include "battle/combatants/ally_scriptable.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/encounter_data.h"
#include "battle/flow/enemy_battle_manager.h"
#include "core/current_run.h"
#include "devtools/run_starter.h"
#include "engine/log.h"
#include "events/map_event_actions.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "perks/powerups/perk.h"
#include "perks/statuses/status_effect.h"
#include "tutorials/tutorial_manager.h"

REFLECTION_TYPE(BattleStarter, Component, enemies, heroClass, cards, perks, seed, crowded)

// "Aphid+PantryAnt", wherever they stand in the folder.
template <class T> static std::vector<Shared<T>> FindAll(std::string_view folder, std::string_view names) {
    std::vector<Shared<T>> found;
    auto all = Definitions::Folder<T>(folder);
    while (!names.empty()) {
        auto name = names.substr(0, names.find('+'));
        // The last name has no '+' after it, so min stops at the end: "Aphid+PantryAnt" loses 6
        // characters, then 9 rather than 10.
        names.remove_prefix(std::min(name.size() + 1, names.size()));
        auto one = std::ranges::find_if(all, [&](auto& each) { return each->name == name; });
        if (one == all.end())
            throw std::runtime_error("there is no " + std::string(name) + " in " + std::string(folder));
        // A name given twice is found twice, which is how two enemies of one kind are asked for.
        // Both entries share one definition.
        found.push_back(*one);
    }
    return found;
}

// The lists are thrown away; the calls matter only for the exceptions they raise.
void BattleStarter::Check() const {
    FindAll<EnemyAIBase>("Enemies", enemies);
    FindAll<ItemScriptable>("Items", cards);
    FindAll<Perk>("Perks", perks);
    if (!Game().GetDeravClass(heroClass)) throw std::runtime_error("there is no class " + heroClass);
}

Task<> BattleStarter::StartBattle() {
    auto& game = Game();
    co_await Until([&game] { return game.Initialized(); });
    TutorialManager::isOn = false;
    auto hero = NewHeroOnMap(heroClass, std::to_string(seed)); // the victory leads onto a map
    hero->Rules().keep(hero);                                  // or the title takes up the story's hero again
    game.SetupState(hero);
    for (auto& perk : FindAll<Perk>("Perks", perks)) Hero().AddPerk(perk, false);
    // A card that finds no place in the bag is logged and left out, and the battle still starts.
    for (auto& card : FindAll<ItemScriptable>("Items", cards))
        if (!Hero().AddItem(*card, false, false)) Log::Warning("no room for " + card->name);
    game.SavePlayerState(); // battles start from the record
    auto foes = FindAll<EnemyAIBase>("Enemies", enemies);
    // The first enemy alone decides: if a clone event is found for its ID, that event makes the
    // encounter and the listed foes are not passed on.
    auto* reflection = MapEventActionFightClone::Find(foes[0]->enemyID);
    game.EncounterData = reflection ? reflection->MakeEncounter(seed, "RuinsEnviroment")
                                    : std::make_shared<EncounterData>(foes, "RuinsEnviroment", false, false, seed);
    game.StartBattle();
    if (!crowded) co_return;
    // The battle manager may not exist yet right after StartBattle, so its instance is tested
    // before its player.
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
    // A copy, so that adding the enemies leaves the battle's own list of allies as it was.
    std::vector<Character*> everybody = battle.Allies;
    auto enemies = battle.enemyBattleManager->EnemiesAlive();
    everybody.insert(everybody.end(), enemies.begin(), enemies.end());
    const char* statuses[]{"Poison_2", "Thorn_1", "Regen_1", "Weaken_1", "Burn_1", "Dodge_1", "Haste_1", "Leak_2"};
    for (size_t i = 0; i < everybody.size(); i++)
        for (size_t j = 0; j < 4; j++) {
            // Each character starts three places further on and takes four, wrapping at 8: the
            // first gets Poison to Weaken, the second Weaken to Haste, the third Haste, Leak,
            // Poison and Thorn.
            auto status = Definitions::Find<StatusEffect>("Statuses/" + std::string(statuses[(i * 3 + j) % 8]));
            // Cloned, so that no two characters share one status and the definition stays
            // untouched.
            everybody[i]->ApplyStatusEffect({status->Clone()}, everybody[i]);
        }
}
