/*
 * Fetches remote settings once for a signed-in player and answers whether three features are on.
 * The switches keep no copy here: they ask the platform's configuration at the moment of the call,
 * so an answer can change once a fetch has ended. ApplyRemoteConfig just logs where the values
 * came from.
 */
#include "services/remote_config_manager.h"

#include "engine/device.h"
#include "engine/json.h"
#include "engine/log.h"
#include "platform/platform.h"
#include "services/authorization_manager.h"

REFLECTION_TYPE(RemoteConfigManager, Component)

void RemoteConfigManager::Awake() {
    if (!ClaimInstance(this)) GetObject().Destroy();
}

Task<> RemoteConfigManager::Setup() {
    auto& configuration = *Platform::Get().remoteConfiguration;
    // Added before the fetch, so that the handler is in place when its result is announced. A
    // player who isn't signed in gets the handler but no fetch.
    configuration.OnFetched.Add(this, &RemoteConfigManager::ApplyRemoteConfig);
    if (!AuthorizationManager::IsAuthorized()) co_return;
    Json attributes{{"appVersion", Device::Version()}};
    co_await configuration.Fetch(Json::object(), attributes);
}

void RemoteConfigManager::ApplyRemoteConfig(ConfigurationOrigin origin) {
    switch (origin) {
    case ConfigurationOrigin::Default:
        return Log::Info("No settings loaded this session and no local cache file exists; using default values.");
    case ConfigurationOrigin::Cached:
        return Log::Info("No settings loaded this session; using cached values from a previous session.");
    case ConfigurationOrigin::Remote: return Log::Info("New settings loaded this session; update values accordingly.");
    }
}

bool RemoteConfigManager::PvpEnabled() { return Platform::Get().remoteConfiguration->GetBool("pvp_endpoint_enable"); }
bool RemoteConfigManager::GiftEnabled() { return Platform::Get().remoteConfiguration->GetBool("gift_tool_enabled"); }
bool RemoteConfigManager::DailyRunEnabled() {
    return Platform::Get().remoteConfiguration->GetBool("daily_run_enabled");
}
