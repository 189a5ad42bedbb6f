// The hero may make a card better, or take gold instead.
#pragma once

#include "map/option_popup.h"

class Anvil;
class Button;
class Label;

class UpgradePopup : public OptionPopup {
public:
    REFLECTED_TYPE(UpgradePopup)

    Event<> OnConfirmedButtonClicked, OnSkipButtonClicked; // neither when it is put off

    // One after the other, as many as there are. The run counts them, so that a restart brings the rest.
    static void OpenForOwed(const std::string& popupName, int count);

protected:
    void Start() override;

private:
    void OnSelectionChanged();
    void OnConfirmButton();
    void OnSkipButton();
    void CancelButton();
    void Finish(bool done);

    Ref<Anvil> anvil;
    Ref<Button> confirmUpgradeButton, skipButton, cancelButton; // the last one may be missing
    Ref<Label> coinLabel;
    int skipGoldCount = 0;
};
