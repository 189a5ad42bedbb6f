// How a player signs in on the device at hand.
#pragma once

#include <string>

#include "engine/event.h"
#include "engine/task.h"

enum class AuthorizationHandlerType { NotValid, Android, iOS, Editor };

class IAuthorizationHandler : public Referable {
public:
    virtual ~IAuthorizationHandler() = default;

    Event<> OnAfterSignedIn; // after each attempt that has ended

    virtual AuthorizationHandlerType HandlerType() const = 0;
    virtual bool IsLoggedWithProvider() const = 0; // the session came from the phone's games service
    virtual Task<> Initialize() = 0;               // without asking the player
    virtual Task<> ManualTrySignIn() = 0;          // as the player asked for
    virtual void OnNetworkReachabilityChanged() = 0;
    virtual void OnSignedOut() = 0;
};

// Stands in until it is known which one is needed.
class DefaultAuthorizationHandler : public IAuthorizationHandler {
public:
    AuthorizationHandlerType HandlerType() const override { return AuthorizationHandlerType::NotValid; }
    bool IsLoggedWithProvider() const override { return false; }
    Task<> Initialize() override { co_return; }
    Task<> ManualTrySignIn() override { co_return; }
    void OnNetworkReachabilityChanged() override {}
    void OnSignedOut() override {}
};

// Signs in through the phone's games service, or else as a guest.
class AndroidAuthorizationHandler : public IAuthorizationHandler {
public:
    AuthorizationHandlerType HandlerType() const override { return AuthorizationHandlerType::Android; }
    bool IsLoggedWithProvider() const override { return isLoggedWithProvider; }
    Task<> Initialize() override;
    Task<> ManualTrySignIn() override;
    void OnNetworkReachabilityChanged() override;
    void OnSignedOut() override { isLoggedWithProvider = false; }

private:
    Task<> SignInLogic();
    Task<> SignIn(bool knownToPlatformGames, bool forceRefresh);
    Task<> AfterSignIn();
    Task<> FollowLateSignIn(TaskHandle signIn, std::string playerId);
    Task<> KeepTrying();

    bool isLoggedWithProvider = false;
    TaskHandle nextTry;
};
