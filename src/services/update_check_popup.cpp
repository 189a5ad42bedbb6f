/*
 * Turns the state of UpdaterManager into the views of the dialog. The buttons call UpdaterManager
 * directly, and RefreshUpdateState keeps nothing itself but reads everything anew.
 */
#include "services/update_check_popup.h"

#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "services/updater_manager.h"

REFLECTION_TYPE(UpdateCheckPopup, BasePopUp, processingView, noUpdatesAvailableView, updateAvailableView,
                updateButtonView, updateInProgressView, checkForUpdatesButton, updateButton, latestVersionLabel,
                localizedLatestVersionText)

void UpdateCheckPopup::Start() {
    checkForUpdatesButton->OnClick.Add(this, &UpdaterManager::CheckUpdates);
    updateButton->OnClick.Add(this, &UpdaterManager::ConfirmUpdate);
    RefreshUpdateState();
}

void UpdateCheckPopup::RefreshUpdateState() {
    bool looking = UpdaterManager::IsLookingForUpdate(), available = UpdaterManager::IsUpdateAvailable();
    bool updating = UpdaterManager::IsUpdateInProgress();
    processingView->SetActive(looking);
    // While a search runs, neither result is shown, even if an update was already known.
    // Afterwards exactly one of the two is.
    noUpdatesAvailableView->SetActive(!available && !looking);
    updateAvailableView->SetActive(available && !looking);
    // During an update the button gives way to the progress view, while the view around the
    // available update can stay.
    updateButtonView->SetActive(available && !looking && !updating);
    updateInProgressView->SetActive(updating);
    latestVersionLabel->GetObject().SetActive(available); // the store tells of no other
    LocalizedLabel::Show(*latestVersionLabel, localizedLatestVersionText.With({UpdaterManager::NewestVersion()}));
}
