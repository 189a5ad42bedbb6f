// Checks whether the player's arena name was removed after a report, and opens the ReportPopup then.
#pragma once

#include "engine/date.h"
#include "engine/scenes.h"

class ReportManager : public Component, public Single<ReportManager> {
public:
    REFLECTED_TYPE(ReportManager)

    static constexpr const char* FLAG_KEY = "isFlaggedForReport";
    static constexpr const char* LAST_TIME_INVOKED = "LastInvokeTimeReportCheck";

    static void CheckStatusAndAct(); // each time the city opens; looks every five minutes at most
    static Task<bool> IsCurrentPlayerFlagged();

protected:
    void Awake() override;

private:
    Task<> CheckStatus();
    void TakeNameAway();

    TaskHandle check;
};
