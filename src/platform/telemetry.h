// Interfaces for analytics events and crash reports.
#pragma once

#include <string>

#include "engine/reflect.h"
#include "engine/task.h"

class Analytics {
public:
    virtual ~Analytics() = default;

    // Sent with every event as "Player ID" and "Player Play Time".
    std::string playerId, playerPlayTime;

    virtual void Track(std::string_view event, Json properties) = 0;
};

// Every line of the debug log arrives here by itself.
class CrashReports {
public:
    virtual ~CrashReports() = default;

    virtual Task<> Initialize() = 0; // from then on a crash of the process is reported too
    virtual void SetUserId(std::string_view id) = 0;
    virtual void SetKey(std::string_view key, std::string_view text) = 0;
    virtual void Log(std::string_view line) = 0;
    virtual void ReportException(std::string_view what) = 0;
};
