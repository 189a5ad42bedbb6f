/*
 * Plays a battle by instantiating its rules, switching the hero to automatic attack and stepping
 * clock and tasks by hand until there is an outcome. Both entry points share PlayUnseen and differ
 * in what they set before the battle wakes: PlayNext leaves it to take the game's own encounter,
 * Play supplies everything itself.
 */
#include "battle/flow/automatic_battle.h"

#include "app/audio_system.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/player.h"
#include "battle/combatants/turn_brains.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/battle_purpose.h"
#include "battle/flow/encounter_data.h"
#include "battle/flow/enemy_battle_manager.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "engine/frame.h"
#include "engine/tasks_apart.h"

namespace {

// Books nothing and leads nowhere, so a trial leaves no trace in the run.
class TrialBattle : public BattlePurpose {
    void Won(BattleManager&) override {}
    void Lost(BattleManager&) override {}
    Task<> Leave(BattleManager&, bool) override { co_return; }
};

// `setUp` is called with the battle before it wakes.
AutomaticBattle PlayUnseen(bool attentive, auto setUp) {
    constexpr int mostSteps = 100000;
    // Each step moves both clocks by this much, so a wait of 2.5 seconds is over by the next step.
    constexpr double longerThanAnyWait = 10;

    auto* sounds = AudioSystem::Instance();
    if (sounds) sounds->SetEnabled(false); // nobody listens
    TasksApart others;                     // only those of this battle run
    AutomaticBattle result;
    auto* scene = Object::Create("Battle without pictures");
    // While the parent sleeps, Awake doesn't run. It would otherwise fetch encounter and hero from
    // the game before setUp could set them.
    scene->SetActive(false); // until it knows whose battle it is
    auto* battle = Object::Instantiate("Battle/Rules", scene)->GetInChildren<BattleManager>(true);
    setUp(*battle);
    scene->SetActive(true);
    // A battle that finds no encounter destroys itself without becoming the instance. The result
    // then keeps its initial values, with ended false.
    if (BattleManager::Instance() == battle) {
        battle->Player->SetAutoAttack(true);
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
    }
    scene->Destroy();
    Frame::RemoveDestroyed();
    if (sounds) sounds->SetEnabled(true);
    return result;
}

} // namespace

AutomaticBattle AutomaticBattle::PlayNext(bool attentive) {
    auto result = PlayUnseen(attentive, [](BattleManager&) {});
    // The encounter is used up; left in place, the next battle to wake would take it again.
    Game().EncounterData = nullptr;
    return result;
}

AutomaticBattle AutomaticBattle::Play(std::shared_ptr<EncounterData> encounter, std::shared_ptr<PlayerState> hero,
                                      int runSeed, bool attentive) {
    hero->hasResurrected = true; // nobody is there to say that a fallen hero shall get up
    return PlayUnseen(attentive, [&](BattleManager& battle) {
        battle.encounter = encounter;
        battle.entrant = hero;
        battle.purpose = std::make_shared<TrialBattle>();
        battle.chance.emplace(runSeed);
    });
}
