/*
 * Keeps the progress of lore quests in the account's book, not in the definitions. Each call finds
 * the record afresh: the subclass picks the owner's map by OwnerID, and State looks up questID in
 * it. Activate ties the tracker's reports to SetProgress, which stores the count and marks
 * completion. Claim then raises the owner's claim event and pays the reward.
 */
#include "bestiary/lore_quests.h"

#include "bestiary/discoveries.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "engine/date.h"

LoreQuestStates* EnemyLoreQuestDefinition::QuestStatesByQuestID() const {
    auto* enemy = Discoveries::Book().BestiaryAdventureZonesGameState.EnemiesDatabaseByEnemyIDMap.Find(OwnerID);
    return enemy ? &enemy->LoreQuestStatesByQuestID : nullptr;
}
LoreQuestStates* ClassLoreQuestDefinition::QuestStatesByQuestID() const {
    auto* heroClass = Discoveries::Book().BestiaryClassesGameState.ClassStatesByClassType.Find(OwnerID);
    return heroClass ? &heroClass->LoreQuestStatesByQuestID : nullptr;
}

const LoreQuestDefinition::ClaimEvent& EnemyLoreQuestDefinition::Claimed() const {
    return QuestEvents::Instance()->OnEnemyLoreQuestClaimed;
}
const LoreQuestDefinition::ClaimEvent& ClassLoreQuestDefinition::Claimed() const {
    return QuestEvents::Instance()->OnClassLoreQuestClaimed;
}

BestiaryLoreQuestState* LoreQuestDefinition::State() const {
    auto* states = QuestStatesByQuestID();
    return states ? states->Find(questID) : nullptr;
}

int LoreQuestDefinition::CurrentProgress() const { return State() ? State()->CurrentProgress : 0; }
bool LoreQuestDefinition::IsCompleted() const { return State() && State()->IsCompleted; }
bool LoreQuestDefinition::WasClaimed() const { return State() && State()->WasClaimed; }
bool LoreQuestDefinition::HasBeenSeenByTheUser() const { return State() && State()->HasSeenByTheUser; }
void LoreQuestDefinition::SetSeenByTheUser(bool seen) const {
    if (auto* state = State()) state->HasSeenByTheUser = seen;
}

bool LoreQuestDefinition::CanBeActivated() const {
    auto* states = QuestStatesByQuestID();
    // A required story without a record doesn't block. One that is completed but not claimed does.
    return std::ranges::all_of(questRequirements, [&](auto& required) {
        auto* state = states ? states->Find(required) : nullptr;
        return !state || state->WasClaimed;
    });
}

void LoreQuestDefinition::Activate() const {
    questTracker->UnBind();
    auto* self = const_cast<LoreQuestDefinition*>(this); // only as the owner of the handlers
    // The first handler adds, the second keeps the best. At a progress of 3, an amount of 2 gives
    // 5, while a best of 2 changes nothing and a best of 7 gives 7.
    questTracker->Bind(
        self, [this](int amount) { SetProgress(CurrentProgress() + amount); },
        [this](int best) {
            if (best > CurrentProgress()) SetProgress(best);
        });
}

void LoreQuestDefinition::SetProgress(int progress) const {
    auto* state = State();
    // What is reported while a required story is unclaimed is dropped, not saved up for later.
    if (!state || !CanBeActivated() || state->IsCompleted || state->WasClaimed) return;
    // The count isn't cut off at the target: 9 of 10 plus 3 is stored as 12.
    state->CurrentProgress = progress;
    if (progress < targetProgress) return;
    questTracker->UnBind();
    state->IsCompleted = true;
    state->CompletedTimeDateJSON = WriteValue(DateText(Calendar::Now()));
    Game().persistentEventSystem.Dispatch(OnQuestCompletedEvent{{}, questID});
}

// The book knows that it is claimed before it pays: both are saved together.
void LoreQuestDefinition::Claim() const {
    // WasClaimed isn't set in this method. The check stops a second payment because a listener of
    // Claimed() has updated the record.
    if (!IsCompleted() || WasClaimed()) return;
    Claimed().Raise(OwnerID, questID, Calendar::Now());
    Game().persistentEventSystem.Dispatch(OnQuestClaimedEvent{{}, questID});
    Reward()->Claim();
}
