/*
 * Brings the player's session up at start, follows its changes and has the save compared when the
 * account is a new one. Setup waits for the online services, subscribes to the events of network
 * and accounts, then leaves the way of signing in to the authorization handler. That handler calls
 * back into the static methods here for the anonymous sign-in and the conflict check. Two
 * preferences outlast the session: the last account that went through the check, and a check that
 * is still owed.
 */
#include "services/authorization_manager.h"

#include "app/popup_manager.h"
#include "core/game_manager.h"
#include "core/save_manager.h"
#include "engine/log.h"
#include "engine/storage/preferences.h"
#include "platform/platform.h"
#include "services/crash_report_context.h"
#include "services/network_manager.h"
#include "services/online_services_manager.h"

REFLECTION_TYPE(AuthorizationManager, Component)

namespace {

constexpr std::string_view signInKey = "SignInID", pendingCheckKey = "HasToCheckPendingStateConflicts";

Accounts& GetAccounts() { return *Platform::Get().accounts; }

} // namespace

void AuthorizationManager::Awake() { ClaimInstance(this); }

bool AuthorizationManager::IsInitialized() { return Instance() && Instance()->isInitialized; }
bool AuthorizationManager::IsAuthorized() {
    // An expired session may still be signed in, so all three have to be asked.
    return GetAccounts().IsSignedIn() && GetAccounts().IsAuthorized() && !GetAccounts().IsExpired();
}
bool AuthorizationManager::IsGuest() {
    return Instance() && GetAccounts().IsSignedIn() && GetAccounts().HasPlayerInfo() &&
           !Instance()->AuthorizationHandler().IsLoggedWithProvider();
}
std::string AuthorizationManager::PlayerId() { return GetAccounts().PlayerId(); }
bool AuthorizationManager::IsAccountChecked() { return Preferences::GetText(signInKey) == PlayerId(); }

Task<> AuthorizationManager::Setup() {
    co_await WaitForServicesInitializationAsync();
    // Subscribed before the handler starts, so that the events of the first sign-in are heard too.
    Bind();
    authorizationHandler = std::make_unique<AndroidAuthorizationHandler>();
    co_await authorizationHandler->Initialize();
    // Means that the first attempt is over, not that it succeeded: the Android handler stops
    // waiting for the games service after 3 seconds and may go on trying in the background.
    isInitialized = true;
    CrashReportContext::UpdateAuthorizationManagerCurrentStateKeyMetadata();
    OnInitialized.Raise();
}

Task<> AuthorizationManager::WaitForServicesInitializationAsync() {
    // The deadline is taken once, when the lambda is created, and not at each poll.
    co_await Until([end = Clock::time + 5] { return OnlineServicesManager::IsInitialized() || Clock::time >= end; });
    if (OnlineServicesManager::IsInitialized()) co_return;
    Log::Warning("Authorization Manager timed out. Online services might not be initialized.");
    // Leaves Setup as well: nothing is subscribed, no handler is created and OnInitialized is not
    // raised.
    throw ServiceError(ServiceFailure::NoConnection); // whatever else it was, they have told themselves
}

void AuthorizationManager::Bind() {
    if (auto* network = NetworkManager::Instance())
        network->OnNetworkReachabilityChanged.Add(this, &AuthorizationManager::OnNetworkReachabilityChangedHandler);
    GetAccounts().OnSignedIn.Add(this, &AuthorizationManager::OnSignedIn);
    GetAccounts().OnSignInFailed.Add(this, &AuthorizationManager::OnSignInFailed);
    GetAccounts().OnSignedOut.Add(this, &AuthorizationManager::OnSignedOut);
    GetAccounts().OnExpired.Add(this, &AuthorizationManager::OnExpired);
}

void AuthorizationManager::OnNetworkReachabilityChangedHandler(bool reachable) {
    // Only a regained connection matters. Before the first attempt has ended, another would run
    // beside it.
    if (isInitialized && reachable) authorizationHandler->OnNetworkReachabilityChanged();
}

void AuthorizationManager::OnSignedIn() {
    Log::Info("PlayerID: " + PlayerId());
    CrashReportContext::UpdateAuthorizationManagerCurrentStateKeyMetadata();
}
void AuthorizationManager::OnSignInFailed(std::string reason) {
    Log::Warning("The player could not be signed in: " + reason);
    CrashReportContext::UpdateAuthorizationManagerCurrentStateKeyMetadata();
}
void AuthorizationManager::OnSignedOut() {
    // Makes the handler forget that the session came from the games service, which IsGuest relies
    // on.
    authorizationHandler->OnSignedOut();
    Log::Info("Player signed out.");
    CrashReportContext::UpdateAuthorizationManagerCurrentStateKeyMetadata();
}
void AuthorizationManager::OnExpired() {
    Log::Info("Player session could not be refreshed and expired.");
    CrashReportContext::UpdateAuthorizationManagerCurrentStateKeyMetadata();
}

// A ServiceError ends here, so callers cannot tell failure by an exception and have to ask
// IsAuthorized, as KeepTrying does.
Task<> AuthorizationManager::TrySignInAnonymouslyAsync() {
    try {
        co_await GetAccounts().SignInAnonymously();
        Log::Info("Sign in anonymously succeeded!");
    } catch (const ServiceError&) {
        // OnSignInFailed has told why
    }
}

Task<> AuthorizationManager::CheckStateConflicts() {
    // Read once before the wait: should the account change meanwhile, the id stored below is still
    // the one the check began with.
    auto playerId = PlayerId();
    if (playerId.empty()) co_return;
    if (Preferences::GetText(signInKey) != playerId) co_await CheckAndPresentStateConflictOrSetAsPending();
    // Stored even if the check was only noted as pending, since that has its own mark. If the
    // check throws, this is not reached, and the next call tries again.
    Preferences::SetText(signInKey, playerId);
}

Task<> AuthorizationManager::CheckAndPresentStateConflictOrSetAsPending() {
    auto* game = GameManager::Instance();
    // Signing in can be done before the game or its save manager exists, so the check is left as a
    // mark in the preferences.
    if (!game || !game->saveManager) {
        Preferences::SetInt(pendingCheckKey, 1); // the save manager looks when it is set up
        co_return;
    }
    co_await game->saveManager->CheckStateConflicts(true);
    // While scenes change there is no place for the question; the menu asks it then.
    if (game->saveManager->HasPendingStateConflicts() && PopupManager::Instance())
        game->saveManager->PresentPendingStateConflicts();
}
