/*
 * Builds battles out of the game's own definitions, with no save, server or picture needed. The
 * constructor makes the services, MakeHero() and Meet() prepare the two sides, and SetUpBattle()
 * hands both to the game before it creates the battle, which then moves only as Run() steps the
 * frames. The seeds are fixed unless a test gives its own.
 */
#include "battle/battle_fixture.h"

#include "battle/combatants/enemy.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/player.h"
#include "battle/flow/encounter_data.h"
#include "battle/flow/enemy_battle_manager.h"
#include "core/asset_data_manager.h"
#include "core/seed_manager.h"
#include "engine/assets.h"
#include "engine/frame.h"
#include "items/item_data.h"

BattleTest::BattleTest() {
    Scenes::SetAssets(AssetFolder());
    Definitions::SetRoot(AssetFolder() / "data");
    auto& services = *Object::Create("Services");
    // A fixed seed, so that a test draws the same numbers each time it runs.
    services.Add<SeedManager>().RunRandom = SeededRandom(1);
    services.Add<AssetDataManager>();
    services.Add<GameManager>().SetEnabled(false); // without its start, which looks for saves and servers
}

BattleTest::~BattleTest() { Frame::End(); }

std::shared_ptr<PlayerState> BattleTest::MakeHero(const std::vector<int>& items) {
    auto hero = std::make_shared<PlayerState>();
    hero->id = "hero";
    hero->playerClass = "WARRIOR";
    auto& stats = hero->baseStats;
    stats.Level = 1;
    stats.BaseMaxHp = stats.CurrentHP = 50;
    stats.BaseEnergyDraw = 3;
    using enum EnergyType;
    stats.EnergyDeckStored = {RedEnergy, RedEnergy, RedEnergy, BlueEnergy, BlueEnergy, BlueEnergy};
    std::vector<ItemSerializableData> placed;
    // Fills the grid row by row, three to a row: item 4 lands in column 1 of row 1. The 3 by 2
    // grid has room for six.
    for (size_t i = 0; i < items.size(); i++)
        placed.push_back(ItemSerializableData::Create({float(i % 3), float(i / 3)}, items[i]));
    hero->currentInventory->Init({3, 2}, placed);
    // Comes after EnergyDeckStored has been filled, as the deck is made from the hero's stored
    // energies.
    hero->InitEnergyDeck();
    return hero;
}

std::shared_ptr<EncounterData> BattleTest::Meet(const std::vector<std::string>& enemies, int seed, bool arena) {
    std::vector<Shared<EnemyAIBase>> definitions;
    for (auto& enemy : enemies) {
        definitions.push_back(Definitions::Find<EnemyAIBase>("Enemies/" + enemy));
        EXPECT_TRUE(definitions.back()) << enemy;
    }
    return std::make_shared<EncounterData>(definitions, "Colliseum_environment", arena, false, seed);
}

std::shared_ptr<EncounterData> BattleTest::MeetOnRun(std::shared_ptr<PlayerState> hero,
                                                     const std::vector<std::string>& enemies, int seed) {
    Game().playerState = std::move(hero);
    return Meet(enemies, seed);
}

void BattleTest::SetUpBattle(std::shared_ptr<PlayerState> hero, std::shared_ptr<EncounterData> encounter) {
    Game().playerState = std::move(hero);
    Game().EncounterData = std::move(encounter);
    scene = Object::Instantiate("Battle/Rules");
    ASSERT_TRUE(scene && BattleManager::Instance());
}

void BattleTest::Run(float seconds, float frame) {
    // Time passes in whole frames: 0.05 seconds at 1/30 take two frames and end a little late.
    for (float passed = 0; passed < seconds; passed += frame) Frame::Step(frame);
}

Enemy& BattleTest::Foe(size_t index) const { return *Battle().enemyBattleManager->Enemies.at(index); }
