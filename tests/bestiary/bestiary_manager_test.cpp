// The account's book of discoveries, and the stories that are claimed in it.
#include "bestiary/bestiary_manager.h"

#include <gmock/gmock.h>

#include "battle/combatants/enemy_ai_base.h"
#include "core/content_fixture.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"

class BestiaryManagerTest : public ContentTest {
protected:
    // Fills the book with its entries before a test looks them up, since the lookups below expect
    // the foe to be there already.
    BestiaryManagerTest() { Bestiary().SanitizeBestiaryState(); }

    static BestiaryManager& Bestiary() { return *BestiaryManager::Instance(); }
    static QuestEvents& Moments() { return *QuestEvents::Instance(); }
    static auto& Enemies() {
        return Account().BestiaryGameState.BestiaryAdventureZonesGameState.EnemiesDatabaseByEnemyIDMap;
    }
    static const EnemyAIBase& Enemy(const std::string& id) { return *Registry().GetEnemy(id); }
};

TEST_F(BestiaryManagerTest, FindsFoesWhereTheyAreMet) {
    EXPECT_THAT(Bestiary().ZoneGroupsOf(Enemy("MossSnail")), testing::Contains("Ruins"));
    EXPECT_FALSE(Bestiary().EnemiesOf("Ruins").empty());
    EXPECT_TRUE(Bestiary().EnemiesOf("Atlantis").empty());
    size_t dropped = 0;
    // The comparison counts as one, so this is the number of items that at least one foe drops.
    for (auto& [id, item] : ItemManager::AllItemsByID()) dropped += !Bestiary().EnemiesThatDrop(*item).empty();
    EXPECT_GT(dropped, 0u);
    for (auto& enemy : Bestiary().AllEnemiesInBestiaryData())
        EXPECT_FALSE(Bestiary().ZoneGroupsOf(*enemy).empty()) << enemy->name << " is shown on no page";
}

TEST_F(BestiaryManagerTest, RemembersFirstMeetingsAndCountsKills) {
    // A reference into the book itself, so the later checks see what the events and the second
    // clean-up did to this very entry.
    auto& snail = *Enemies().Find("MossSnail");
    EXPECT_FALSE(snail.IsKnown);
    Moments().OnMonsterAcknowledged.Raise("MossSnail", ParseDate("01/02/2026 00:00:00"));
    auto first = snail.FirstAcknowledgedDateTimeJSON;
    // A second meeting a day later must leave the first date as it is.
    Moments().OnMonsterAcknowledged.Raise("MossSnail", ParseDate("01/03/2026 00:00:00"));
    for (int i = 0; i < 5; i++) Moments().OnMosterKilled.Raise("MossSnail");
    Moments().OnMosterKilled.Raise("Nobody");
    Bestiary().SanitizeBestiaryState(); // changes nothing that is there
    EXPECT_TRUE(snail.IsKnown);
    EXPECT_EQ(first, snail.FirstAcknowledgedDateTimeJSON);
    EXPECT_EQ(5, snail.KillCount);
    EXPECT_FALSE(Enemies().Contains("Nobody"));
}

TEST_F(BestiaryManagerTest, TellsStoriesOneAfterTheOther) {
    auto& stories = Bestiary().StoriesOf(Enemy("MossSnail"));
    ASSERT_EQ(2u, stories.size());
    // The first story ends at ten kills. The other two of these twelve are lost: they neither
    // raise it further nor count for the second story, which starts only when the first has been
    // claimed.
    for (int i = 0; i < 12; i++) Moments().OnMosterKilled.Raise("MossSnail");
    EXPECT_TRUE(stories[0]->IsCompleted());
    EXPECT_EQ(10, stories[0]->CurrentProgress());
    EXPECT_EQ(0, stories[1]->CurrentProgress());
    Moments().OnEnemyLoreQuestClaimed.Raise("MossSnail", stories[0]->questID, Calendar::Now());
    Moments().OnMosterKilled.Raise("MossSnail");
    EXPECT_EQ(1, stories[1]->CurrentProgress());
    Saves().GameState = SaveManager::GetNewGameState(); // another account: its own progress, counted once
    Bestiary().SanitizeBestiaryState();
    Moments().OnMosterKilled.Raise("MossSnail");
    // One kill must count as one. If the second clean-up had made the stories listen twice, this
    // would be 2, and progress left from the old account would show as well.
    EXPECT_EQ(1, stories[0]->CurrentProgress());
}
