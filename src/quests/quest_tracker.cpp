/*
 * Carries a moment of play to the handlers of a quest. Bind makes the tracker listen, its Listen
 * handler calls AddProgress or OverrideProgress, and Tell passes the number on at once or, during
 * an undecided battle, puts it into feats. All trackers share that list, and CloseBattle either
 * delivers or drops what is in it.
 */
#include "quests/quest_tracker.h"

#include "battle/flow/battle_manager.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "run/run_result.h"

REFLECTION(QuestTracker, void)
REFLECTION_TYPE(QuestKillMonsterTracker, QuestTracker, monstersToKill)
REFLECTION_TYPE(QuestAnyClearZoneTracker, QuestTracker, classesToTrack)
REFLECTION_TYPE(QuestReachXLevelTracker, QuestTracker, targetLevel)
REFLECTION_TYPE(QuestNullifyPoisonStacksTracker, QuestTracker, poisonStackTarget)

void QuestTracker::Bind(Referable* owner, Handler onProgress, Handler onOverride) {
    OnProgressTracked.Add(owner, std::move(onProgress));
    OnOverrideProgressTrack.Add(owner, std::move(onOverride));
    // A second Bind adds its handlers but must not call Listen again, or each moment would count
    // twice.
    if (ears) return;
    ears.emplace();
    Listen(*QuestEvents::Instance());
}

void QuestTracker::UnBind() {
    OnProgressTracked.Clear();
    OnOverrideProgressTrack.Clear();
    ears.reset();
}

static bool IsForNothing() {
    auto* hero = Game().RealCurrentPlayerState();
    // Without a hero there is no run to be for nothing, so progress counts.
    return hero && RunResult::IsForNothing(*hero->record);
}

void QuestTracker::AddProgress(float amount) { Tell(&QuestTracker::OnProgressTracked, amount); }
void QuestTracker::OverrideProgress(float amount) { Tell(&QuestTracker::OnOverrideProgressTrack, amount); }

// Of one that never came to an end.
void QuestTracker::ForgetOtherBattles(BattleManager* battle) {
    static Ref<BattleManager> latest;
    if (latest != battle) feats.clear();
    latest = battle;
}

void QuestTracker::Tell(Event<int> QuestTracker::* event, float amount) {
    if (IsForNothing()) return;
    // Each amount is rounded by itself: two of 0.4 add nothing, while 1.6 adds 2. The tracker is
    // held by a Ref and tested on delivery, as it may be gone by then.
    auto tell = [tracker = Ref<QuestTracker>(this), event, progress = int(std::lrint(amount))] {
        if (tracker) (tracker.Get()->*event).Raise(progress);
    };
    auto* battle = BattleManager::Instance();
    if (!battle || battle->GetOutcome() != BattleManager::Outcome::None) return tell();
    ForgetOtherBattles(battle);
    feats.push_back(tell);
}

void QuestTracker::CloseBattle() {
    auto* battle = BattleManager::Instance();
    ForgetOtherBattles(battle);
    bool isDecided = battle && battle->GetOutcome() != BattleManager::Outcome::None;
    // The list is emptied before delivery, so a handler that causes new progress does not change
    // the list being walked.
    for (auto& tell : std::exchange(feats, {}))
        if (isDecided) tell();
}

static bool IsOneOf(const std::vector<std::string>& wanted, const std::string& name) {
    return wanted.empty() || std::ranges::find(wanted, name) != wanted.end();
}

void QuestKillMonsterTracker::Listen(QuestEvents& moments) {
    moments.OnMosterKilled.Add(Ears(), [this](const std::string& enemyId) {
        if (IsOneOf(monstersToKill, enemyId)) AddProgress(1);
    });
}

void QuestAnyClearZoneTracker::Listen(QuestEvents& moments) {
    moments.OnZoneCompleted.Add(Ears(), [this](const ZoneDefinition&, const std::string& className) {
        if (IsOneOf(classesToTrack, className)) AddProgress(1);
    });
}

void QuestReachXLevelTracker::Listen(QuestEvents& moments) {
    moments.OnReachedLevel.Add(Ears(), [this](int level) {
        if (level == targetLevel) AddProgress(1);
    });
}

void QuestNullifyPoisonStacksTracker::Listen(QuestEvents& moments) {
    moments.OnPoisonStackNullified.Add(Ears(), [this](int stacks) {
        // Stacks do not add up over several events: with a target of 10, one of 12 counts once,
        // two of 6 not at all.
        if (stacks >= poisonStackTarget) AddProgress(1);
    });
}
