/*
 * Loads the tavern's quests, keeps those that count in activeQuests with their trackers bound, and
 * pays completed ones. Awake has to fill allQuests before Setup can run through it for an account.
 * A full check unbinds every active quest and starts from nothing, while the event of a claimed
 * quest only adds those that have become available since.
 */
#include "quests/quest_manager.h"

#include "core/game_events.h"
#include "core/game_manager.h"
#include "engine/app.h"

REFLECTION_TYPE(QuestManager, Component)

void QuestManager::Awake() {
    ClaimInstance(this);
    App::NowAndOnReload(this, [this] {
        allQuests = Definitions::Folder<QuestDefinition>(FOLDER);
        std::ranges::stable_sort(allQuests, {}, &QuestDefinition::tavernPriority);
        if (!activeQuests.empty()) CheckActivationsOfAllQuests(); // their trackers are new, too
    });
    QuestEvents.OnQuestClaimed.Add(this, [this](const QuestDefinition&) { CheckForNewQuests(); });
    QuestEvents.OnReachedCity.Add(this, &QuestManager::CheckActivationsOfAllQuests);
    QuestEvents.OnReachedCity.Add(this, &QuestManager::ClaimedQuestRewardCheck);
    auto& bus = Game().persistentEventSystem;
    bus.AddEventListener<OnTownHallUpgradedFeature>(this, &QuestManager::CheckActivationsOfAllQuests);
    bus.AddEventListener<OnClassUnlockedEvent>(this, &QuestManager::CheckActivationsOfAllQuests);
    bus.AddEventListener<EndBattleEvent>(this, &QuestManager::CloseBattle);
}

void QuestManager::Setup() {
    std::vector<std::string> names;
    for (auto& quest : allQuests) names.push_back(quest->name);
    // The account keeps its records under the names of the quests, so migration gets these names
    // before any quest is asked whether it can be activated.
    Game().MigrateQuests(names);
    CheckActivationsOfAllQuests();
}

void QuestManager::CheckActivationsOfAllQuests() {
    // Unbinding comes before the list is emptied: a quest that is not activated again would
    // otherwise go on counting unseen.
    for (auto& quest : activeQuests) quest->Deactivate();
    activeQuests.clear();
    CheckForNewQuests();
}

void QuestManager::CheckForNewQuests() {
    for (auto& quest : allQuests) TryActivateQuest(quest);
}

void QuestManager::TryActivateQuest(const Shared<QuestDefinition>& quest) {
    if (std::ranges::find(activeQuests, quest) != activeQuests.end() || !quest->CanBeActivated()) return;
    activeQuests.push_back(quest);
    quest->Activate();
}

void QuestManager::Drop(const QuestDefinition& quest) {
    quest.Deactivate();
    std::erase_if(activeQuests, [&](auto& active) { return active.get() == &quest; });
}

void QuestManager::ClaimQuest(const QuestDefinition& quest) {
    if (!quest.IsCompleted() || quest.WasClaimed() || !quest.Reward()->CanBePaid()) return;
    // Dropped before Claim, so that nothing raised while it is claimed still reaches its progress.
    Drop(quest);
    quest.Claim();
}

// A class or a skin that the account has lost comes back.
void QuestManager::ClaimedQuestRewardCheck() {
    for (auto& quest : allQuests)
        if (quest->WasClaimed()) quest->questReward->ClaimCheck();
}
