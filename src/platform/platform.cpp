/*
 * Holds the one set of services that the game talks to. It begins with the local ones, and Use
 * swaps the whole set in place and ties the log to it.
 */
#include "platform/platform.h"

#include "engine/log.h"
#include "platform/local/local_accounts.h"
#include "platform/local/local_backend.h"
#include "platform/local/local_cloud_save.h"
#include "platform/local/local_leaderboards.h"
#include "platform/local/local_online_services.h"
#include "platform/local/local_phone.h"
#include "platform/local/local_telemetry.h"

// Some of these read the save file or open journals in its folder as they are constructed, so the
// preferences must be open before.
Platform Platform::Local() {
    return {
        .onlineServices = std::make_unique<LocalOnlineServices>(),
        .accounts = std::make_unique<LocalAccounts>(),
        .platformGames = std::make_unique<LocalPlatformGames>(),
        .cloudSave = std::make_unique<LocalCloudSave>(),
        .remoteConfiguration = std::make_unique<LocalRemoteConfiguration>(),
        .backend = std::make_unique<LocalBackend>(),
        .leaderboards = std::make_unique<LocalLeaderboards>(),
        .rewardedVideos = std::make_unique<LocalRewardedVideos>(),
        .storeUpdate = std::make_unique<LocalStoreUpdate>(),
        .notifications = std::make_unique<LocalNotifications>(),
        .analytics = std::make_unique<LocalAnalytics>(),
        .crashReports = std::make_unique<LocalCrashReports>(),
    };
}

Platform& Platform::Get() {
    static auto& platform = *new Platform(Local()); // never destroyed: the last lines of the log still reach it
    return platform;
}

void Platform::Use(Platform platform) {
    // The old services are destroyed here, so pointers to them end, while a reference from Get()
    // stays valid and sees the new ones.
    Get() = std::move(platform);
    // Looks up the crash reports for each line, so it never holds on to replaced ones.
    Log::SetListener([](Log::Level, std::string_view line) { Get().crashReports->Log(line); });
}
