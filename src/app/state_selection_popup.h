// Asks which GameState to keep when the one on the device and the one in the cloud have diverged.
#pragma once

#include "app/question_popup.h"

class Button;
class ConfirmStateSelectionPopup;
class Label;

class StateSelectionPopup : public BasePopUp {
public:
    REFLECTED_TYPE(StateSelectionPopup)

    Event<> OnLoadCloudStateConfirmed, OnLoadLocalStateConfirmed;

    // As they stand in the account.
    void Setup(const std::string& cloudCreatedData, const std::string& cloudLastUpdateDate,
               const std::string& cloudTotalPlayTime, const std::string& localCreatedData,
               const std::string& localLastUpdateDate, const std::string& localTotalPlayTime);

protected:
    void Start() override;

private:
    void SelectLocal() { Select(true); }
    void SelectCloud() { Select(false); }
    void Select(bool local);
    void Confirm(bool local);

    Ref<Button> selectLocalButton, selectCloudButton;
    Ref<Label> cloudStateCreationDateLabel, cloudStateLastUpdateTimeLabel, cloudTotalSavePlayTimeLabel;
    Ref<Label> localStateCreationDateLabel, localStateLastUpdateTimeLabel, localTotalSavePlayTimeLabel;
    LocalizedText stateLastUpdateTimeLocalizedLabel, stateCreationDateLocalizedLabel, totalSavePlayTimeLocalizedLabel;
    Ref<ConfirmStateSelectionPopup> confirmStateSelectionPopup; // the open one
};

// Asks once more: the other copy is lost.
class ConfirmStateSelectionPopup : public QuestionPopup {
public:
    REFLECTED_TYPE(ConfirmStateSelectionPopup)

    void Setup(bool localSelected);

private:
    LocalizedText localStateLocalizedString, cloudStateLocalizedString;
};
