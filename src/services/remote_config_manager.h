// Switches for features that need the game's server.
#pragma once

#include "engine/scenes.h"

enum class ConfigurationOrigin;

class RemoteConfigManager : public Component, public Single<RemoteConfigManager> {
public:
    REFLECTED_TYPE(RemoteConfigManager)

    Task<> Setup(); // fetches them for a player who is signed in

    static bool PvpEnabled();
    static bool GiftEnabled();
    static bool DailyRunEnabled();

protected:
    void Awake() override;

private:
    void ApplyRemoteConfig(ConfigurationOrigin origin);
};
