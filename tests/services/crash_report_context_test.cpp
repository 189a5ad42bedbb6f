/*
 * Checks the texts that CrashReportContext hands to the crash reporting service. The fixture
 * installs Reports as that service, which keeps the latest text under each key in a map, and then
 * runs the context's setup to its end. Tracked actions first gather in the context, where
 * LastPlayerActions can read them; they reach the keys when UpdatePlayerStateKeyMetadata is called
 * with a hero.
 */
#include "services/crash_report_context.h"

#include "core/player_state_data.h"
#include "engine/frame.h"
#include "platform/platform.h"

namespace {

class Reports : public CrashReports {
public:
    // Static, so tests can read it after the Reports object has been moved into the platform. It
    // therefore outlives each test, and the fixture has to clear it.
    static inline std::map<std::string, std::string, std::less<>> keys;

    Task<> Initialize() override { co_return; }
    void SetUserId(std::string_view) override {}
    void SetKey(std::string_view key, std::string_view text) override { keys[std::string(key)] = text; }
    void Log(std::string_view) override {}
    void ReportException(std::string_view) override {}
};

class CrashReportContextTest : public testing::Test {
protected:
    CrashReportContextTest() {
        Reports::keys.clear();
        auto platform = Platform::Local();
        platform.crashReports = std::make_unique<Reports>();
        Platform::Use(std::move(platform));
        context = &Object::Create("Context")->Add<CrashReportContext>();
    }
    ~CrashReportContextTest() override {
        Frame::End();
        Platform::Use(Platform::Local());
    }
    void SetUp() override {
        // Setup is a task that advances only when stepped, so frames of 0.1 seconds are run
        // between steps until it is done.
        auto setup = context->Setup();
        while (!setup.Step()) Frame::Step(0.1f);
    }
    static std::string Action(int index) {
        // Looking up a missing key adds it with an empty text, so an index that was never written
        // reads as "".
        return Reports::keys["Player State Context: Last Action Index: " + std::to_string(index)];
    }

    CrashReportContext* context;
};

TEST_F(CrashReportContextTest, KeepsTheLastActions) {
    // One more than the 40 that are kept: Popup0 drops out, so index 0 holds Popup1 and index 39
    // holds Popup40.
    for (int i = 0; i < 41; i++) CrashReportContext::TrackActionPopupOpened("Popup" + std::to_string(i));
    EXPECT_TRUE(Action(0).empty()) << "they come with the hero";
    PlayerStateData hero;
    CrashReportContext::UpdatePlayerStateKeyMetadata(&hero);
    EXPECT_EQ(Action(0), R"({"ActionName":"PopupOpened","Action":{"PopupName":"Popup1"}})");
    EXPECT_EQ(Action(39), R"({"ActionName":"PopupOpened","Action":{"PopupName":"Popup40"}})");
    EXPECT_EQ(Action(40), "");
}

TEST_F(CrashReportContextTest, DescribesTheHero) {
    context->CharacterUsedItemRecords.push_back(std::make_shared<CrashReportCharacterUsedItemRecord>());
    context->CharacterUsedItemRecords[0]->UsedItemNames = {"pot_lid", "butter_knife"};
    context->CharacterUsedItemRecords[0]->CharacterName = "Devor";
    PlayerStateData hero;
    hero.Class = "THIEF";
    CrashReportContext::UpdatePlayerStateKeyMetadata(&hero);
    // Class is written as JSON, quotes included, while the text for a missing seed is plain.
    const std::map<std::string, std::string> wanted{
        {"Class", "\"THIEF\""}, {"Enemies", "null"}, {"Inventory", "[]"}, {"Seed", "No seed"}};
    for (auto& [key, text] : wanted) EXPECT_EQ(Reports::keys["Player State Context: " + key], text) << key;
    EXPECT_EQ(Reports::keys["Characters Record: Last Used Items"],
              R"([{"UsedItemNames":["pot_lid","butter_knife"],"CharacterName":"Devor"}])");
}

TEST_F(CrashReportContextTest, WritesDownWhatIsMissing) {
    CrashReportContext::TrackActionCheckCurse(nullptr, "Pick Modifier Popup Before Add");
    // A missing perk is written as a name too, both as the choice and inside the list of options,
    // so the action isn't lost.
    CrashReportContext::TrackActionConfirmLevelUp(nullptr, true, {nullptr});
    EXPECT_EQ(context->LastPlayerActions()[0], R"({"ActionName":"CheckCurse","Action":{"CurseName":"Null Modifier",)"
                                               R"("Source":"Pick Modifier Popup Before Add"}})");
    EXPECT_EQ(context->LastPlayerActions()[1],
              R"({"ActionName":"ConfirmLevelUp","Action":{"PerkOptions":["Null Perk"],)"
              R"("ChosenPerk":"Null Perk","ReRolled":true}})");
}

} // namespace
