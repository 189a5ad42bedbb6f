#include "services/authorization_handler.h"

#include "engine/log.h"
#include "platform/platform.h"
#include "services/authorization_manager.h"
#include "services/crash_report_context.h"

namespace {

constexpr float longestWait = 3; // seconds, before the game goes on with a guest

Accounts& GetAccounts() { return *Platform::Get().accounts; }

} // namespace

Task<> AndroidAuthorizationHandler::Initialize() {
    auto signIn = Tasks::Start(this, SignInLogic());
    double end = Clock::unscaledTime + double(longestWait);
    co_await Until([&] { return !IsRunning(signIn) || Clock::unscaledTime >= end; });
    bool late = IsRunning(signIn);
    if (late) co_await AuthorizationManager::TrySignInAnonymouslyAsync();
    auto playerId = GetAccounts().PlayerId();
    co_await AfterSignIn();
    if (late) Tasks::Start(this, FollowLateSignIn(signIn, playerId));
}

// The games service may still have led to another account while the game was already on its way.
Task<> AndroidAuthorizationHandler::FollowLateSignIn(TaskHandle signIn, std::string playerId) {
    co_await Ended(signIn);
    if (GetAccounts().PlayerId() != playerId) co_await AfterSignIn();
}

Task<> AndroidAuthorizationHandler::AfterSignIn() {
    OnAfterSignedIn.Raise();
    co_await AuthorizationManager::CheckStateConflicts();
    CrashReportContext::UpdateAuthorizationManagerCurrentStateKeyMetadata();
    if (!AuthorizationManager::IsAuthorized() && !IsRunning(nextTry)) nextTry = Tasks::Start(this, KeepTrying());
}

// A few seconds without an answer must not cost a guest the account of this device for the whole session.
Task<> AndroidAuthorizationHandler::KeepTrying() {
    for (float wait = 5; !AuthorizationManager::IsAuthorized(); wait = std::min(wait * 2, 300.f)) {
        co_await UnscaledSeconds(wait);
        if (!AuthorizationManager::IsAuthorized()) co_await AuthorizationManager::TrySignInAnonymouslyAsync();
    }
    co_await AfterSignIn();
}

Task<> AndroidAuthorizationHandler::SignInLogic() {
    bool known = co_await Platform::Get().platformGames->Authenticate();
    if (!known) Log::Info("Login Unsuccessful");
    co_await SignIn(known, false);
}

Task<> AndroidAuthorizationHandler::ManualTrySignIn() {
    bool known = co_await Platform::Get().platformGames->AuthenticateManually();
    if (!known) Log::Info("Login Unsuccessful");
    co_await SignIn(known, true);
    co_await AfterSignIn();
}

// Whoever has linked an account gets that one. Everyone else plays on with the account of this
// device, which is linked now, so that nothing is lost by signing in.
Task<> AndroidAuthorizationHandler::SignIn(bool knownToPlatformGames, bool forceRefresh) {
    std::string code;
    if (knownToPlatformGames) {
        try {
            code = co_await Platform::Get().platformGames->RequestServerCode(forceRefresh);
            GetAccounts().SignOut();
            co_await GetAccounts().SignInWithPlatformGames(code, false);
            isLoggedWithProvider = true;
            Log::Info("SignIn is successful.");
            co_return;
        } catch (const ServiceError& error) {
            if (error.Failure() != ServiceFailure::NotFound)
                Log::Warning(std::string("Player couldn't sign in: ") + error.what());
        }
    }
    if (!GetAccounts().IsAuthorized()) co_await AuthorizationManager::TrySignInAnonymouslyAsync();
    if (code.empty() || !GetAccounts().IsAuthorized()) co_return;
    try {
        co_await GetAccounts().LinkPlatformGames(code);
        isLoggedWithProvider = true;
        Log::Info("Link is successful.");
    } catch (const ServiceError& error) {
        Log::Warning(std::string("Player couldn't link the account: ") + error.what());
    }
}

void AndroidAuthorizationHandler::OnNetworkReachabilityChanged() {
    if (isLoggedWithProvider && AuthorizationManager::IsAuthorized()) return; // a session outlives a tunnel
    Tasks::Start(this, Initialize());
}
