// The stories of foes and classes: beat a foe, or win lands with a class, so many times. They count from the
// first day, without a tavern, and are claimed in the bestiary, one after the other.
#pragma once

#include "core/bestiary_records.h"
#include "core/quest_events.h"
#include "engine/definition.h"
#include "quests/quest_definition.h"

class LoreQuestDefinition : public IQuestDefinition, public Referable {
public:
    std::string OwnerID; // of the foe, or the name of the class
    std::string questID;
    LocalizedText title;
    LocalizedText description; // {0}: how often, {1}: whose story it is
    SpriteRef questIcon;
    int targetProgress = 0;
    std::vector<std::string> questRequirements; // other stories of the same owner that must have been claimed
    std::unique_ptr<QuestTracker> questTracker;
    std::unique_ptr<QuestReward> questReward;

    QuestReward* Reward() const override { return questReward.get(); }
    LocalizedText Title() const override { return title; }
    LocalizedText Description() const override { return description; }
    SpriteRef Image() const override { return questIcon; }
    int TargetProgress() const override { return targetProgress; }
    int CurrentProgress() const override;
    bool IsCompleted() const override;
    bool CanBeActivated() const override;
    bool HasBeenSeenByTheUser() const override;
    void SetSeenByTheUser(bool seen) const override;
    bool WasClaimed() const override;
    std::string QuestID() const override { return questID; }
    void Activate() const override;
    void Claim() const; // once, when it is completed

    virtual LoreQuestStates* QuestStatesByQuestID() const = 0; // of its owner; none when the account doesn't know it

protected:
    using ClaimEvent = Event<const std::string&, const std::string&, Date>;
    virtual const ClaimEvent& Claimed() const = 0; // tells the book

private:
    BestiaryLoreQuestState* State() const;
    void SetProgress(int progress) const;
};

class EnemyLoreQuestDefinition : public LoreQuestDefinition {
public:
    LoreQuestStates* QuestStatesByQuestID() const override;

protected:
    const ClaimEvent& Claimed() const override;
};

class ClassLoreQuestDefinition : public LoreQuestDefinition {
public:
    LoreQuestStates* QuestStatesByQuestID() const override;

protected:
    const ClaimEvent& Claimed() const override;
};

using LoreQuests = std::vector<Shared<LoreQuestDefinition>>;
