// Fights battles of the whole game by touch alone, as players do.
#pragma once

#include "app/popup_manager.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/player.h"
#include "battle/energy/energy.h"
#include "battle/energy/hand.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/encounter_data.h"
#include "battle/flow/enemy_battle_manager.h"
#include "core/game_test.h"
#include "core/seed_manager.h"
#include "engine/script/names.h"
#include "items/inventory.h"
#include "items/item.h"

// Fight sets up a new hero and an encounter by code, starts the battle and waits until the hero
// may move. From there PlayTurn drags energies onto cards and closes with EndTurn, which waits for
// the hero's next turn or the end of the battle, so a test can call it in a loop until IsOver.
// Fight has to come first: the other methods read BattleManager::Instance() without a check.
class BattlePlayerTest : public GameTest {
protected:
    void Fight(const std::vector<std::string>& enemies, bool arena = false,
               PlayerClass playerClass = PlayerClass::WARRIOR, int skillLevel = 0) {
        StartGame();
        auto hero = Account().currentDeravState = NewHero(playerClass);
        hero->currentStats.SkillLevel = skillLevel;
        Saves().SaveGameState();
        Saves().InitBaseState(hero);
        Game().SetupState(hero);
        Game().EncounterData = Meet(enemies, arena);
        SeedManager::Instance()->StartNewRun(hero->GameSeed);
        // Set after StartNewRun, so that the run draws from the fixed seed whatever GameSeed the
        // new hero brought along.
        SeedManager::Instance()->RunRandom = SeededRandom(seed);
        Game().StartBattle();
        WaitFor([] { return BattleManager::Instance() && Hero().isCurrentTurn; });
    }
    static std::shared_ptr<EncounterData> Meet(const std::vector<std::string>& enemies, bool arena) {
        std::vector<Shared<EnemyAIBase>> definitions;
        for (auto& enemy : enemies) definitions.push_back(Definitions::Find<EnemyAIBase>("Enemies/" + enemy));
        return std::make_shared<EncounterData>(definitions, "RuinsEnviroment", arena, false, seed);
    }

    void WaitFor(const std::function<bool()>& condition) {
        // At most 2000 steps of 0.05 s, that is 100 s of the game. A condition that holds already
        // costs no time.
        for (int i = 0; i < 2000 && !condition(); i++) Run(0.05f);
        ASSERT_TRUE(condition());
    }

    static Player& Hero() { return *BattleManager::Instance()->Player; }
    static bool IsOver() {
        return !Hero().IsAlive() || BattleManager::Instance()->enemyBattleManager->AllEnemiesDied();
    }

    // Each energy onto a card that takes it, then the end of the turn.
    void PlayTurn() {
        Run(1.5f); // a new hand flies in
        while (!IsOver() && Hero().hand->cardsInHand() > 0) {
            auto cards = Hero().inventory->Items();
            auto card = std::find_if(cards.begin(), cards.end(),
                                     [](auto* item) { return !item->Exhausted() && item->CanBeFilled(); });
            // Energies may be left in the hand then; the question that EndTurn can raise about it
            // is answered there with Yes.
            if (card == cards.end()) break;
            Drag(NumberedPath(Hero().hand->energies.front()->GetObject()), NumberedPath((*card)->GetObject()));
            // The next drag has to wait until the card has done its work, since it may end the
            // battle or change the hand.
            WaitFor([] { return IsOver() || Hero().CanEndTurn(); });
        }
        if (IsOver()) return;
        if (Hero().hand->cardsInHand() == 0) Wait("EndTurn/Glow", 2);
        EndTurn();
    }
    void EndTurn() {
        Run(1);
        Tap("Hero/Tray/EndTurn");
        Run(1);
        if (!PopupManager::Instance()->AllActivePopups().empty()) Tap("ConfirmEndTurnPopup/Panel/Content/Yes");
        WaitFor([] { return IsOver() || Hero().isCurrentTurn; });
    }

    static constexpr int seed = 5;
};
