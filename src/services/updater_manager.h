// Looks for newer versions of the game in the phone's store, and starts their update.
#pragma once

#include "engine/scenes.h"

class IUpdateHandler {
public:
    virtual ~IUpdateHandler() = default;

    virtual bool IsProcessing() const = 0; // a check is running
    virtual bool IsUpdating() const = 0;
    virtual bool IsUpdateAvailable() const = 0;
    virtual void InitialUpdateCheck() = 0;
    virtual void CheckUpdates() = 0;
    virtual void ConfirmUpdate() = 0;
};

class UpdaterManager : public Component, public Single<UpdaterManager> {
public:
    REFLECTED_TYPE(UpdaterManager)

    static bool IsFeatureEnabled();
    static bool IsUpdateAvailable();
    static bool IsLookingForUpdate();
    static bool IsUpdateInProgress();
    static void CheckUpdates();
    static void ConfirmUpdate();

protected:
    void Awake() override;
    void Start() override;

private:
    std::unique_ptr<IUpdateHandler> updateHandler;
};
