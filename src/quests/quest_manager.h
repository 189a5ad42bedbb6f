// Knows all quests of the tavern and which of them count at the moment, and pays what they have earned.
#pragma once

#include "core/quest_events.h"
#include "engine/scenes.h"
#include "quests/quest_definition.h"

class QuestManager : public Component, public Single<QuestManager> {
public:
    REFLECTED_TYPE(QuestManager)

    static constexpr const char* FOLDER = "Quests";

    ::QuestEvents QuestEvents;
    std::vector<Shared<QuestDefinition>> allQuests;    // what stands in the folder, in the tavern's order
    std::vector<Shared<QuestDefinition>> activeQuests; // those that count, in the order of their activation

    void Setup();                       // with every account that becomes the current one
    void CheckActivationsOfAllQuests(); // at each entry into the city, each town-hall purchase and each new class
    void ClaimQuest(const QuestDefinition& quest); // once, when it is completed

protected:
    void Awake() override;

private:
    void CheckForNewQuests();
    void TryActivateQuest(const Shared<QuestDefinition>& quest);
    void ClaimedQuestRewardCheck();
    void Drop(const QuestDefinition& quest);
    void CloseBattle() { QuestTracker::CloseBattle(); }
};
