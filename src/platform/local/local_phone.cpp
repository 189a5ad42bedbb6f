/*
 * Plays the ads, store updates and notifications of a phone. Ads and store ask LocalNetwork first,
 * so they can be slow or fail; notifications bypass it and live in one section of the save file,
 * keyed by their id.
 */
#include "platform/local/local_phone.h"

#include "engine/storage/preferences.h"
#include "platform/local/local_network.h"

namespace {

constexpr std::string_view section = "notifications";

// The id is missing here because it is the key of the entry.
struct KeptNotification {
    std::string title, text, time;
    REFLECT(KeptNotification, void, title, text, time)
};

} // namespace

Task<> LocalRewardedVideos::Initialize(std::string) { co_await LocalNetwork::Reach(Request::LoadVideo); }
Task<> LocalRewardedVideos::Load(std::string) { co_await LocalNetwork::Reach(Request::LoadVideo); }

Task<UpdateInfo> LocalStoreUpdate::RequestInfo() {
    co_await LocalNetwork::Reach(Request::StoreUpdate);
    co_return info;
}

Task<> LocalStoreUpdate::Start() {
    // Set before the wait, so that info already shows the download while the task is running.
    info.status = InstallStatus::Downloading;
    co_await LocalNetwork::Reach(Request::StoreUpdate);
    // Only the version code is carried over; availability falls back to its default, NotAvailable.
    info = {.status = InstallStatus::Installed, .versionCode = info.versionCode};
}

Task<PermissionStatus> LocalNotifications::RequestPermission() { co_return PermissionStatus::Denied; }

void LocalNotifications::Schedule(Notification notification) {
    KeptNotification kept{notification.title, notification.text, DateText(notification.time)};
    // The id as key makes a second notification with the same id replace the first.
    Preferences::GetSaveFile().Write(section, std::to_string(notification.id), ToSaveText(kept));
}

void LocalNotifications::Cancel(int id) { Preferences::GetSaveFile().Delete(section, std::to_string(id)); }

std::vector<Notification> LocalNotifications::Scheduled() const {
    std::vector<Notification> scheduled;
    for (auto& id : Preferences::GetSaveFile().Keys(section)) {
        KeptNotification kept;
        FromSaveText(std::get<std::string>(*Preferences::GetSaveFile().Read(section, id)), kept);
        auto time = ParseDate(kept.time);
        // Those whose time has passed are skipped but stay in the save file until cancelled or
        // replaced.
        if (time > Calendar::UtcNow()) scheduled.push_back({std::stoi(id), kept.title, kept.text, time});
    }
    return scheduled;
}
