// Knows whether the internet can be reached, and tells when that changes.
#pragma once

#include "engine/scenes.h"

class NetworkManager : public Component, public Single<NetworkManager> {
public:
    REFLECTED_TYPE(NetworkManager)

    static constexpr float RETRY_TIME = 90; // seconds between two probes, unless configured otherwise

    Event<bool> OnNetworkReachabilityChanged; // with whether there is a connection now

    void CheckNetworkReachability(); // from now on, again and again
    bool Initialized() const { return initialized; }
    static bool HasInternetConnection(); // at the last probe; false before it
    static float RetryTime();

protected:
    void Awake() override;

private:
    static Task<bool> Probe();
    Task<> CheckNetworkRoutine();

    bool initialized = false;
    bool hasInternetConnection = false;
    bool hadInternetConnection = false; // as it was told last
};
