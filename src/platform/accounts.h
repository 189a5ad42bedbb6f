// Who is playing: the player's online account, and the phone's own games service that a
// guest can link it to.
#pragma once

#include <string>

#include "engine/event.h"
#include "engine/task.h"

class Accounts {
public:
    virtual ~Accounts() = default;

    virtual bool IsSignedIn() const = 0;
    virtual bool IsAuthorized() const = 0; // signed in, and the session is accepted
    virtual bool IsExpired() const = 0;
    virtual bool HasPlayerInfo() const = 0;
    virtual std::string PlayerId() const = 0;    // these are empty while nobody is signed in
    virtual std::string PlayerName() const = 0;  // with "#" and a suffix that tells equal names apart
    virtual std::string AccessToken() const = 0; // for requests to the game's own backend

    // Brings back the player who was signed in last on this device, or makes a new one.
    virtual Task<> SignInAnonymously() = 0;
    virtual Task<> SignInWithPlatformGames(std::string code, bool createAccount) = 0;
    virtual Task<> LinkPlatformGames(std::string code) = 0;
    virtual void SignOut() = 0; // the device still remembers the player

    // Answers the name with its suffix. An empty one takes the name away.
    virtual Task<std::string> SetPlayerName(std::string name) = 0;

    Event<> OnSignedIn, OnSignedOut, OnExpired;
    Event<std::string> OnSignInFailed; // with what went wrong; the sign-in's task throws it too
};

class PlatformGames {
public:
    virtual ~PlatformGames() = default;

    // Whether the player is signed in to the phone's games service now.
    virtual Task<bool> Authenticate() = 0;         // without asking
    virtual Task<bool> AuthenticateManually() = 0; // the player may be asked, and may say no

    virtual Task<std::string> RequestServerCode(bool forceRefresh) = 0; // proves it to Accounts
};
