/*
 * Plays the start of the services, the internet probe and the remote settings. Each asks
 * LocalNetwork::Reach first, so a simulated delay or failure takes the same path through these
 * tasks as a real one would.
 */
#include "platform/local/local_online_services.h"

#include "engine/storage/preferences.h"
#include "platform/local/local_network.h"

Task<> LocalOnlineServices::Initialize(std::string) {
    if (state == ServicesState::Initialized) co_return;
    state = ServicesState::Initializing;
    try {
        co_await LocalNetwork::Reach(Request::StartServices);
    } catch (const ServiceError&) {
        // Otherwise State() would go on saying Initializing after a failed start.
        state = ServicesState::Uninitialized;
        throw;
    }
    state = ServicesState::Initialized;
}

Task<bool> LocalOnlineServices::IsInternetReachable() {
    try {
        co_await LocalNetwork::Reach(Request::ProbeInternet);
    } catch (const ServiceError&) {
        // A refusal counts as unreachable too, not only a lost connection.
        co_return false;
    }
    co_return true;
}

LocalRemoteConfiguration::LocalRemoteConfiguration() {
    if (auto kept = Preferences::GetSaveFile().Read("device", "configuration"))
        values = Json::parse(std::get<std::string>(*kept));
}

bool LocalRemoteConfiguration::GetBool(std::string_view key, bool fallback) const {
    auto found = values.find(key);
    // A value of another type counts as missing, so the number 1 under this key gives the fallback
    // and not true.
    return found != values.end() && found->is_boolean() ? found->get<bool>() : fallback;
}

float LocalRemoteConfiguration::GetFloat(std::string_view key, float fallback) const {
    auto found = values.find(key);
    return found != values.end() && found->is_number() ? found->get<float>() : fallback;
}

Task<> LocalRemoteConfiguration::Fetch(Json, Json) {
    try {
        co_await LocalNetwork::Reach(Request::FetchConfiguration);
    } catch (const ServiceError&) {
        // The values in force stay as they were, and listeners hear where those come from before
        // the caller gets the failure.
        OnFetched.Raise(values.empty() ? ConfigurationOrigin::Default : ConfigurationOrigin::Cached);
        throw;
    }
    values = served;
    // Kept in the device's section, which LocalNetwork::MoveToOtherDevice clears.
    Preferences::GetSaveFile().Write("device", "configuration", values.dump());
    OnFetched.Raise(ConfigurationOrigin::Remote);
}
