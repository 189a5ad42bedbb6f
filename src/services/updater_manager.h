// Looks for a newer version of the game in the phone's store, and lets the store install it at once.
#pragma once

#include "engine/scenes.h"
#include "platform/phone.h"

class UpdaterManager : public Component, public Single<UpdaterManager> {
public:
    REFLECTED_TYPE(UpdaterManager)

    static bool IsFeatureEnabled();
    static bool IsUpdateAvailable();
    static int NewestVersion(); // as the store counts them
    static bool IsLookingForUpdate();
    static bool IsUpdateInProgress();

    static void CheckUpdates();                     // nothing while it is looking
    static void ConfirmUpdate() { CheckUpdates(); } // finding it starts it

protected:
    void Awake() override;
    void Start() override;

private:
    Task<> CheckForUpdate();

    UpdateInfo appUpdateInfo; // of the last check that was answered
    TaskHandle updateFlow;    // the store's own
    bool isCheckingForUpdate = false;
};
