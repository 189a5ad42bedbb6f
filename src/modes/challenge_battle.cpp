/*
 * Sets up a battle from the data of a challenge, ends it when the second round starts, and shows
 * the result. Prepare changes enemies and cards once and then listens to the player's turns. Won
 * keeps what DailyChallengeManager returns in hasPaid, which Leave passes to the tally, so Won has
 * to run before Leave.
 */
#include "modes/challenge_battle.h"

#include "app/audio_system.h"
#include "app/popup_manager.h"
#include "app/question_popup.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/player.h"
#include "battle/energy/hand.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/enemy_battle_manager.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "items/inventory.h"
#include "items/item.h"
#include "modes/daily_challenge_data.h"
#include "modes/daily_challenge_manager.h"
#include "modes/daily_challenge_tally_popup.h"
#include "perks/statuses/status_effect.h"

void ChallengeBattle::Prepare(BattleManager& battle) {
    DailyChallengeManager::Instance()->OnBegun();
    PrepareEnemies(battle);
    MarkCards(*battle.Player);
    // The listener holds a reference to the battle, which must live as long as the player can
    // raise this event.
    battle.Player->OnStartTurn.Add(this, [this, &battle] { OnStartTurn(battle); });
}

void ChallengeBattle::PrepareEnemies(BattleManager& battle) const {
    auto& enemies = battle.enemyBattleManager->Enemies;
    for (size_t i = 0; i < enemies.size(); i++) {
        auto& enemy = *enemies[i];
        auto& stats = *enemy.currentStats;
        // Maximum and current health are set together, so the enemy starts full. If the list is
        // shorter than the row of enemies, the rest keep their own values; shields work alike.
        if (i < challenge->enemiesHps.size()) stats.BaseMaxHp = stats.CurrentHP = float(challenge->enemiesHps[i]);
        stats.BaseEnergyDraw = int(challenge->EnemiesEnergiesToDraw.size());
        // Every enemy gets the same energies, and its draw count matches them: three listed
        // energies give a BaseEnergyDraw of 3.
        for (auto energy : challenge->EnemiesEnergiesToDraw) enemy.hand->DrawExtra(energy, false);
        if (i < challenge->enemiesShields.size()) enemy.UpdateShield(float(challenge->enemiesShields[i]), 1);
    }
}

void ChallengeBattle::MarkCards(Character& hero) const {
    for (auto& [place, card] : hero.inventory->currentItems)
        for (auto& mark : challenge->playerStatusEffects) {
            // Marks name a slot, not a card, so they reach whichever card lies there. Several
            // marks may share a slot.
            if (vec2(mark.slotPostion) != card->slotPosition) continue;
            for (auto& definition : mark.statusEffects) {
                // Each match gets its own clone, leaving the challenge's definition unchanged for
                // a retry.
                auto status = definition->Clone()->Init(*definition);
                hero.currentStats->statusEffects.push_back(status);
                status->ApplyToItem(*card);
                status->Apply(hero, hero);
            }
        }
}

void ChallengeBattle::OnStartTurn(BattleManager& battle) const {
    auto& hero = *battle.Player;
    hero.currentStats->BaseEnergyDraw = 0;
    // Returns before the shield is renewed, so the player gets it in the first round only.
    if (battle.roundCount > 1) return battle.Lose();
    hero.UpdateShield(float(challenge->currentShield), 1);
}

void ChallengeBattle::Won(BattleManager&) { hasPaid = DailyChallengeManager::Instance()->OnBattleEnd(true); }
void ChallengeBattle::Lost(BattleManager&) { DailyChallengeManager::Instance()->OnBattleEnd(false); }

Task<> ChallengeBattle::Leave(BattleManager& battle, bool won) {
    battle.Player->hand->SetVisible(false);
    // Held as a Ref because the popup may be gone by the time the waits below are over; it is
    // tested before closing.
    Ref<DailyChallengeTallyPopup> tally =
        PopupManager::Instance()->OpenPopup<DailyChallengeTallyPopup>("DailyChallengeTallyPopup");
    tally->Setup(*challenge, *battle.Player->playerState, won, hasPaid);
    if (won) AudioSystem::TriggerEvent("OnGreatMoment");
    co_await Seconds(1.5f);
    bool again = false;
    std::vector<TextArgument> hint(1, challenge->hint);
    // Only a lost challenge offers another try, with its hint in the question. After a win again
    // stays false and the way leads to the city.
    if (!won) again = co_await Ask("ConfirmEndChallengePopup", hint);
    if (tally) tally->Close();
    if (!again) co_return Game().GoToCity();
    Game().persistentEventSystem.Dispatch(
        OnPlayerReRolledEvent{{}, "Retry Daily Challenge ID: " + std::to_string(challenge->challengeID)});
    // Loads the same challenge afresh, so the retry starts from its data and not from the state of
    // this battle.
    DailyChallengeManager::Instance()->LoadChallenge(challenge);
}
