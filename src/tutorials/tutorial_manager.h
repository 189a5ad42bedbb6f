// Knows the lessons of the game and which of them the player has completed, and shows one when its time has come.
//
//     TutorialManager::Instance()->CompleteTutorial(TutorialType::Thief_Tutorial);
//
// It listens to battles, maps and the city and starts their TutorialFlows, which decide which lesson comes when.
#pragma once

#include "core/tutorial_type.h"
#include "engine/definition.h"
#include "engine/scenes.h"
#include "engine/task.h"

class BasePopUp;
class TutorialData;
class TutorialPopup;

class TutorialManager : public Component, public Single<TutorialManager> {
public:
    REFLECTED_TYPE(TutorialManager)

    static inline bool isOn = true; // false shows no lesson at all: for tests and the developers' options

    Event<TutorialType> OnTutorialEnd; // it leaves the screen, completed or not; nobody listens yet

    static bool TutorialActive(); // a lesson is on the screen

    static void Introduce(TutorialType lesson); // a screen has opened that it begins to explain

    // None when it isn't due.
    TutorialPopup* ShowTutorial(TutorialType tutorial);
    Task<bool> Show(TutorialType tutorial); // the same, and waits for its end; answers whether it was shown
    Task<> ShowOnce(TutorialType tutorial); // and completes it then

    Shared<TutorialData> GetTutorialData(TutorialType tutorial) const;
    bool IsDue(TutorialType tutorial) const; // not completed, its requirements are, and it is for this kind of run

    static bool HasCompletedTutorial(TutorialType tutorial);
    void CompleteTutorial(TutorialType tutorial); // and saves
    void CompleteFirstTutorials();
    void ResetFirstTutorials();
    void Forget(TutorialType tutorial); // so that it can be shown again

protected:
    void Awake() override;

private:
    void StartBattleTutorials();
    void StartMapTutorials();
    void StartCityTutorials();
    void OnPopupOpen(BasePopUp* popup);
    void OnBattleWon();

    std::vector<Shared<TutorialData>> tutorialDataList;
    std::vector<TutorialType> firstTutorials; // shown in RunKind::Tutorial only
    TemplateRef tutorialPopupTemplate, mapArrowTemplate;
    Ref<TutorialPopup> shown; // the last one
};
