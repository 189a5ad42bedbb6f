#include <fstream>

#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "core/game_test.h"
#include "core/resources_manager.h"
#include "core/tutorial_type.h"
#include "platform/local/local_phone.h"
#include "platform/platform.h"
#include "services/game_ads_manager.h"
#include "services/updater_manager.h"
#include "support/player.h"
#include "support/real_service.h"

class PhoneServicesTest : public PlayerTest {
protected:
    void SetUp() override {
        Start("Ui/PopupCanvas");
        while (!GameManager::Instance() || !Game().Initialized()) Run(0.1f);
    }
    // The properties of the last event of that name.
    std::string Sent(const std::string& name) const {
        std::ifstream file(data / "analytics.txt");
        std::string found;
        // Later matches overwrite earlier ones, and an event that was never sent gives an empty
        // text. The offset skips the space before the name and the one after it, so the result
        // begins with the brace.
        for (std::string line; std::getline(file, line);)
            if (auto start = line.find(" " + name + " {"); start != line.npos)
                found = line.substr(start + name.size() + 2);
        return found;
    }
};

TEST_F(PhoneServicesTest, TellsWhoPlaysAndHow) {
    EXPECT_NE(Sent("Game Initialization Begun").find("Auth not initialized yet"), std::string::npos);
    auto player = Platform::Get().accounts->PlayerId();
    PlayerStateData hero;
    hero.Class = "BARD";
    // The hero carries a reason and a perk of -5, yet the event must say "Was not defeated" and
    // list no perks.
    hero.DefeatedReason = "Gravecap";
    hero.CurrentPerks = {-5};
    auto& bus = Game().persistentEventSystem;
    bus.Dispatch(OnRunEndedEvent{{}, &hero, "Run", "No_Such_Zone", true, 2, false});
    auto run = Sent("Run Ended");
    for (auto* part : {R"("Class":"BARD")", R"("Run Level 0 Based Index":"2")", R"("Defeated By":"Was not defeated")",
                       R"("Current Tries":"Not Tracked")", R"("Perks":"[]")"})
        EXPECT_NE(run.find(part), std::string::npos) << part << " in " << run;
    EXPECT_NE(run.find(player), std::string::npos);

    bus.Dispatch(OnTutorialStarted{{}, TutorialType::Stylist_Step_1});
    EXPECT_EQ(Sent("Tutorial Started").find(R"({"Tutorial Type":"Stylist_Step_1")"), 0);
    Game().CurrentGameState()->resources.Add(*ResourcesManager::Instance()->gachaCoinDefinition, 3);
    bus.Dispatch(OnPlayerRolledGachaEvent{{}, "hat_01"});
    EXPECT_EQ(Sent("Player Rolled Gacha").find(R"({"Rolled Item ID":"hat_01","Current Gacha Coins":3.0)"), 0);
}

TEST_F(PhoneServicesTest, AVideoIsAlwaysGranted) {
    EXPECT_TRUE(GameAdsManager::IsVideoRewardAvailable());
    bool granted = false;
    // The callback has to run before this call returns, since the result is checked without
    // advancing a frame.
    GameAdsManager::ShowRewardedAd([&](bool result) { granted = result; }, "resurrect");
    EXPECT_TRUE(granted);
    EXPECT_EQ(Sent("Rewarded Ad Watched").find(R"({"Context":"resurrect","Result":true)"), 0);
}

TEST_F(PhoneServicesTest, ANewVersionInstallsItself) {
    auto& store = static_cast<LocalStoreUpdate&>(*Platform::Get().storeUpdate);
    // Version 2 is on offer. One check and a short run must take it to Installed without a tap
    // from the player.
    store.info = {.availability = UpdateAvailability::Available, .versionCode = 2};
    UpdaterManager::CheckUpdates();
    Run(0.1f);
    EXPECT_TRUE(UpdaterManager::IsUpdateAvailable());
    EXPECT_EQ(store.info.status, InstallStatus::Installed);
}

class UpdatesTest : public GameTest {};

TEST_F(UpdatesTest, AreOfferedWhereThereIsAStore) {
    EnterCity();
    EXPECT_FALSE(Find("Updates").IsActive());
    // With the default store the button stays hidden. The city is entered again with a store that
    // passes for a real one; it has no update on offer, so the tap reports the newest version.
    EnterCity([](GameState&) { Platform::Get().storeUpdate = std::make_unique<PassesForReal<LocalStoreUpdate>>(); });
    Tap("Updates");
    Wait("\"You have the newest version.\"");
}
