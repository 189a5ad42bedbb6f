// Beside another player's name: reports it.
#pragma once

#include "engine/component.h"

class ArenaReportPopup;
class Button;

class ReportButton : public Component {
public:
    REFLECTED_TYPE(ReportButton)

    Event<> OnConfirmed; // the report was sent

    void Setup(std::string reportedBy, std::string reportTarget, std::string reportedByName,
               std::string reportTargetName);

protected:
    void Start() override;

private:
    void OpenReport();
    void OnReportSent(bool sent);

    std::string ReportedBy, ReportTarget; // player ids
    std::string ReportedByName, ReportTargetName;
    Ref<Button> reportButton;
};
