// Battles without pictures, with the game's own items and enemies.
#pragma once

#include <gtest/gtest.h>

#include "battle/combatants/character.h"
#include "battle/flow/battle_manager.h"
#include "core/game_manager.h"
#include "core/player_state.h"

class Enemy;

class BattleTest : public testing::Test {
protected:
    static constexpr int knife = 211, lid = 214, charcoal = 115, sugarCube = 111;

    BattleTest();
    ~BattleTest() override;

    // A hero with these items in the order of its grid, 50 health and three red and three blue energies.
    std::shared_ptr<PlayerState> MakeHero(const std::vector<int>& items = {knife, lid});
    std::shared_ptr<EncounterData> Meet(const std::vector<std::string>& enemies, int seed = 1, bool arena = false);

    // Enemies with the curses of the hero's run.
    std::shared_ptr<EncounterData> MeetOnRun(std::shared_ptr<PlayerState> hero, const std::vector<std::string>& enemies,
                                             int seed = 1);

    // The hero doesn't play by itself; call Battle().Begin() for the first turn.
    void SetUpBattle(std::shared_ptr<PlayerState> hero, std::shared_ptr<EncounterData> encounter);
    void SetUpBattle(const std::vector<std::string>& enemies) { SetUpBattle(MakeHero(), Meet(enemies)); }
    void Run(float seconds, float frame = 1 / 30.f);

    BattleManager& Battle() const { return *BattleManager::Instance(); }
    Player& Hero() const { return *Battle().Player; }
    Enemy& Foe(size_t index) const;

private:
    Ref<Object> scene;
};
