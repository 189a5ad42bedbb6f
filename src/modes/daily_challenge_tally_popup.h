// How a riddle went, and what the first victory has paid.
#pragma once

#include "app/base_pop_up.h"
#include "engine/text/texts.h"

class DailyChallengeData;
class Label;
class PlayerState;

class DailyChallengeTallyPopup : public BasePopUp {
public:
    REFLECTED_TYPE(DailyChallengeTallyPopup)

    void Setup(const DailyChallengeData& challenge, const PlayerState& hero, bool won, bool paid);

private:
    LocalizedText winLocalization, loseLocalization;
    Ref<Label> resultLabel;
    Ref<Object> figurePlace;
    TemplateRef reward;
    Ref<Object> rewards;
};
