// The dojo: eight teachers, and behind each of them the riddles of one class.
#pragma once

#include "app/base_pop_up.h"
#include "core/common_types.h"
#include "engine/definition.h"
#include "engine/text/texts.h"

class Button;
class ChallengeClassItem;
class DailyChallengeData;
class Label;

class ChallengesPopup : public BasePopUp {
public:
    REFLECTED_TYPE(ChallengesPopup)

    void Open() override;
    // Leaves the page as it is when no row has this class.
    void OpenClassTab(PlayerClass playerClass);

private:
    void CreateChallengesClassItems();
    void OnSelectClassChallenges(ChallengeClassItem* classItem);
    void CreateChallengesItems(const ChallengeClassItem& classItem);
    void ReturnToClasses();
    // Ignored while the window is closing, so a second tap starts no second battle.
    void OnChallengeSelected(const Shared<DailyChallengeData>& challenge);
    Task<> UpdateTimeRoutine();

    TemplateRef classItemTemplate, challengeItemTemplate;
    // Each switch turns one page off and the other on; a container is the parent of its page's
    // rows.
    Ref<Object> classesPage, classesContainer, challengesPage, challengesContainer;
    Ref<Button> returnToClassesButton;
    Ref<Label> timerLabel, className, classProgress;
    LocalizedText freeLocalizedKey; // once the day has passed
    // Filled by Open in the order of the selectable classes and read by OpenClassTab.
    std::vector<Ref<ChallengeClassItem>> allChallengesClassInstances;
};
