/*
 * Asks the store about an update when the component starts and whenever CheckUpdates is called,
 * and starts the store's own flow at once if there is one. The static queries read what the last
 * answered check left in the single instance, and without an instance they answer false or 0.
 */
#include "services/updater_manager.h"

#include "engine/log.h"
#include "platform/platform.h"

REFLECTION_TYPE(UpdaterManager, Component)

void UpdaterManager::Awake() { ClaimInstance(this); }

void UpdaterManager::Start() { StartTask(CheckForUpdate()); }

bool UpdaterManager::IsFeatureEnabled() { return Instance() && !Platform::Get().storeUpdate->IsLocal(); }
bool UpdaterManager::IsLookingForUpdate() { return Instance() && Instance()->isCheckingForUpdate; }
bool UpdaterManager::IsUpdateAvailable() {
    return Instance() && Instance()->appUpdateInfo.availability == UpdateAvailability::Available;
}
int UpdaterManager::NewestVersion() { return Instance() ? Instance()->appUpdateInfo.versionCode : 0; }
bool UpdaterManager::IsUpdateInProgress() {
    return Instance() &&
           (IsRunning(Instance()->updateFlow) || Instance()->appUpdateInfo.status == InstallStatus::Downloading);
}

void UpdaterManager::CheckUpdates() {
    // A second check would share the flag and the answer with the first, so it isn't begun.
    if (Instance() && !IsLookingForUpdate()) Instance()->StartTask(Instance()->CheckForUpdate());
}

Task<> UpdaterManager::CheckForUpdate() {
    isCheckingForUpdate = true;
    Log::Info("Checking for update...");
    try {
        // If the request throws, the answer of the check before stays in place.
        appUpdateInfo = co_await Platform::Get().storeUpdate->RequestInfo();
        Log::Info("Update availability: " + std::string(NameOf(appUpdateInfo.availability)));
        Log::Info("Available version code: " + std::to_string(appUpdateInfo.versionCode));
        if (IsUpdateAvailable()) updateFlow = StartTask(Platform::Get().storeUpdate->Start());
        if (appUpdateInfo.status == InstallStatus::Failed) Log::Info("No update available or update not allowed.");
    } catch (const ServiceError& error) {
        Log::Warning(std::string("Failed to check for update. Error: ") + error.what());
    }
    // Stands after the catch, so that a check that failed with a ServiceError doesn't block the
    // next one.
    isCheckingForUpdate = false;
}
