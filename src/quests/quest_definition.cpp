/*
 * Carries a quest from activation to its reward. Activate binds the tracker, whose counts arrive
 * at SetProgress; that stores them in the account and tells listeners, and on completion lets go
 * of the tracker. Claim then pays the reward and saves. The definitions hold no progress
 * themselves: it lives in GameQuestsState, found by the quest's name.
 */
#include "quests/quest_definition.h"

#include "core/account.h"
#include "core/game_events.h"
#include "core/live_scene.h"
#include "core/quest_events.h"
#include "core/save_manager.h"
#include "zones/zone_definition.h"

REFLECTION_TYPE(QuestDefinition, Definition, title, description, image, tavernPriority, targetProgress, questTracker,
                questReward, questRequirements)
REFLECTION_TYPE(BardQuestDefinition, QuestDefinition, allDescriptions)
REFLECTION_TYPE(NullifyPoisonStacksQuestDefinition, QuestDefinition)
REFLECTION_TYPE(ReachLevelQuestDefinition, QuestDefinition)
REFLECTION_TYPE(TowerZoneCompletionQuestDefinition, QuestDefinition, towerZoneDefinition)

static GameQuestsState& Quests() { return Account().QuestsState; }

// The name is the key in the save, so a renamed quest starts again from nothing.
int QuestDefinition::CurrentProgress() const { return Quests().GetQuestProgress(name); }
bool QuestDefinition::HasBeenSeenByTheUser() const { return Quests().HasBeenSeenQuest(name); }
void QuestDefinition::SetSeenByTheUser(bool seen) const { Quests().SetAsSeen(name, seen); }
bool QuestDefinition::WasClaimed() const { return Quests().HasBeenClaimedQuest(name); }

// A claimed quest is never activated again, even if its requirements are still met.
bool QuestDefinition::CanBeActivated() const { return !WasClaimed() && Condition::AreMet(questRequirements); }

void QuestDefinition::Activate() const {
    QuestEvents::Instance()->OnQuestActivated.Raise(*this);
    // Drops an earlier binding first, so that activating twice doesn't count progress twice.
    questTracker->UnBind();
    auto* self = const_cast<QuestDefinition*>(this); // only as the owner of the handlers
    questTracker->Bind(
        self, [this](int amount) { OnProgressTracked(amount); }, [this](int best) { OnProgressOverride(best); });
}

// For trackers that report steps: 3 stored and 2 reported make 5.
void QuestDefinition::OnProgressTracked(int progressToAdd) const { SetProgress(CurrentProgress() + progressToAdd); }
// For trackers that report a best value, which can only raise the progress: with 5 stored, 3
// changes nothing and 8 becomes the new progress.
void QuestDefinition::OnProgressOverride(int progressToOverride) const {
    if (CurrentProgress() < progressToOverride) SetProgress(progressToOverride);
}

// Nobody counts before there is a tavern to tell it in.
void QuestDefinition::SetProgress(int progress) const {
    if (!Account().TownHallUpgrades.isTavernUnlocked()) return;
    // Stored before anyone is told, so that listeners asking for CurrentProgress get the new
    // number.
    Quests().SetQuestProgress(name, progress);
    auto& moments = *QuestEvents::Instance();
    moments.OnQuestProgress.Raise(*this);
    if (!IsCompleted()) return;
    moments.OnQuestCompleted.Raise(*this);
    // From here on the tracker no longer counts for this quest; what is left is to claim it.
    questTracker->UnBind();
    Game().persistentEventSystem.Dispatch(OnQuestCompletedEvent{{}, name});
}

// The order matters: the mark and the reward both come before the save, so they are kept together,
// and listeners hear of the claim only after it.
void QuestDefinition::Claim() const {
    Quests().SetAsClaimed(name, true); // first: a new class makes the manager look for quests that can be done
    questReward->Claim();
    auto& game = Game();
    game.saveManager->SaveGameState(); // or it would be paid again after a kill
    LiveScene::Tell(LiveScene::Kind::City, OnStateModificatedEvent{});
    game.persistentEventSystem.Dispatch(OnQuestClaimedEvent{{}, name});
    QuestEvents::Instance()->OnQuestClaimed.Raise(*this);
}

LocalizedText BardQuestDefinition::Description() const {
    if (allDescriptions.empty()) return QuestDefinition::Description();
    // One text for each step, the last one staying: of three texts, progress 0 shows the first, 1
    // the second, and 2 or more the third.
    return allDescriptions[size_t(std::clamp(CurrentProgress(), 0, int(allDescriptions.size()) - 1))];
}

// The number in the text is the tracker's own target, since targetProgress counts something else
// here; it serves only when the tracker is of another kind.
int NullifyPoisonStacksQuestDefinition::DescribedNumber() const {
    auto* tracker = dynamic_cast<QuestNullifyPoisonStacksTracker*>(questTracker.Get());
    return tracker ? tracker->poisonStackTarget : targetProgress;
}
// As above, the level to reach is set in the tracker.
int ReachLevelQuestDefinition::DescribedNumber() const {
    auto* tracker = dynamic_cast<QuestReachXLevelTracker*>(questTracker.Get());
    return tracker ? tracker->targetLevel : targetProgress;
}
// Puts the zone's title into the text, so one description serves any zone; towerZoneDefinition
// must be set.
LocalizedText TowerZoneCompletionQuestDefinition::Description() const {
    return description.With({towerZoneDefinition->zoneTitle});
}

// ---- What the account keeps of them

namespace {

// Null when the account has no entry for the quest. The pointer goes into the vector, so it holds
// only until entries are added or removed.
template <class Entry> const Entry* Find(const std::vector<Entry>& entries, std::string_view questName) {
    auto found = std::ranges::find(entries, questName, &Entry::QuestName);
    return found == entries.end() ? nullptr : &*found;
}
// Changes the quest's entry or adds one, so each name has at most one as long as all writing goes
// through here.
template <class Entry, class Value>
void Set(std::vector<Entry>& entries, const std::string& questName, Value Entry::* member, Value value) {
    auto found = std::ranges::find(entries, questName, &Entry::QuestName);
    // Inserting may move the vector's memory, so the iterator is taken anew from insert. The name
    // must be the first member of Entry.
    if (found == entries.end()) found = entries.insert(found, Entry{questName});
    (*found).*member = value;
}

} // namespace

// No entry means not seen; an entry may also say so itself, after SetAsSeen with false.
bool GameQuestsState::HasBeenSeenQuest(std::string_view questName) const {
    auto* entry = Find(SeenQuests, questName);
    return entry && entry->Seen;
}
bool GameQuestsState::HasBeenClaimedQuest(std::string_view questName) const {
    auto* entry = Find(ClaimedQuests, questName);
    return entry && entry->Claimed;
}
// A quest that was never counted has progress 0, so new quests need no entry in older saves.
int GameQuestsState::GetQuestProgress(std::string_view questName) const {
    auto* entry = Find(ProgressQuests, questName);
    return entry ? entry->Progress : 0;
}
void GameQuestsState::SetAsSeen(const std::string& questName, bool seen) {
    Set(SeenQuests, questName, &SeenQuestState::Seen, seen);
}
void GameQuestsState::SetAsClaimed(const std::string& questName, bool claimed) {
    Set(ClaimedQuests, questName, &ClaimedQuestState::Claimed, claimed);
}
// Overwrites the number without comparing; adding up and keeping the best are done in
// QuestDefinition.
void GameQuestsState::SetQuestProgress(const std::string& questName, int progress) {
    Set(ProgressQuests, questName, &ProgressQuestState::Progress, progress);
}
