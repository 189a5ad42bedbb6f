/*
 * Hands the ids and names given to Setup on to a report popup, and hides the button once a report
 * was sent. Setup has to come before the first click, because OpenReport passes on whatever is
 * stored by then.
 */
#include "services/report_button.h"

#include "app/popup_manager.h"
#include "arena/arena_report_popup.h"
#include "engine/ui/button.h"
#include "services/service_settings.h"

REFLECTION_TYPE(ReportButton, Component, reportButton)

void ReportButton::Setup(std::string reportedBy, std::string reportTarget, std::string reportedByName,
                         std::string reportTargetName) {
    ReportedBy = std::move(reportedBy);
    ReportTarget = std::move(reportTarget);
    ReportedByName = std::move(reportedByName);
    ReportTargetName = std::move(reportTargetName);
}

void ReportButton::Start() {
    reportButton->OnClick.Add(this, &ReportButton::OpenReport);
    if (ServiceSettings::Get().reportAddress.empty()) reportButton->GetObject().SetActive(false); // nobody reads them
}

void ReportButton::OpenReport() {
    auto* popup = PopupManager::Instance()->OpenPopup<ArenaReportPopup>("ArenaReportPopup");
    popup->Setup(ReportedBy, ReportTarget, ReportedByName, ReportTargetName);
    popup->OnReportSent.Add(this, &ReportButton::OnReportSent);
}

void ReportButton::OnReportSent(bool sent) {
    // A report that failed leaves the button where it is, so the player can try again, and
    // OnConfirmed isn't raised.
    if (!sent) return;
    reportButton->GetObject().SetActive(false);
    OnConfirmed.Raise();
}
