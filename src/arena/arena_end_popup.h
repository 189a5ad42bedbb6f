// An arena run is over: how it went and what it has brought.
#pragma once

#include "app/base_pop_up.h"

class Button;
class Label;

class ArenaEndPopup : public BasePopUp {
public:
    REFLECTED_TYPE(ArenaEndPopup)

    // Of the run that is about to be closed; it tells of the points before and after.
    static ArenaEndPopup* OpenForRun();

private:
    void Setup();
    Task<> TextAnimation(float change, float before);
    void ShowElo(float change, float elo);

    Ref<Button> continueButton;
    Ref<Label> ClassLabel, WinsLabel, RewardLabel, eloLabel, yourEloLabel;
    Ref<Object> eloView, winMessageGO, antiCheatMessageGO, heroPlace;
    Color winColor, loseColor;
};
