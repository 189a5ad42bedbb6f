// Knows which tutorials the player has completed.
#pragma once

#include "engine/scenes.h"
#include "tutorials/tutorial_type.h"

class TutorialManager : public Component, public Single<TutorialManager> {
public:
    REFLECTED_TYPE(TutorialManager)

    std::vector<TutorialType> firstTutorials; // those of the tutorial run

    static bool HasCompletedTutorial(TutorialType tutorial);
    void CompleteFirstTutorials(); // and saves

protected:
    void Awake() override;
};
