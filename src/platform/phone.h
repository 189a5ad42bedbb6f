// What the phone and its store offer beside the online account.
#pragma once

#include <string>

#include "engine/date.h"
#include "engine/reflect.h"
#include "engine/task.h"

class RewardedVideos {
public:
    virtual ~RewardedVideos() = default;

    virtual bool IsSupported() const = 0;
    virtual Task<> Initialize(std::string gameId) = 0;
    virtual Task<> Load(std::string placementId) = 0;
};

enum class UpdateAvailability { Unknown, NotAvailable, Available, InProgress };
REFLECT_ENUM(UpdateAvailability, Unknown, NotAvailable, Available, InProgress)
enum class InstallStatus { Unknown, Pending, Downloading, Installed, Failed };
REFLECT_ENUM(InstallStatus, Unknown, Pending, Downloading, Installed, Failed)

struct UpdateInfo {
    UpdateAvailability availability = UpdateAvailability::NotAvailable;
    InstallStatus status = InstallStatus::Unknown;
    int versionCode = 0;
};

class StoreUpdate {
public:
    virtual ~StoreUpdate() = default;

    virtual bool IsLocal() const { return false; } // there is no store: the game offers no updates then
    virtual Task<UpdateInfo> RequestInfo() = 0;
    virtual Task<> Start() = 0; // the store's own update; ends when that has ended
};

enum class PermissionStatus { Granted, Denied };
REFLECT_ENUM(PermissionStatus, Granted, Denied)

struct Notification {
    int id = 0;
    std::string title, text;
    Date time; // UTC
};

class Notifications {
public:
    virtual ~Notifications() = default;

    virtual void CreateChannel(std::string id, std::string name, std::string description) = 0;
    virtual Task<PermissionStatus> RequestPermission() = 0;
    virtual void Schedule(Notification notification) = 0; // once; replaces one with the same id
    virtual void Cancel(int id) = 0;
};
