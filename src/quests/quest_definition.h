// A quest of the tavern: something to be done so many times, and what that is worth. Which have been seen,
// how far they are and which were claimed is kept by the account under the name of the quest.
#pragma once

#include "core/condition.h"
#include "engine/draw/texture.h"
#include "engine/text/texts.h"
#include "quests/quest_reward.h"
#include "quests/quest_tracker.h"

class TowerZoneDefinition;

// What the tavern's quests and the stories of foes and classes have in common.
class IQuestDefinition {
public:
    virtual ~IQuestDefinition() = default;

    virtual QuestReward* Reward() const = 0;
    virtual LocalizedText Title() const = 0;
    virtual LocalizedText Description() const = 0;
    virtual SpriteRef Image() const = 0;
    virtual int TargetProgress() const = 0;
    virtual int CurrentProgress() const = 0;
    virtual bool IsCompleted() const = 0;
    virtual bool CanBeActivated() const = 0;
    virtual bool HasBeenSeenByTheUser() const = 0;
    virtual void SetSeenByTheUser(bool seen) const = 0;
    virtual bool WasClaimed() const = 0;
    virtual std::string RewardDescription() const { return Reward()->GetDescription(); }
    virtual std::string QuestID() const = 0;
    virtual void Activate() const = 0; // from now on it counts; again changes nothing
};

class QuestDefinition : public Definition, public IQuestDefinition, public Referable {
public:
    REFLECTED_TYPE(QuestDefinition)

    LocalizedText title, description; // {0}: how often
    SpriteRef image;
    int tavernPriority = 0; // smaller ones first
    int targetProgress = 1;
    Owned<QuestTracker> questTracker;
    Owned<QuestReward> questReward;
    Condition::List questRequirements;

    QuestReward* Reward() const override { return questReward.Get(); }
    LocalizedText Title() const override { return title; }
    LocalizedText Description() const override { return description.With({DescribedNumber()}); }
    SpriteRef Image() const override { return image; }
    int TargetProgress() const override { return targetProgress; }
    int CurrentProgress() const override;
    bool IsCompleted() const override { return CurrentProgress() >= targetProgress; }
    bool CanBeActivated() const override;
    bool HasBeenSeenByTheUser() const override;
    void SetSeenByTheUser(bool seen) const override;
    bool WasClaimed() const override;
    // Nothing of it is left to be done: claimed, or what it pays came from elsewhere. What follows it may begin.
    bool IsSettled() const { return WasClaimed() || questReward->IsOwned(); }
    std::string QuestID() const override { return name; }
    void Activate() const override;

    std::string GetDescription() const { return Description().Text(); }
    void Deactivate() const { questTracker->UnBind(); }
    void Claim() const; // by the quest manager, which knows that it may be

protected:
    virtual int DescribedNumber() const { return targetProgress; }

private:
    void OnProgressTracked(int progressToAdd) const;
    void OnProgressOverride(int progressToOverride) const;
    void SetProgress(int progress) const;
};

// Has a text for each step of the story.
class BardQuestDefinition : public QuestDefinition {
public:
    REFLECTED_TYPE(BardQuestDefinition)
    std::vector<LocalizedText> allDescriptions;

    LocalizedText Description() const override;
};

class NullifyPoisonStacksQuestDefinition : public QuestDefinition {
public:
    REFLECTED_TYPE(NullifyPoisonStacksQuestDefinition)

protected:
    int DescribedNumber() const override;
};

class ReachLevelQuestDefinition : public QuestDefinition {
public:
    REFLECTED_TYPE(ReachLevelQuestDefinition)

protected:
    int DescribedNumber() const override;
};

class TowerZoneCompletionQuestDefinition : public QuestDefinition {
public:
    REFLECTED_TYPE(TowerZoneCompletionQuestDefinition)
    Shared<TowerZoneDefinition> towerZoneDefinition;

    LocalizedText Description() const override;
};
