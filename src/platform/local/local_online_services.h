// Local stand-ins for OnlineServices and RemoteConfiguration.
#pragma once

#include "engine/json.h"
#include "platform/online_services.h"
#include "platform/remote_configuration.h"

// Service start and remote settings without a server. The first class only tracks how far its
// start has come; the second answers from the last fetched settings, which outlive a run in the
// save file.
class LocalOnlineServices : public OnlineServices {
public:
    ServicesState State() const override { return state; }
    Task<> Initialize(std::string environment) override;
    Task<bool> IsInternetReachable() override;

private:
    ServicesState state = ServicesState::Uninitialized;
};

// A change to served reaches the getters only with the next successful Fetch.
class LocalRemoteConfiguration : public RemoteConfiguration {
public:
    LocalRemoteConfiguration(); // knows what an earlier run has fetched

    bool GetBool(std::string_view key, bool fallback) const override;
    float GetFloat(std::string_view key, float fallback) const override;
    Task<> Fetch(Json userAttributes, Json appAttributes) override;

    // What the server answers.
    Json served = {{"pvp_endpoint_enable", true}, {"gift_tool_enabled", true}, {"daily_run_enabled", true}};

private:
    // Null until something was fetched or kept, which counts as empty.
    Json values;
};
