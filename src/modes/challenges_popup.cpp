/*
 * Runs the dojo window as two pages, one of classes and one of the chosen class's riddles. Opening
 * builds the class rows and starts the countdown; picking a class rebuilds the riddle rows, and
 * picking a riddle hands it to DailyChallengeManager and closes the window. The rows report back
 * through events, so they know nothing of the pages. Open has to come before OpenClassTab, which
 * searches the rows it built.
 */
#include "modes/challenges_popup.h"

#include "classes/class_scriptable.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "engine/motion/tween.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "modes/challenge_item.h"
#include "modes/daily_challenge_data.h"
#include "modes/daily_challenge_manager.h"

REFLECTION_TYPE(ChallengesPopup, BasePopUp, classItemTemplate, challengeItemTemplate, classesPage, classesContainer,
                challengesPage, challengesContainer, returnToClassesButton, timerLabel, className, classProgress,
                freeLocalizedKey)

void ChallengesPopup::Open() {
    CreateChallengesClassItems();
    returnToClassesButton->OnClick.Add(this, &ChallengesPopup::ReturnToClasses);
    StartTask(UpdateTimeRoutine());
    BasePopUp::Open();
}

void ChallengesPopup::CreateChallengesClassItems() {
    auto& all = DailyChallengeManager::Instance()->AllDailyChallenges();
    for (auto& heroClass : Game().DeravSelecteableClasses()) {
        std::vector<Shared<DailyChallengeData>> ofClass;
        // Keeps the manager's order by challengeID, which later gives the riddles their numbers.
        std::ranges::copy_if(all, std::back_inserter(ofClass),
                             [&](auto& each) { return each->PlayerClass->Class == heroClass->Class; });
        auto* item = classItemTemplate.Instantiate<ChallengeClassItem>(classesContainer.Get());
        item->Setup(heroClass, std::move(ofClass));
        item->OnSelectClassChallenges.Add(this, &ChallengesPopup::OnSelectClassChallenges);
        allChallengesClassInstances.push_back(item);
    }
}

Task<> ChallengesPopup::UpdateTimeRoutine() {
    auto& manager = *DailyChallengeManager::Instance();
    // Asks the clock again after each unscaled second. Once the free riddle is ready the loop ends
    // and the label stays on the free text.
    while (!manager.FreeChallengeReady()) {
        timerLabel->text = TimeSpanText(manager.RemainingTime(), "hh:mm:ss");
        co_await UnscaledSeconds(1);
    }
    LocalizedLabel::Show(*timerLabel, freeLocalizedKey);
}

// ---- From the classes to the riddles of one, and back

void ChallengesPopup::OpenClassTab(PlayerClass playerClass) {
    for (auto& item : allChallengesClassInstances)
        if (item->playerClass->Class == playerClass) return OnSelectClassChallenges(item.Get());
}

void ChallengesPopup::OnSelectClassChallenges(ChallengeClassItem* classItem) {
    LocalizedLabel::Show(*className, classItem->playerClass->localizedClassName);
    classProgress->text = classItem->DoneText();
    classesPage->SetActive(false);
    challengesPage->SetActive(true);
    CreateChallengesItems(*classItem);
}

void ChallengesPopup::CreateChallengesItems(const ChallengeClassItem& classItem) {
    // The rows of the class seen before go first, or both sets would stand in the list.
    challengesContainer->DestroyChildren();
    float step = 0;
    int number = 0;
    for (auto& challenge : classItem.challengeDataList) {
        auto* item = challengeItemTemplate.Instantiate<ChallengeItem>(challengesContainer.Get());
        item->Setup(challenge, ++number);
        item->OnLoadChallenge.Add(this, &ChallengesPopup::OnChallengeSelected);
        step = item->GetObject().GetRect()->Size().y + 25;
    }
    // Past what is won, so that the next one is in sight.
    float way = step * float(std::max(classItem.Completed() - 3, 0));
    // A row of height 100 gives a step of 125; with 5 won the list moves by 125 * (5 - 3) = 250,
    // and with 3 or fewer it stays at 0. An empty class leaves the step at 0 too.
    Tween::MoveAnchoredY(challengesContainer, way, 0.5f).From(0);
}

void ChallengesPopup::ReturnToClasses() {
    challengesPage->SetActive(false);
    classesPage->SetActive(true);
}

void ChallengesPopup::OnChallengeSelected(const Shared<DailyChallengeData>& challenge) {
    if (IsClosing()) return;
    // A copy of its own, because the reference leads to the row's data member and the row may go
    // while the battle is set up.
    auto chosen = challenge;
    SetInteractablesActive(false);
    DailyChallengeManager::Instance()->LoadChallenge(chosen);
    Game().persistentEventSystem.Dispatch(OnDailyChallengeStartedEvent{{}, chosen.get()});
    Close();
}
