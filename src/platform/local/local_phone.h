// Local stand-ins for the phone's services (see platform/phone.h) on a desktop.
#pragma once

#include "platform/phone.h"

// One is always ready, and none is ever shown.
class LocalRewardedVideos : public RewardedVideos {
public:
    bool IsSupported() const override { return supported; }
    Task<> Initialize(std::string gameId) override;
    Task<> Load(std::string placementId) override;

    bool supported = true;
};

class LocalStoreUpdate : public StoreUpdate {
public:
    bool IsLocal() const override { return true; }
    Task<UpdateInfo> RequestInfo() override;
    Task<> Start() override;

    UpdateInfo info; // what the store answers
};

// Nobody sees them here, but they are kept as a phone would.
class LocalNotifications : public Notifications {
public:
    void CreateChannel(std::string, std::string, std::string) override {}
    Task<PermissionStatus> RequestPermission() override;
    void Schedule(Notification notification) override;
    void Cancel(int id) override;

    std::vector<Notification> Scheduled() const; // those still to come, by id
};
