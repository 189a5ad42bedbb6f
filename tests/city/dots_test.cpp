// The dots of the city's bar come and go with what they stand for, whether or not the account changes.
#include "city/city_bus.h"
#include "city/quest_ui.h"
#include "core/game_events.h"
#include "core/game_test.h"
#include "engine/ui/scroll_view.h"
#include "quests/quest_definition.h"
#include "quests/quest_manager.h"

namespace {

class CityDotsTest : public GameTest {
protected:
    // The source set below captures this, so it has to go before the fixture does; otherwise the
    // next one to ask for the date would read a destroyed member.
    ~CityDotsTest() override { Calendar::SetSource(nullptr); }

    void SetUp() override {
        // Set before the city is entered, so that the city sees this date from its start.
        Calendar::SetSource([this] { return now; });
        EnterCity([](GameState& account) { account.TownHallUpgrades.PurchasedUpgrades = {38620}; }); // the tavern
    }
    void Touch(std::initializer_list<const char*> names) {
        for (auto* name : names) {
            Tap(name);
            Run(1);
        }
    }
    bool IsShown(const char* dot) { return Find(dot).IsActiveInTree(); }

    Date now = ParseDate("05/04/2027 10:00:00");
};

TEST_F(CityDotsTest, GoOnceItIsRead) {
    EXPECT_TRUE(IsShown("Badges/Quests"));
    // Going on to the Shrine closes the tavern again, and the dot has to be gone by then.
    Touch({"Bar/Tavern", "Bar/Shrine"});
    EXPECT_FALSE(IsShown("Badges/Quests"));

    EXPECT_TRUE(IsShown("Badges/Book") && IsShown("Around/Book/News"));
    Touch({"Around/Book", "Tabs/Heroes", "BestiaryPopup/Panel/CloseButton"});
    EXPECT_FALSE(IsShown("Badges/Book") || IsShown("Around/Book/News"));
}

TEST_F(CityDotsTest, LeadToTheNewQuest) {
    Touch({"Bar/Tavern", "Bar/Shrine"});
    CityBus().Dispatch(OnClassUnlockedEvent()); // lists all quests anew
    Run(1);
    auto rows = Find("TavernPanel").GetAllInChildren<QuestUI>(true);
    EXPECT_EQ(rows.size(), QuestManager::Instance()->activeQuests.size());
    auto& last = *rows.back();
    // The last row is made the new one because it lies farthest down: the tavern has to scroll to
    // it by itself.
    last.QuestDefinition->SetSeenByTheUser(false);
    Touch({"Bar/Tavern"});
    auto& list = last.GetObject().GetInParents<ScrollView>()->Viewport();
    // The centre of the row is enough; its edges may be cut off.
    EXPECT_TRUE(list.WorldBounds().Contains(last.GetObject().GetRect()->WorldBounds().Center()));
}

TEST_F(CityDotsTest, ComeWithTheFreeToken) {
    Touch({"Bar/Store", "Token/Claim", "\"Thank you!\""});
    EXPECT_FALSE(IsShown("Badges/Free"));
    // Nothing but the clock changes here, and no event is raised, so the bar has to notice the new
    // day by itself.
    now += 24h;
    Run(1);
    EXPECT_TRUE(IsShown("Badges/Free"));
}

} // namespace
