/*
 * Clones a shared definition and changes the clone, then clones an empty handle, which gives a
 * default object and one logged error.
 */
#include "app/asset_extension.h"

#include "app/local_notification_manager.h"
#include "support/player.h"

namespace {

class AssetExtensionTest : public PlayerTest {};

TEST_F(AssetExtensionTest, ACopyIsItsOwnersAloneAndNothingGivesADefault) {
    Start("Ui/PopupCanvas");
    auto shared = Definitions::Find<NotificationDefinition>("Notifications/DailyReward");
    auto copy = AssetExtension::Clone(shared);
    // Only the clone may take 77; the shared one still has 1 below.
    copy->id = 77;
    EXPECT_EQ(copy->name, "DailyReward");
    EXPECT_EQ(shared->id, 1);

    EXPECT_EQ(AssetExtension::Clone(Shared<NotificationDefinition>())->id, 0);
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("NotificationDefinition")));
}

} // namespace
