// The hero may make a card better, or take gold instead.
#pragma once

#include "core/reward_dialogs.h"
#include "map/option_popup.h"

class Anvil;
class Button;
class Label;

class UpgradePopup : public OptionPopup, public IUpgradeDialog {
public:
    REFLECTED_TYPE(UpgradePopup)

    Event<> OnConfirmedButtonClicked, OnSkipButtonClicked; // neither when it is put off

    static void OpenForOwed(const std::string& popupName, int count); // one after the other
    void SetupOwed(const std::string& popupName, int count) override;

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
