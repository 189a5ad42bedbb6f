/*
 * Asks the time sources in order and keeps the first usable answer: public services, then the
 * backend, then the device.
 */
#include "services/time_utils.h"

#include "engine/log.h"
#include "services/crash_report_context.h"
#include "services/time_servers.h"

TimeUtils::TimeUtils() {
    for (auto& service : ServiceSettings::Get().timeServices)
        _timeServers.push_back(std::make_unique<PublicTimeServer>(service));
    _timeServers.push_back(std::make_unique<ServicesTimeServer>());
    _timeServers.push_back(std::make_unique<LocalUTCNow>()); // so that the game can be played without a connection
}

Date TimeUtils::UtcNow() const { return Calendar::UtcNow(); }
Date TimeUtils::Now() const { return Calendar::Now(); }

Task<> TimeUtils::UpdateTimeServerAsync() {
    // If no source answers, this stays false while the times of an earlier sync remain. The waits
    // add up: two public services that time out cost 8 seconds before the backend is asked. The
    // device's own time counts as synced too.
    isSynced = false;
    for (auto& server : _timeServers) {
        try {
            auto time = co_await server->GetUtcTimeAsync();
            if (time == Date()) continue;
            utcNowServer = fakeUtcNowServer = time;
            isSynced = true;
            co_return;
        } catch (const std::exception& error) {
            Log::Warning(error.what());
            CrashReportContext::LogException(error.what());
        }
    }
}
