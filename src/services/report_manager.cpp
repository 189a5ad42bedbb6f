/*
 * Asks the cloud save whether the player's name was flagged, and if so clears the name on the
 * device, then on the account server, and last takes the flag back. CheckStatusAndAct starts the
 * check unless one is still running. The time of the last check is stored at the very end, so a
 * check that broke off can be repeated at once.
 */
#include "services/report_manager.h"

#include "app/popup_manager.h"
#include "core/account.h"
#include "core/game_events.h"
#include "core/live_scene.h"
#include "core/save_manager.h"
#include "engine/log.h"
#include "engine/storage/preferences.h"
#include "platform/platform.h"
#include "services/authorization_manager.h"
#include "services/online_services_manager.h"
#include "services/report_popup.h"

REFLECTION_TYPE(ReportManager, Component)

void ReportManager::Awake() {
    if (!ClaimInstance(this)) GetObject().Destroy();
}

void ReportManager::CheckStatusAndAct() {
    auto* manager = Instance();
    if (manager && !IsRunning(manager->check)) manager->check = manager->StartTask(manager->CheckStatus());
}

Task<> ReportManager::CheckStatus() {
    auto now = Calendar::Now();
    auto age = now - ParseDate(Preferences::GetText(LAST_TIME_INVOKED));
    // Checked at 12:00 and called at 12:03, the age is 3 minutes and nothing happens. With 14:00
    // stored and 12:00 now, the age is negative and the check goes on.
    if (age >= 0min && age < 5min) co_return; // a clock that was ahead for a while counts for nothing
    try {
        bool flagged = co_await IsCurrentPlayerFlagged();
        if (flagged) {
            // Whoever has left the city meanwhile is told the next time.
            if (!Game().InCity() || !PopupManager::Instance()) co_return;
            // It may be gone already, when the flag couldn't be taken back the last time.
            if (!Account().PlayerArenaName.empty()) TakeNameAway();
            // The flag is taken back after this call. If the call throws, the flag stays set and
            // the next check tries again, without a second popup since the name is already empty.
            co_await Platform::Get().accounts->SetPlayerName("");
            std::map<std::string, std::string> flag{{FLAG_KEY, "false"}};
            co_await Platform::Get().cloudSave->Save(flag);
        }
        Preferences::SetText(LAST_TIME_INVOKED, DateText(now));
    } catch (const std::exception& error) {
        Log::Warning(error.what());
    }
}

void ReportManager::TakeNameAway() {
    auto& game = Game();
    auto& account = Account();
    // The popup needs the name, so it is set up before the name is cleared.
    PopupManager::Instance()->OpenPopup<ReportPopup>("ReportPopup")->Setup(account.PlayerArenaName);
    account.PlayerArenaName.clear();
    account.TotalAlertedReports++;
    game.saveManager->SaveGameState(true);
    LiveScene::Tell(OnStateModificatedEvent());
}

Task<bool> ReportManager::IsCurrentPlayerFlagged() {
    auto ready = [] { return OnlineServicesManager::IsInitialized() && AuthorizationManager::IsInitialized(); };
    if (!ready()) co_await Until([ready, end = Clock::time + 3] { return ready() || Clock::time >= end; });
    if (!ready())
        throw std::runtime_error("Timed out waiting for Report Manager. Some services might not be initialized.");
    if (!AuthorizationManager::IsAuthorized()) co_return false;
    // A ServiceError while reading counts as not flagged, and CheckStatus then stores the time.
    // The timeout above is thrown to the caller instead, which leaves the time as it was.
    try {
        std::vector<std::string> keys{FLAG_KEY};
        auto items = co_await Platform::Get().cloudSave->Load(keys);
        auto flag = items.find(FLAG_KEY);
        co_return flag != items.end() && (flag->second.value == "true" || flag->second.value == "True");
    } catch (const ServiceError& error) {
        Log::Warning(std::string("Whether the player's name was reported could not be read: ") + error.what());
    }
    co_return false;
}
