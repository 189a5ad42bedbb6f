/*
 * Plays the popup canvas with the cloud save kept locally and checks how a report flag set to
 * "true" costs an account its arena name. SetUp leaves a named account with the flag raised, and
 * IsTold runs one check and searches the tree for the popup. A LiveScene of the city has to exist
 * for the player to be told, and the tests then read the account and the flag back.
 */
#include "services/report_manager.h"

#include "core/game_manager.h"
#include "core/live_scene.h"
#include "core/save_manager.h"
#include "engine/storage/preferences.h"
#include "platform/local/local_cloud_save.h"
#include "platform/local/local_network.h"
#include "services/authorization_manager.h"
#include "support/player.h"

class ReportManagerTest : public PlayerTest {
protected:
    void SetUp() override {
        Start("Ui/PopupCanvas");
        while (!GameManager::Instance() || !Game().Initialized()) Run(0.1f);
        // The account is reached through a pointer of the game, so the game has to be initialized
        // before this.
        Account().PlayerArenaName = "Grumpy";
        Flag("true");
    }
    static GameState& Account() { return *Game().CurrentGameState(); }
    static void Flag(const char* value) {
        LocalCloudSave::Write(AuthorizationManager::PlayerId(), ReportManager::FLAG_KEY, value);
    }
    bool IsTold() {
        ReportManager::CheckStatusAndAct();
        Run(1);
        return Tree().find("ReportPopup") != std::string::npos;
    }
};

TEST_F(ReportManagerTest, ANameThatWasReportedIsTakenAway) {
    LiveScene city(LiveScene::Kind::City);
    ASSERT_TRUE(IsTold());
    EXPECT_NE(Get("ReportPopup/Panel/Content/Text.Label.text").find("Grumpy"), std::string::npos);
    EXPECT_EQ(Account().PlayerArenaName, "");
    EXPECT_EQ(Account().TotalAlertedReports, 1);
    EXPECT_EQ(LocalCloudSave::Read(AuthorizationManager::PlayerId(), ReportManager::FLAG_KEY)->value, "false");

    Tap("Continue"); // too soon
    Run(12);
    EXPECT_NE(Tree().find("ReportPopup"), std::string::npos);
    Run(3);
    Tap("Continue");
    Gone("ReportPopup");

    Flag("true");
    EXPECT_FALSE(IsTold()) << "within five minutes nobody looks again";
    // A date a year ahead must not hold back the next look until that day. The name is set again
    // below because the first round emptied it.
    Preferences::SetText(ReportManager::LAST_TIME_INVOKED, DateText(Calendar::Now() + 24h * 365));
    Account().PlayerArenaName = "Grumpy";
    EXPECT_TRUE(IsTold()) << "after the clock was ahead";
}

TEST_F(ReportManagerTest, WhoHasLeftTheCityIsToldTheNextTime) {
    EXPECT_FALSE(IsTold());
    EXPECT_EQ(Account().PlayerArenaName, "Grumpy");
    // The look without a city must not use up the five minutes, or this second one, a moment
    // later, would tell nothing.
    LiveScene city(LiveScene::Kind::City);
    EXPECT_TRUE(IsTold());
}

TEST_F(ReportManagerTest, ANameIsTakenAwayOnlyOnce) {
    LiveScene city(LiveScene::Kind::City);
    // Both requests fail at once, so the two checks below overlap while nothing can be stored
    // online. Over all three checks the count may still rise only to 1.
    for (auto request : {Request::SetPlayerName, Request::SaveCloud})
        LocalNetwork::faults[request] = {.delay = 0, .failure = ServiceFailure::NoConnection};
    ReportManager::CheckStatusAndAct(); // the city opens twice in a moment
    EXPECT_TRUE(IsTold());
    LocalNetwork::Repair();
    IsTold(); // the flag was still there
    EXPECT_EQ(Account().TotalAlertedReports, 1);
    EXPECT_EQ(LocalCloudSave::Read(AuthorizationManager::PlayerId(), ReportManager::FLAG_KEY)->value, "false");
}
