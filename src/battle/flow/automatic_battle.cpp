#include "battle/flow/automatic_battle.h"

#include "app/audio_system.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/player.h"
#include "battle/combatants/turn_brains.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/encounter_data.h"
#include "battle/flow/enemy_battle_manager.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "core/seed_manager.h"
#include "engine/frame.h"
#include "engine/tasks_apart.h"

AutomaticBattle AutomaticBattle::Play(std::shared_ptr<EncounterData> encounter, std::shared_ptr<PlayerState> hero,
                                      int runSeed, bool attentive) {
    auto& game = *GameManager::Instance();
    auto formerEncounter = std::exchange(game.EncounterData, std::move(encounter));
    auto formerHero = std::exchange(game.playerState, std::move(hero));
    game.playerState->hasResurrected = true; // nobody is there to say that a fallen hero shall get up
    SeedManager::Instance()->RunRandom = SeededRandom(runSeed);
    auto result = Play(false, attentive);
    game.EncounterData = std::move(formerEncounter);
    game.playerState = std::move(formerHero);
    return result;
}

AutomaticBattle AutomaticBattle::PlayForRewards(std::shared_ptr<EncounterData> encounter, bool attentive) {
    auto& game = *GameManager::Instance();
    game.EncounterData = std::move(encounter);
    auto result = Play(true, attentive);
    game.EncounterData = nullptr;
    return result;
}

AutomaticBattle AutomaticBattle::Play(bool forRewards, bool attentive) {
    constexpr int mostSteps = 100000;
    constexpr double longerThanAnyWait = 10;

    auto* sounds = AudioSystem::Instance();
    if (sounds) sounds->SetEnabled(false); // nobody listens
    TasksApart others;                     // only those of this battle run
    AutomaticBattle result;
    auto* scene = Object::Instantiate("Battle/Rules");
    if (auto* battle = BattleManager::Instance()) {
        battle->Player->autoAttack = true;
        battle->Begin();
        battle->Player->autoBattleBrain->plansAhead = attentive;
        for (int step = 0; step < mostSteps && battle->GetOutcome() == BattleManager::Outcome::None; step++) {
            Clock::time += longerThanAnyWait;
            Clock::unscaledTime += longerThanAnyWait;
            Tasks::Step(FramePhase::Update);
            Tasks::Step(FramePhase::EndOfFrame);
        }
        result.ended = battle->GetOutcome() != BattleManager::Outcome::None;
        result.won = battle->GetOutcome() == BattleManager::Outcome::Won;
        result.rounds = battle->roundCount;
        result.healthLeft = battle->Player->currentStats->CurrentHP;
        for (auto* enemy : battle->enemyBattleManager->EnemiesAlive())
            result.enemiesHealth += enemy->currentStats->CurrentHP;
        Tasks::StopAllOf(battle); // nobody looks at the rewards
        if (forRewards && result.won) battle->TakeVictoryRewards();
    }
    scene->Destroy();
    Frame::RemoveDestroyed();
    if (sounds) sounds->SetEnabled(true);
    return result;
}
