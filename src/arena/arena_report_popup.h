// Takes down what is wrong with another player's name, and sends it.
#pragma once

#include "app/base_pop_up.h"

class Button;
class TextInput;

class ArenaReportPopup : public BasePopUp {
public:
    REFLECTED_TYPE(ArenaReportPopup)

    Event<bool> OnReportSent; // once: whether it was

    void Setup(std::string reportedByID, std::string reportTargetID, std::string reportedByName,
               std::string reportTargetName);

protected:
    void Start() override;

private:
    void SendReport();
    Task<> SendReportRoutine();
    void ClosePopup();

    std::string ReportedByID, ReportTargetID, ReportByName, ReportTargetName;
    Ref<Button> reportButton, closeButton;
    Ref<TextInput> reportMessage;
};
