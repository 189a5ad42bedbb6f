// Who the player is online: signs them in when the game starts, and notices when the account
// is another one than last time on this device.
#pragma once

#include "engine/scenes.h"
#include "services/authorization_handler.h"

class AuthorizationManager : public Component, public Single<AuthorizationManager> {
public:
    REFLECTED_TYPE(AuthorizationManager)

    Event<> OnInitialized; // at the end of a set-up that went well

    Task<> Setup(); // throws when the online services aren't there in time
    static bool IsInitialized();
    static bool IsAuthorized();
    static bool IsGuest(); // signed in, but not through the phone's games service
    static std::string PlayerId();

    // Whether the account is the one whose records this device holds. Until that is settled
    // nothing may be written over those in the cloud.
    static bool IsAccountChecked();

    IAuthorizationHandler& AuthorizationHandler() const { return *authorizationHandler; }

    static Task<> TrySignInAnonymouslyAsync();
    static Task<> CheckStateConflicts();
    static Task<> CheckAndPresentStateConflictOrSetAsPending();

protected:
    void Awake() override;

private:
    Task<> WaitForServicesInitializationAsync();
    void Bind();
    void OnNetworkReachabilityChangedHandler(bool reachable);
    void OnSignedIn();
    void OnSignInFailed(std::string reason);
    void OnSignedOut();
    void OnExpired();

    std::unique_ptr<IAuthorizationHandler> authorizationHandler = std::make_unique<DefaultAuthorizationHandler>();
    bool isInitialized = false;
};
