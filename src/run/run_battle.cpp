/*
 * Links a battle to the run it belongs to. When it is won, the rewards are taken first and stored
 * with the run, then the quests are raised; Leave shows the player what he has won and only then
 * finishes the battle. A fall leaves its cause in the run's hero, and a rise is repeated on him,
 * since the fighter is a separate copy.
 */
#include "run/run_battle.h"

#include "app/audio_system.h"
#include "app/popup_manager.h"
#include "app/scene_transition_manager.h"
#include "battle/combatants/ally_scriptable.h"
#include "battle/combatants/battle_ally_character.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/encounter_data.h"
#include "battle/flow/enemy_battle_manager.h"
#include "core/current_run.h"
#include "core/quest_events.h"
#include "cosmetics/portrait.h"
#include "events/event_run.h"
#include "items/item_scriptable.h"
#include "perks/dialogs/level_up_dialog.h"
#include "run/battle_rewards.h"
#include "run/great_moment_popup.h"
#include "run/owed_choices.h"
#include "run/run_result.h"
#include "run/victory_popup.h"

namespace {

// One enemy as it is written into the reason of a defeat; the fields are reflected so that they
// can be turned into text.
struct EnemyTrackData {
    std::string EnemyName;
    int EnemyLevel = 0;

    REFLECT(EnemyTrackData, void, EnemyName, EnemyLevel)
};
struct EnemiesTrackData {
    std::vector<EnemyTrackData> AllEnemiesTrackedData;

    REFLECT(EnemiesTrackData, void, AllEnemiesTrackedData)
};

} // namespace

void RunBattle::HeroFell(BattleManager& battle) {
    EnemiesTrackData enemies;
    for (auto* enemy : battle.enemyBattleManager->Enemies)
        enemies.AllEnemiesTrackedData.push_back({enemy->CharacterName(), enemy->currentStats->Level});
    // Goes to the run's hero rather than the fighter.
    Hero().DefeatedReason = ToSaveText(enemies);
}

// Saved at once: leaving the battle doesn't give the chance back.
void RunBattle::HeroRose(Rising by) {
    Hero().Rise(by); // the fighter was a copy of him
    Game().SavePlayerState();
}

void RunBattle::Won(BattleManager& battle) {
    QuestEvents::Instance()->OnBattlePreRewardsWon.Raise();
    // Fills battle.rewards, which the next line reads; the order of the two can't be changed.
    TakeRewards(battle);
    if (auto& card = battle.rewards.rewardItem) EventRun::Acknowledge(*card, true);
    RaiseVictoryQuests(battle); // what they count is saved together with the victory
}

// Healing counts for quests in a lost battle too; for a won one RaiseVictoryQuests reports it.
void RunBattle::Lost(BattleManager& battle) {
    QuestEvents::Instance()->OnHealed.Raise(battle.Player->TotalHealedDuringBattle);
}

void RunBattle::TakeRewards(BattleManager& battle) {
    auto& hero = *battle.Player->playerState;
    // Moves the souls over and leaves the battle's list empty, so they can't be handed on twice.
    hero.PendingNecronomiconTrappedSouls = std::exchange(battle.CapturedSoulsToConfirm, {});
    bool hasRoom = true;
    auto& rewards = battle.rewards = BattleRewards::Take(*battle.encounter, hero, battle.BattleRandom(), hasRoom);
    // A card that found no room is noted in the record before the battle state is saved, so that
    // it can still be asked for later.
    if (auto& record = Game().CurrentPlayerState(); !hasRoom && record)
        record->WaitForRoom({rewards.rewardItem->ItemID});
    // Both kinds of gold go in as one sum: 40 earned and 10 extra are saved as 50.
    Game().SaveBattleState(rewards.earnedExp, rewards.earnedGold + rewards.extraEarnedGold);
}

void RunBattle::RaiseVictoryQuests(BattleManager& battle) {
    auto& quests = *QuestEvents::Instance();
    auto& hero = *battle.Player;
    // A run that is for nothing reports the won battle and no more: no kills, boss, paladin or
    // healing.
    if (RunResult::IsForNothing(*hero.playerState->record)) return quests.OnBattleWon.Raise(); // the lessons go on
    for (auto* enemy : battle.enemyBattleManager->enemiesDied) quests.OnMosterKilled.Raise(enemy->Brain()->enemyID);
    if (battle.encounter->IsBossEncounter) quests.OnMonsterKilledInBossZoneByTurnsTaken.Raise(hero.TurnsPlayed);
    auto isPaladin = [&](Character* ally) {
        auto* helper = dynamic_cast<BattleAllyCharacter*>(ally);
        return helper && battle.paladinAllyDefinition && helper->DeravID == battle.paladinAllyDefinition->id;
    };
    // Raised once at most, however many such allies stand there.
    if (std::ranges::any_of(hero.Allies, isPaladin)) quests.OnPaladinFightWon.Raise();
    quests.OnHealed.Raise(hero.TotalHealedDuringBattle);
    quests.OnBattleWon.Raise();
}

// The battle is finished either way, but after a victory only once the celebration has ended.
Task<> RunBattle::Leave(BattleManager& battle, bool won) {
    if (won && PopupManager::Instance()) co_await Celebrate(battle);
    Game().FinishBattle(won, Scene::MapV2);
}

static std::vector<GreatMomentPopup::Moment> BeatenBoss(const EncounterData& encounter) {
    auto& foes = encounter.EnemyBrainInstance;
    auto boss = std::ranges::find(foes, EnemyType::Boss, [](auto& foe) { return foe->enemyType; });
    bool isClimb = Hero().Rules().kind == RunKind::Tower; // its bosses stand among the usual encounters
    // A climb needs only a foe of the boss type; elsewhere the encounter must be marked as a
    // boss's as well. Without such a foe the list stays empty.
    if ((!encounter.IsBossEncounter && !isClimb) || boss == foes.end()) return {};
    return {{PortraitOf((*boss)->enemyName), {"Popups", "moment_boss"}, {"Enemies", (*boss)->enemyName}}};
}

// Each step waits for the one before: choices owed from the battle, the beaten boss, the victory
// popup, then what is still open.
Task<> RunBattle::Celebrate(BattleManager& battle) {
    co_await OwedChoices::Ask(OwedChoices::When::BeforeVictory);
    // The wait also ends if the popup is gone without having been seen closing; otherwise the
    // battle could never be left.
    if (Ref<GreatMomentPopup> moment = GreatMomentPopup::Show(BeatenBoss(*battle.encounter)))
        co_await Until([&] { return !moment || moment->IsClosing(); });
    AudioSystem::TriggerEvent("OnWin");
    Ref<VictoryPopup> popup = PopupManager::Instance()->OpenPopup<VictoryPopup>("VictoryPopup");
    Ref<PlayerState> hero = &Hero();
    popup->Setup(*battle.Player, battle.rewards);
    popup->OnExperienceBarFull.Add(this, [hero, popup] {
        // May run much later, when the new level is confirmed, so it checks that popup and hero
        // are still there. It reads the hero's values at that moment, not those from when the bar
        // was full.
        auto showLevel = [hero, popup] {
            if (popup && hero) popup->UpdateViewExp(hero->EXP, hero->ExperienceToLevelUp(), hero->baseStats.Level);
        };
        if (auto* level = OwedChoices::AskForNewLevel()) level->OnLevelUpConfirmed.Add(popup.Get(), showLevel);
        else showLevel(); // the choice stays open
    });
    co_await Until([&] { return !popup || popup->IsClosing(); });
    co_await OwedChoices::Ask(OwedChoices::When::AfterVictory);
}
