/*
 * Fills in the rows of the dojo's lists from riddle data and what the account has won. A class row
 * counts its won riddles and raises an event with itself when clicked; a riddle row works out its
 * state first, then lets that state choose the views, buttons, colours and reward marks. Neither
 * row changes the page or starts a battle itself: whoever instantiates it calls Setup and listens
 * to its event. Progress comes from DailyChallengeManager, and what is drawn shows it as it stood
 * at Setup.
 */
#include "modes/challenge_item.h"

#include "app/hint.h"
#include "classes/class_scriptable.h"
#include "cosmetics/player_view_loader.h"
#include "engine/motion/tween.h"
#include "engine/palette.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "modes/daily_challenge_data.h"
#include "modes/daily_challenge_manager.h"

REFLECTION_TYPE(DailyChallengeReward, Component, rewardIcon, amountLabel, claimedMark)
REFLECTION_TYPE(ChallengeClassItem, Component, challengeClassItemButton, figure, title, totalChallengesDoneLabel, pip,
                pips, completedIcon)
REFLECTION_TYPE(ChallengeItem, Component, playButton, replayButton, lockedButton, openView, lockedView, figure,
                challengeNumber, title, hint, challengeLockMessageLabel, claimedImage, reward, challengeRewardContainer)

void DailyChallengeReward::Setup(const GiftableItemDefinition& gift, bool claimed, bool onPaper) {
    auto look = gift.Look();
    rewardIcon->sprite = look.sprite;
    rewardIcon->color = look.tint;
    amountLabel->text = "+" + std::to_string(gift.amount); // not a price
    amountLabel->color = Palette::Get(onPaper ? "PaperText" : "SoftText");
    claimedMark->SetActive(claimed);
    Explain(GetObject(), look.name);
}

// ---- A class

void ChallengeClassItem::Setup(Shared<ClassScriptable> newClass, std::vector<Shared<DailyChallengeData>> challenges) {
    playerClass = std::move(newClass);
    challengeDataList = std::move(challenges);
    figure->LoadView(std::string(NameOf(playerClass->Class)));
    LocalizedLabel::Show(*title, playerClass->localizedClassName);
    totalChallengesDoneLabel->text = DoneText();
    // An empty list counts as done: 0 == 0 shows the icon beside "0/0".
    completedIcon->SetActive(Completed() == int(challengeDataList.size()));
    // Pips are added to whatever the container holds, so Setup is meant to run once for a row.
    // With 2 of 3 won, the first two turn Leaf and the third keeps the template's colour; they
    // show how many are won, not which.
    for (int i = 0; i < int(challengeDataList.size()); i++)
        if (i < Completed()) pip.Instantiate<Image>(pips.Get())->color = Palette::Get("Leaf");
        else pip.Instantiate(pips.Get());
    challengeClassItemButton->OnClick.Add(this, [this] { OnSelectClassChallenges.Raise(this); });
}

int ChallengeClassItem::Completed() const {
    // Asks the manager anew at each call, so no count has to be kept in step after a win.
    return int(std::ranges::count_if(challengeDataList, DailyChallengeManager::HasCompletedChallenge,
                                     &DailyChallengeData::challengeID));
}

std::string ChallengeClassItem::DoneText() const {
    return std::to_string(Completed()) + "/" + std::to_string(challengeDataList.size());
}

// ---- A riddle

void ChallengeItem::Setup(Shared<DailyChallengeData> challenge, int number) {
    data = std::move(challenge);
    // Completed is tested first, so a won riddle stays replayable whatever its requirement says.
    // UpdateView and SetupRewards both read this state, so it has to be set before they run.
    CurrentState = DailyChallengeManager::HasCompletedChallenge(data->challengeID) ? ChallengeItemState::COMPLETED
                   : DailyChallengeManager::IsOpen(*data)                          ? ChallengeItemState::FREE
                                                                                   : ChallengeItemState::LOCKED;
    challengeNumber->text = "#" + std::to_string(number);
    LocalizedLabel::Show(*title, data->title);
    LocalizedLabel::Show(*hint, data->hint);
    for (auto* button : {playButton.Get(), replayButton.Get()})
        button->OnClick.Add(this, [this] { OnLoadChallenge.Raise(data); });
    lockedButton->OnClick.Add(this, &ChallengeItem::ShowLockMessage);
    UpdateView();
    SetupRewards();
}

void ChallengeItem::UpdateView() {
    bool isLocked = CurrentState == ChallengeItemState::LOCKED, isDone = CurrentState == ChallengeItemState::COMPLETED;
    openView->SetActive(!isLocked);
    lockedView->SetActive(isLocked);
    if (!isLocked) figure->LoadView(std::string(NameOf(data->PlayerClass->Class)));
    playButton->GetObject().SetActive(CurrentState == ChallengeItemState::FREE);
    replayButton->GetObject().SetActive(isDone);
    claimedImage->SetActive(isDone);
    challengeNumber->color = title->color = Palette::Get(isLocked ? "SoftText" : "PaperText");
}

void ChallengeItem::SetupRewards() {
    for (auto& each : data->challengeRewards)
        reward.Instantiate<DailyChallengeReward>(challengeRewardContainer.Get())
            ->Setup(each, CurrentState == ChallengeItemState::COMPLETED, CurrentState != ChallengeItemState::LOCKED);
}

// It stands there all the time; a tap points at it.
void ChallengeItem::ShowLockMessage() {
    // Brings a punch that is still running to its end first, so quick taps start from the resting
    // scale and do not add up.
    Tween::CompleteAll(challengeLockMessageLabel);
    Tween::PunchScale(challengeLockMessageLabel, 0.12f, 0.4f);
}
