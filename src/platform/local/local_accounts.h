// Accounts that live in the game's own save file.
#pragma once

#include "platform/accounts.h"
#include "platform/local/local_network.h"

class LocalAccounts : public Accounts {
public:
    bool IsSignedIn() const override { return !playerId.empty(); }
    bool IsAuthorized() const override { return IsSignedIn() && !expired; }
    bool IsExpired() const override { return expired; }
    bool HasPlayerInfo() const override { return IsSignedIn(); }
    std::string PlayerId() const override { return playerId; }
    std::string PlayerName() const override { return NameOf(playerId); }
    std::string AccessToken() const override { return accessToken; }

    Task<> SignInAnonymously() override;
    Task<> SignInWithPlatformGames(std::string code, bool createAccount) override;
    Task<> LinkPlatformGames(std::string code) override;
    void SignOut() override;
    Task<std::string> SetPlayerName(std::string name) override;

    void Expire(); // the session, as if it had grown too old

    // Somebody who plays too; answers the player id.
    static std::string AddPlayer(std::string_view name = {});
    static void AddPlayer(const std::string& playerId, std::string_view name); // or renames
    static std::string NameOf(const std::string& playerId);                    // with its suffix

private:
    Task<> ReachSignIn();
    void SignIn(std::string id);

    std::string playerId, accessToken;
    bool expired = false;
};

// The one player of this machine: signed in by themselves once they have done it by hand.
class LocalPlatformGames : public PlatformGames {
public:
    Task<bool> Authenticate() override;
    Task<bool> AuthenticateManually() override;
    Task<std::string> RequestServerCode(bool forceRefresh) override;
};

// Who asks a service; throws when nobody is signed in.
std::string SignedInPlayer();
