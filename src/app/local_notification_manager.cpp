/*
 * Passes reminders to the phone's notification service and cancels them by id. A definition talks
 * to the service directly, while the manager prepares it at the start with a channel and the
 * request for permission.
 */
#include "app/local_notification_manager.h"

#include "engine/log.h"
#include "platform/platform.h"

REFLECTION_TYPE(NotificationDefinition, Definition, id, titleText, descriptionText)
REFLECTION_TYPE(LocalNotificationManager, Component)

void NotificationDefinition::Send(double delayInSeconds) const {
    auto delay = std::chrono::duration_cast<TimeSpan>(std::chrono::duration<double>(delayInSeconds));
    // The service gets a point in time instead of a delay: 3600 seconds become one hour after this
    // call, in UTC.
    Platform::Get().notifications->Schedule({id, titleText.Text(), descriptionText.Text(), Calendar::UtcNow() + delay});
}
void NotificationDefinition::Cancel() const { Platform::Get().notifications->Cancel(id); }

void LocalNotificationManager::Awake() {
    // A manager that can't claim the instance removes itself before it touches the channel.
    if (!ClaimInstance(this)) return GetObject().Destroy();
    Platform::Get().notifications->CreateChannel("default", "Notifications", "Main notifications");
}

void LocalNotificationManager::Start() { StartTask(AskForPermission()); }

Task<> LocalNotificationManager::AskForPermission() {
    auto status = co_await Platform::Get().notifications->RequestPermission();
    Log::Info("Permission result: " + std::string(NameOf(status)));
}
