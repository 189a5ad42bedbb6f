// The title screen: one tap begins the first adventure, resumes it, or leads to the city.
#pragma once

#include "engine/object.h"

class Button;

class MainMenu : public Component {
public:
    REFLECTED_TYPE(MainMenu)

    void OnTapStartButton();

    // Where a tap leads.
    void StartButtonCallback();
    void ContinueButtonCallback();
    void ContinueButtonTutorialCallback();

protected:
    void Start() override;
    void Update() override;

private:
    Task<> WaitForGame();
    void Leave();

    Ref<Button> TapToStartButton;
    Ref<Object> loadingImage; // while a tap waits for the game
    bool tapped = false;
    bool ready = false; // the game has started, and nothing is left to be chosen
};
