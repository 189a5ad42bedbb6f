/*
 * Sends a report about a player as a web form and tells listeners how that went. Setup has to
 * supply both players before the report button is pressed. Sending and closing both raise
 * OnReportSent before Close, so a listener gets its answer either way.
 */
#include "arena/arena_report_popup.h"

#include "engine/log.h"
#include "engine/net/http.h"
#include "engine/ui/button.h"
#include "engine/ui/text_input.h"
#include "services/service_settings.h"

REFLECTION_TYPE(ArenaReportPopup, BasePopUp, reportButton, closeButton, reportMessage)

void ArenaReportPopup::Start() {
    reportButton->OnClick.Add(this, &ArenaReportPopup::SendReport);
    closeButton->OnClick.Add(this, &ArenaReportPopup::ClosePopup);
}

void ArenaReportPopup::Setup(std::string reportedByID, std::string reportTargetID, std::string reportedByName,
                             std::string reportTargetName) {
    ReportedByID = std::move(reportedByID);
    ReportTargetID = std::move(reportTargetID);
    ReportByName = std::move(reportedByName);
    ReportTargetName = std::move(reportTargetName);
}

void ArenaReportPopup::SendReport() {
    // Both buttons go dead before the request starts: a second press would send the report twice,
    // and closing during the wait would raise OnReportSent an extra time.
    reportButton->SetInteractable(false);
    closeButton->SetInteractable(false);
    StartTask(SendReportRoutine());
}

Task<> ArenaReportPopup::SendReportRoutine() {
    auto& settings = ServiceSettings::Get();
    // The form has fields for the two ids and the message only, so the names travel inside the
    // text.
    auto message = "Reported By Name: " + ReportByName + " | Reported Target Name: " + ReportTargetName +
                   " ||| Message: " + reportMessage->Text();
    Http::Request request{.address = settings.reportAddress,
                          .form = {{settings.reportedByField, ReportedByID},
                                   {settings.reportTargetField, ReportTargetID},
                                   {settings.reportMessageField, message}},
                          .timeout = 5};
    auto answer = co_await Http::Send(request);
    bool sent = answer.result == Http::Result::Success;
    if (!sent) Log::Warning("The report could not be sent: " + answer.error);
    OnReportSent.Raise(sent);
    Close();
}

void ArenaReportPopup::ClosePopup() {
    OnReportSent.Raise(false);
    Close();
}
