/*
 * Plays the part of the online accounts and of the phone's games service, with everything kept in
 * sections of the save file. A sign-in reaches the network, finds or makes a player id and hands
 * it to SignIn, which starts the session. The session itself lives only in memory, while the
 * device section remembers the last player and the links section maps a games code to a player id.
 * Other local services learn through SignedInPlayer for whom they work.
 */
#include "platform/local/local_accounts.h"

#include "engine/device.h"
#include "engine/storage/preferences.h"
#include "platform/platform.h"

namespace {

// A missing value and a kept empty text look the same to callers, and both count as nothing kept.
std::string Kept(std::string_view section, std::string_view key) {
    auto value = Preferences::GetSaveFile().Read(section, key);
    return value ? std::get<std::string>(*value) : "";
}
void Keep(std::string_view section, std::string_view key, std::string value) {
    Preferences::GetSaveFile().Write(section, key, std::move(value));
}

// What is kept where. The device forgets its part when the player moves to another one.
constexpr std::string_view device = "device", names = "players", links = "linked players", person = "platform games";

} // namespace

// An expired session counts as not signed in here, although the accounts still know the player's
// id.
std::string SignedInPlayer() {
    auto& accounts = *Platform::Get().accounts;
    if (!accounts.IsAuthorized()) throw ServiceError(ServiceFailure::NotSignedIn);
    return accounts.PlayerId();
}

// Listeners hear of the failure through the event, and the rethrow lets the waiting sign-in fail
// too, before it has changed the current player.
Task<> LocalAccounts::ReachSignIn() {
    try {
        co_await LocalNetwork::Reach(Request::SignIn);
    } catch (const ServiceError& error) {
        OnSignInFailed.Raise(error.what());
        throw;
    }
}

// Everything is set before the event is raised, so listeners already see the new player and token.
// Each sign-in makes a fresh token, also for the same player.
void LocalAccounts::SignIn(std::string id) {
    playerId = std::move(id);
    accessToken = NewGuid();
    expired = false;
    Keep(device, "player", playerId);
    OnSignedIn.Raise();
}

Task<> LocalAccounts::SignInAnonymously() {
    co_await ReachSignIn();
    auto last = Kept(device, "player");
    SignIn(last.empty() ? AddPlayer() : last);
}

// The code stands for the same player each time once it is linked. An unknown code makes a player
// only if createAccount allows it, and the link is kept before signing in, so that the next
// sign-in finds it.
Task<> LocalAccounts::SignInWithPlatformGames(std::string code, bool createAccount) {
    co_await ReachSignIn();
    auto linked = Kept(links, code);
    if (linked.empty()) {
        if (!createAccount) throw ServiceError(ServiceFailure::NotFound);
        linked = AddPlayer();
        Keep(links, code, linked);
    }
    SignIn(linked);
}

Task<> LocalAccounts::LinkPlatformGames(std::string code) {
    co_await LocalNetwork::Reach(Request::LinkAccount);
    auto player = SignedInPlayer(), linked = Kept(links, code);
    // Linking again to the same player is fine; only a code that belongs to somebody else is
    // refused.
    if (!linked.empty() && linked != player) throw ServiceError(ServiceFailure::AlreadyLinked);
    Keep(links, code, player);
}

void LocalAccounts::SignOut() {
    if (!IsSignedIn()) return;
    // The id in the device section stays, which is how SignInAnonymously finds this player again.
    playerId = accessToken = "";
    expired = false;
    OnSignedOut.Raise();
}

void LocalAccounts::Expire() {
    expired = true;
    OnExpired.Raise();
}

Task<std::string> LocalAccounts::SetPlayerName(std::string name) {
    co_await LocalNetwork::Reach(Request::SetPlayerName);
    auto player = SignedInPlayer();
    // The "#" is reserved for the suffix that NameOf adds. The limit counts bytes, so letters
    // outside ASCII use up more than one.
    if (name.find('#') != name.npos || name.size() > 50) throw ServiceError(ServiceFailure::Refused);
    Keep(names, player, name);
    co_return NameOf(player);
}

std::string LocalAccounts::AddPlayer(std::string_view name) {
    auto id = NewGuid();
    AddPlayer(id, name);
    return id;
}
void LocalAccounts::AddPlayer(const std::string& playerId, std::string_view name) {
    Keep(names, playerId, std::string(name));
}

std::string LocalAccounts::NameOf(const std::string& playerId) {
    auto name = Kept(names, playerId);
    if (name.empty()) return {};
    // The suffix comes from the id, so it stays the same when the name changes. It has four
    // digits, from 1000 to 9999: digest bytes 200 and 10 make 51210, the remainder by 9000 is
    // 6210, and the suffix is 7210.
    auto digest = Sha256(playerId);
    return name + "#" + std::to_string(1000 + (digest[0] * 256 + digest[1]) % 9000);
}

Task<bool> LocalPlatformGames::Authenticate() {
    try {
        co_await LocalNetwork::Reach(Request::AuthenticatePlatformGames);
    } catch (const ServiceError&) {
        // A failure to reach the service counts as not signed in rather than as an error.
        co_return false;
    }
    co_return !Kept(device, "platform games").empty();
}

Task<bool> LocalPlatformGames::AuthenticateManually() {
    try {
        co_await LocalNetwork::Reach(Request::AuthenticatePlatformGames);
    } catch (const ServiceError&) {
        co_return false;
    }
    // This mark is what lets Authenticate succeed later without asking.
    Keep(device, "platform games", "signed in");
    co_return true;
}

Task<std::string> LocalPlatformGames::RequestServerCode(bool) {
    bool signedIn = co_await Authenticate();
    if (!signedIn) throw ServiceError(ServiceFailure::NotSignedIn);
    auto code = Kept(person, "code");
    // Made once and then reused, because the links are looked up by this code; a new one would
    // lose the linked player.
    if (code.empty()) Keep(person, "code", code = NewGuid());
    co_return code;
}
