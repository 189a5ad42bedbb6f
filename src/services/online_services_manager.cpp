/*
 * Starts the online services and runs the callbacks that wait for them. RunOnInitialized queues a
 * callback only until the services are up; after that it runs it directly.
 */
#include "services/online_services_manager.h"

#include "engine/log.h"
#include "platform/platform.h"
#include "services/crash_report_context.h"

REFLECTION_TYPE(OnlineServicesManager, Component)

void OnlineServicesManager::Awake() { ClaimInstance(this); }

bool OnlineServicesManager::IsInitialized() {
    return Platform::Get().onlineServices->State() == ServicesState::Initialized;
}

Task<> OnlineServicesManager::Setup() {
    // If this throws, the event isn't raised and the queued callbacks stay queued.
    co_await Platform::Get().onlineServices->Initialize(Environment);
    OnInitialized.Raise();
    OnInitialized.Clear();
    CrashReportContext::UpdateServicesInitializationStateKeyMetadata();
}

void OnlineServicesManager::RunOnInitialized(Referable* owner, std::function<void()> callback) {
    if (!callback) return;
    if (IsInitialized()) return callback();
    OnInitialized.Add(owner, [callback = std::move(callback)] { Log::Guard("OnlineServicesManager", callback); });
}
