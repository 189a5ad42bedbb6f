/*
 * Shows the dates and play time of two saved states and leads the player through choosing one and
 * confirming it. Either button opens a second dialog, and only a yes there raises the event for
 * the chosen side and closes both. After a no this dialog is still open, so the choice can be made
 * again. Loading the state is left to whoever listens to the events.
 */
#include "app/state_selection_popup.h"

#include "app/popup_manager.h"
#include "engine/date.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(StateSelectionPopup, BasePopUp, selectLocalButton, selectCloudButton, cloudStateCreationDateLabel,
                cloudStateLastUpdateTimeLabel, cloudTotalSavePlayTimeLabel, localStateCreationDateLabel,
                localStateLastUpdateTimeLabel, localTotalSavePlayTimeLabel, stateLastUpdateTimeLocalizedLabel,
                stateCreationDateLocalizedLabel, totalSavePlayTimeLocalizedLabel)
REFLECTION_TYPE(ConfirmStateSelectionPopup, QuestionPopup, localStateLocalizedString, cloudStateLocalizedString)

namespace {

// A date equal to a default Date is shown as a dash; others are turned into local time before they
// are written.
void ShowDate(Label& label, const LocalizedText& text, const std::string& saved) {
    auto date = ParseDate(saved);
    LocalizedLabel::Show(label, text.With({date == Date() ? "-" : DeviceDateText(Calendar::ToLocal(date))}));
}

void ShowPlayTime(Label& label, const LocalizedText& text, const std::string& saved) {
    auto span = ParseTimeSpan(saved);
    // Hours are counted in total and do not wrap into days: 1 day, 2 hours, 3 minutes and 4
    // seconds give 26, and with the rest 26:03:04.
    auto hours = std::to_string(std::chrono::duration_cast<std::chrono::hours>(span).count());
    auto value = span == TimeSpan::zero() ? "-" : hours + TimeSpanText(span, ":mm:ss");
    LocalizedLabel::Show(label, text.With({value}));
}

} // namespace

void StateSelectionPopup::Setup(const std::string& cloudCreatedData, const std::string& cloudLastUpdateDate,
                                const std::string& cloudTotalPlayTime, const std::string& localCreatedData,
                                const std::string& localLastUpdateDate, const std::string& localTotalPlayTime) {
    // Both sides share the same three patterns, so only the values differ between them.
    ShowDate(*cloudStateCreationDateLabel, stateCreationDateLocalizedLabel, cloudCreatedData);
    ShowDate(*cloudStateLastUpdateTimeLabel, stateLastUpdateTimeLocalizedLabel, cloudLastUpdateDate);
    ShowPlayTime(*cloudTotalSavePlayTimeLabel, totalSavePlayTimeLocalizedLabel, cloudTotalPlayTime);
    ShowDate(*localStateCreationDateLabel, stateCreationDateLocalizedLabel, localCreatedData);
    ShowDate(*localStateLastUpdateTimeLabel, stateLastUpdateTimeLocalizedLabel, localLastUpdateDate);
    ShowPlayTime(*localTotalSavePlayTimeLabel, totalSavePlayTimeLocalizedLabel, localTotalPlayTime);
}

void StateSelectionPopup::Start() {
    selectLocalButton->OnClick.Add(this, &StateSelectionPopup::SelectLocal);
    selectCloudButton->OnClick.Add(this, &StateSelectionPopup::SelectCloud);
}

void StateSelectionPopup::Select(bool local) {
    auto* popup = PopupManager::Instance()->OpenPopup<ConfirmStateSelectionPopup>("ConfirmStateSelectionPopup");
    popup->Setup(local);
    // The side is captured by value, as the handler runs long after this method has returned.
    popup->OnConfirmedClicked.Add(this, [this, local] { Confirm(local); });
    // Remembered so that Confirm can close the question along with this dialog.
    confirmStateSelectionPopup = popup;
}

void StateSelectionPopup::Confirm(bool local) {
    (local ? OnLoadLocalStateConfirmed : OnLoadCloudStateConfirmed).Raise();
    // Confirm runs from within the question's own Answer, before that has come to its Close. The
    // question lies in front and goes first, then the dialog behind it.
    if (confirmStateSelectionPopup) confirmStateSelectionPopup->CloseInstant();
    CloseInstant();
}

// The description of the chosen side is itself a LocalizedText and goes in as argument {0} of the
// question.
void ConfirmStateSelectionPopup::Setup(bool localSelected) {
    Fill({localSelected ? localStateLocalizedString : cloudStateLocalizedString});
}
