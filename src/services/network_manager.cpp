/*
 * Probes the connection in an endless loop, keeps the latest answer and raises an event when it
 * differs from the one before.
 */
#include "services/network_manager.h"

#include "engine/log.h"
#include "engine/net/http.h"
#include "platform/platform.h"
#include "services/crash_report_context.h"
#include "services/service_settings.h"

REFLECTION_TYPE(NetworkManager, Component)

void NetworkManager::Awake() {
    if (!ClaimInstance(this)) GetObject().Destroy();
}

bool NetworkManager::HasInternetConnection() { return Instance() && Instance()->hasInternetConnection; }

float NetworkManager::RetryTime() {
    float seconds = Platform::Get().remoteConfiguration->GetFloat("network_retry_time", RETRY_TIME);
    // Anything below 1 falls back to the default, so a configured 0 means 90 and not a loop
    // without pauses.
    return seconds >= 1 ? seconds : RETRY_TIME;
}

void NetworkManager::CheckNetworkReachability() {
    // Each call starts another loop, so one call is enough.
    StartTask(CheckNetworkRoutine());
    initialized = true;
}

Task<bool> NetworkManager::Probe() {
    Http::Request request{ServiceSettings::Get().connectivityAddress};
    if (request.address.empty()) co_return co_await Platform::Get().onlineServices->IsInternetReachable();
    auto answer = co_await Http::Send(request);
    co_return answer.result == Http::Result::Success;
}

Task<> NetworkManager::CheckNetworkRoutine() {
    // The pause is the loop's step, so the first probe runs at once. The interval is read only
    // here.
    for (float interval = RetryTime();; co_await UnscaledSeconds(interval)) {
        hasInternetConnection = co_await Probe();
        CrashReportContext::UpdateInternetConnectionKeyMetadata();
        // Starts from false, so a first probe that fails raises nothing.
        if (std::exchange(hadInternetConnection, hasInternetConnection) != hasInternetConnection)
            Log::Guard("NetworkManager", [this] { OnNetworkReachabilityChanged.Raise(hasInternetConnection); });
    }
}
