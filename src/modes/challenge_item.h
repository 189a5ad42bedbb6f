// What the dojo's list is made of: a class with how far it has come, one riddle, and what a riddle pays.
#pragma once

#include "engine/definition.h"
#include "engine/draw/draw.h"
#include "engine/object.h"

class Button;
class ClassScriptable;
class DailyChallengeData;
class Image;
class Label;
class PlayerViewLoader;
struct GiftableItemDefinition;

class DailyChallengeReward : public Component {
public:
    REFLECTED_TYPE(DailyChallengeReward)

    void Setup(const GiftableItemDefinition& gift, bool claimed, bool onPaper = true);

private:
    Ref<Image> rewardIcon;
    Ref<Label> amountLabel;
    Ref<Object> claimedMark;
};

class ChallengeClassItem : public Component {
public:
    REFLECTED_TYPE(ChallengeClassItem)

    Event<ChallengeClassItem*> OnSelectClassChallenges;

    Shared<ClassScriptable> playerClass;
    std::vector<Shared<DailyChallengeData>> challengeDataList; // the first one first

    void Setup(Shared<ClassScriptable> newClass, std::vector<Shared<DailyChallengeData>> challenges);
    int Completed() const;
    std::string DoneText() const; // "1/3"

private:
    Ref<Button> challengeClassItemButton;
    Ref<PlayerViewLoader> figure;
    Ref<Label> title, totalChallengesDoneLabel;
    TemplateRef pip; // one for each riddle
    Ref<Object> pips, completedIcon;
};

enum class ChallengeItemState { FREE, COMPLETED = 2, LOCKED };

class ChallengeItem : public Component {
public:
    REFLECTED_TYPE(ChallengeItem)

    Event<const Shared<DailyChallengeData>&> OnLoadChallenge;

    ChallengeItemState CurrentState = ChallengeItemState::FREE;
    Shared<DailyChallengeData> data;

    void Setup(Shared<DailyChallengeData> challenge, int number);

private:
    void UpdateView();
    void SetupRewards();
    void ShowLockMessage();

    Ref<Button> playButton, replayButton, lockedButton;
    Ref<Object> openView, lockedView; // what an open one shows, and one that is still locked
    Ref<PlayerViewLoader> figure;
    Ref<Label> challengeNumber, title, hint, challengeLockMessageLabel;
    Ref<Object> claimedImage;
    TemplateRef reward;
    Ref<Object> challengeRewardContainer;
};
