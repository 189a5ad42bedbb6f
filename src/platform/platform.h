// All services that a phone and its online platform give the game. Until others are put in
// their place these are local ones, which play every mode on one machine without a network.
//
//     auto items = co_await Platform::Get().cloudSave->Load(keys);
//
// Answers come as tasks on the main thread; a failure is a ServiceError to whoever awaits it.
#pragma once

#include "platform/accounts.h"
#include "platform/backend.h"
#include "platform/cloud_save.h"
#include "platform/leaderboards.h"
#include "platform/online_services.h"
#include "platform/phone.h"
#include "platform/remote_configuration.h"
#include "platform/service_error.h"
#include "platform/telemetry.h"

struct Platform {
    std::unique_ptr<OnlineServices> onlineServices;
    std::unique_ptr<Accounts> accounts;
    std::unique_ptr<PlatformGames> platformGames;
    std::unique_ptr<CloudSave> cloudSave;
    std::unique_ptr<RemoteConfiguration> remoteConfiguration;
    std::unique_ptr<Backend> backend;
    std::unique_ptr<Leaderboards> leaderboards;
    std::unique_ptr<RewardedVideos> rewardedVideos;
    std::unique_ptr<StoreUpdate> storeUpdate;
    std::unique_ptr<Notifications> notifications;
    std::unique_ptr<Analytics> analytics;
    std::unique_ptr<CrashReports> crashReports;

    static Platform Local();

    static Platform& Get();
    // Replaces everything, as each start of the game does once its preferences are open. No
    // task of a service may be running.
    static void Use(Platform platform);
};
