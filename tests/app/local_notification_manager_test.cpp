/*
 * Sends a reminder, reads it back from the local phone's list and cancels it again.
 */
#include "app/local_notification_manager.h"

#include "platform/local/local_phone.h"
#include "platform/platform.h"
#include "support/player.h"

namespace {

class LocalNotificationManagerTest : public PlayerTest {};

TEST_F(LocalNotificationManagerTest, RemindsOnceInTheLanguageOfNow) {
    Start("Ui/PopupCanvas");
    auto scheduled = [] { return static_cast<LocalNotifications&>(*Platform::Get().notifications).Scheduled(); };
    auto reminder = Definitions::Find<NotificationDefinition>("Notifications/DailyReward");
    reminder->Send(3600);
    // Changed only after Send: the title below is still English, so the wording was settled when
    // it was sent.
    Texts::SetLocale(1);
    ASSERT_EQ(scheduled().size(), 1u);
    EXPECT_EQ(scheduled()[0].title, "A gift in the Basin");
    // Five seconds of tolerance for the time the test itself takes.
    EXPECT_NEAR(TotalSeconds(scheduled()[0].time - Calendar::UtcNow()), 3600, 5);
    reminder->Cancel();
    EXPECT_TRUE(scheduled().empty());
}

} // namespace
