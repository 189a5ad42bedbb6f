// Starts the online platform, on which every other online service stands.
#pragma once

#include "engine/scenes.h"

class OnlineServicesManager : public Component, public Single<OnlineServicesManager> {
public:
    REFLECTED_TYPE(OnlineServicesManager)

    static constexpr const char* Environment = "production";

    Event<> OnInitialized; // once; who comes later never hears it

    Task<> Setup(); // throws when the platform doesn't start
    static bool IsInitialized();
    void RunOnInitialized(Referable* owner, std::function<void()> callback); // now, or as soon as it is

protected:
    void Awake() override;
};
