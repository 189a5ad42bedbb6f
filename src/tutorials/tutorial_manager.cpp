#include "tutorials/tutorial_manager.h"

#include "core/game_manager.h"
#include "core/game_state.h"
#include "core/save_manager.h"

REFLECTION_TYPE(TutorialManager, Component, firstTutorials)

static std::vector<int>& Completed() { return Game().CurrentGameState()->TutorialsCompleted; }
static int SavedId(TutorialType tutorial) { return 1000 + int(tutorial); }

void TutorialManager::Awake() {
    ClaimInstance(this);
    Game().features.completeFirstTutorials.Add(this, &TutorialManager::CompleteFirstTutorials);
}

bool TutorialManager::HasCompletedTutorial(TutorialType tutorial) {
    return std::ranges::find(Completed(), SavedId(tutorial)) != Completed().end();
}

void TutorialManager::CompleteFirstTutorials() {
    for (auto tutorial : firstTutorials)
        if (!HasCompletedTutorial(tutorial)) Completed().push_back(SavedId(tutorial));
    Game().saveManager->SaveGameState();
}
