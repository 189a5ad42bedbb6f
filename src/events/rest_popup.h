// A campfire: the hero sleeps, or eats well. At a damp one both hurt.
#pragma once

#include "map/option_popup.h"

class Button;
class LocalizeSmartText;

class RestPopup : public OptionPopup {
public:
    REFLECTED_TYPE(RestPopup)

    void Open() override;

private:
    void OnRestButton();
    void OnMaxHp();
    void ClosePopup(); // the campfire stays
    void ChangeHealth(float change, const char* decision, const char* defeatedReason);

    Ref<Button> maxHpButton, restButton, laterButton; // nobody leaves a damp one
    float healPercent = 0;                            // negative at a damp one
    int maxHp = 0;                                    // as well
    Ref<LocalizeSmartText> healDescriptionLabel, maxHealDescriptionLabel;
};
