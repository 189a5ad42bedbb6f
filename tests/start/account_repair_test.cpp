/*
 * Puts old, wrong or unknown values into the account of a started game, lets ValidateState mend
 * them and looks at the result. The tests go through Repair, except for the gifts, so what they
 * check must also hold when the account is validated again. They keep the heroes they put in, and
 * so see what was changed in place; heroes that cannot be played have to be gone from the account.
 */
#include "start/account_repair.h"

#include "core/game_test.h"
#include "engine/json.h"
#include "engine/storage/preferences.h"
#include "zones/zone_manager.h"

namespace {

class AccountRepairTest : public GameTest {
protected:
    void SetUp() override { ASSERT_LT(StartGame(), 5); }
    void TearDown() override {
        // The gift test sets a source that refers to its own local variables, so it has to be
        // taken out before anything asks for the date again.
        Calendar::SetSource(nullptr);
        GameTest::TearDown();
    }
    // Twice: the second run must change nothing.
    void Repair() {
        Game().ValidateState();
        auto once = ToSaveText(Account());
        Account().lastUpdateDate = "";
        Game().ValidateState();
        Account().totalPlayTime = "";
        // Loads and saves a text once more and blanks the two fields that depend on the time, so
        // that a difference between the two runs can only come from the repair.
        auto read = [](const std::string& text) {
            auto account = std::make_unique<GameState>();
            FromSaveText(text, *account);
            account->totalPlayTime = account->lastUpdateDate = "";
            return ToSaveText(*account);
        };
        EXPECT_EQ(read(ToSaveText(Account())), read(once));
    }
};

TEST_F(AccountRepairTest, PutsHeroesOnMapsThatExist) {
    // A hero before the repair and after it. Level 7 in Ruins_Easy is too far and becomes 3, on
    // the map of the boss. BOSS_Ruins is not found under that spelling, so the hero gets another
    // map for level 1; as it may be one of several, mapAfter holds only the beginning of the name.
    struct Case {
        std::string zone;
        int level;
        std::string map;
        bool tutorialOver;
        int levelAfter; // -1: the hero is gone
        std::string mapAfter;
    };
    for (auto& test : {
             Case{"Ruins_Easy", 1, "Map_Large_1", false, 1, "Map_Large_1"},
             Case{"Ruins_Easy", 7, "Map_Large_1", false, 3, "Boss_Ruins"},
             Case{"Ruins_Easy", 3, "Boss_Ruins", false, 3, "Boss_Ruins"},
             Case{"Ruins_Easy", 1, "BOSS_Ruins", false, 1, "Map_Large_"},
             Case{"Atlantis", 1, "Map_Large_1", false, -1, ""},
             Case{"TutorialZoneDefinition", 0, "Tutorial_Zone", false, 0, "Tutorial_Zone"},
             Case{"TutorialZoneDefinition", 0, "Tutorial_Zone", true, -1, ""},
         }) {
        auto hero = NewHero();
        hero->zoneLevel = test.zone;
        hero->mapLevel = test.level;
        hero->currentMapData = test.map;
        hero->completedTile = {1};
        Account().zonesCompleted.clear();
        // One completed zone is enough for the tutorial to be over, and then its hero is dropped.
        if (test.tutorialOver) Account().zonesCompleted = {"Ruins_Easy"};
        Account().currentDeravState = hero;
        Saves().InitBaseState(hero);
        Repair();
        ASSERT_EQ(Game().CurrentPlayerState() != nullptr, test.levelAfter >= 0) << test.zone;
        // Only the hero in the unknown zone counts as a loss and leaves an error. The tutorial
        // hero goes without one, as nothing is lost with it.
        EXPECT_EQ(TakeErrors().size(), test.zone == "Atlantis" ? 1u : 0u) << "a copy is kept of what is lost";
        EXPECT_EQ(Account().currentDeravState, Game().CurrentPlayerState());
        if (test.levelAfter < 0) continue;
        EXPECT_EQ(hero->mapLevel, test.levelAfter);
        EXPECT_EQ(hero->currentMapData.substr(0, test.mapAfter.size()), test.mapAfter);
        // The numbers of completed tiles belong to one map. They have to go exactly when the map
        // has changed, or tiles of the new map would count as done.
        EXPECT_EQ(hero->completedTile.empty(), hero->currentMapData != test.map);
    }
}

TEST_F(AccountRepairTest, TakesOverWhatOlderVersionsKeptElsewhere) {
    auto hero = NewHero(), champion = NewHero(PlayerClass::THIEF);
    Account().currentDeravState = hero;
    Saves().InitBaseState(hero);
    champion->mapData.tilesData = {{"a", "snail", 1, MapTileType::ENCOUNTER}, {"b", "well", 1, MapTileType::EVENT}};
    champion->mapLevel = 3;
    Account().champions = {champion};
    auto& won = Account().DailyRunState.BestTimeWonDailyRunStatesBySeed["day"].RunData = NewHero();
    // The quotes are part of the stored text; after the repair it has to read as a span of 20
    // minutes.
    won->TotalRunTime = "\"00:20:00\"";
    Account().MigratedTowerState = false;
    // Emptied, so that what the quests know at the end can only come from the keys set below.
    Account().QuestsState = {};
    Account().Gold = -250;
    hero->Gold = 22.5f;
    Account().ArmoryUpgrades.WeaponTierThiefLevel = 3;
    Account().ArmoryUpgrades.WeaponTierBardLevel = -1;
    Account().TutorialsCompleted = {3, 1, 3};
    Preferences::SetText("event", "a well");
    // The x is no number and becomes -1 instead of being left out, so 40 stays in the third place.
    Preferences::SetText("ARENA_KEY_SHOP_ITEMS", "12,x,40");
    Preferences::SetText("ARENA_KEY_FROZEN_ITEMS", "5,6");
    // The two keys are built differently: for the quest Quest_Kill_20 this one puts Quest_ before
    // the id, while the progress key begins with the id itself.
    Preferences::SetInt("Quest_Quest_Kill_20_HasBeenSeen", 1);
    Preferences::SetInt("Quest_Kill_20_Progress", 4);
    Repair();

    EXPECT_EQ(hero->SavedEventData, "a well");
    auto ids = [](auto& items) {
        std::vector<int> all;
        for (auto& item : items) all.push_back(item.ItemID);
        return all;
    };
    EXPECT_EQ(ids(Account().arenaState.savedShopData), (std::vector{12, -1, 40}));
    EXPECT_EQ(ids(Account().arenaState.frozenItemsData), (std::vector{5, 6}));
    // These keys must be gone once they are taken over, or a later start could put the old values
    // over newer ones.
    for (auto* key : {"event", "ARENA_KEY_SHOP_ITEMS", "ARENA_KEY_FROZEN_ITEMS", "Quest_Kill_20_Progress"})
        EXPECT_FALSE(Preferences::Has(key)) << key;
    ASSERT_EQ(Account().AllTowerStates.size(), 1u);
    EXPECT_EQ(ParseTimeSpan(won->TotalRunTime), 20min);
    EXPECT_TRUE(won->Inventory.empty());
    // A champion has no way left to go: level 3 becomes 0 and the encounter loses its type, but
    // the event tile keeps its text.
    EXPECT_EQ(champion->mapLevel, 0);
    EXPECT_EQ(champion->mapData.tilesData[0].type, MapTileType::NONE);
    EXPECT_EQ(champion->mapData.tilesData[1].data, "well");
    // Only the sign is dropped, so -250 becomes 250 and not 0. The hero's 22.5 is rounded to 23,
    // and of the tiers 3 falls to 1 and -1 rises to 0.
    EXPECT_EQ(Account().Gold, 250);
    EXPECT_EQ(hero->Gold, 23) << "what a purse says can be paid";
    EXPECT_EQ(Account().ArmoryUpgrades.WeaponTierThiefLevel, 1);
    EXPECT_EQ(Account().ArmoryUpgrades.WeaponTierBardLevel, 0);
    // Of lessons listed twice the first stays in its place: 3, 1, 3 becomes 3, 1.
    EXPECT_EQ(Account().TutorialsCompleted, (std::vector{3, 1}));
    EXPECT_TRUE(Account().QuestsState.HasBeenSeenQuest("Quest_Kill_20"));
    EXPECT_EQ(Account().QuestsState.GetQuestProgress("Quest_Kill_20"), 4);
}

// Of a later version, or damaged. Once they stopped every start.
TEST_F(AccountRepairTest, KeepsACopyOfHeroesThatNobodyCanPlay) {
    for (std::string unknown : {"PIRATE", "NONE"}) {
        auto thief = NewHero(PlayerClass::THIEF);
        thief->GameSeed = "";
        thief->currentStats.BaseAllyCount = 0;
        std::vector<HeroRecord> strangers;
        for (int i = 0; i < 6; i++) strangers.push_back(NewHero());
        for (auto& stranger : strangers) stranger->Class = unknown;
        // Each of the six strangers gets a place of its own and the thief gets two, so of eight
        // entries exactly two may be left.
        Account().summonedSlimesByClass = {strangers[0], thief};
        Account().AllTowerStates = {{.Champion = strangers[1]}, {.Champion = thief}};
        Account().HallOfFameSlimes = {{.Champion = strangers[2]}};
        Account().DailyRunState.BestTimeWonDailyRunStatesBySeed["day"].RunData = strangers[3];
        Account().CustomRunStates.CustomRunsStatesBySeed["1"].RunData = strangers[4];
        Account().currentDeravState = strangers[5];
        Saves().InitBaseState(strangers[5]);
        Repair();
        EXPECT_EQ(Account().AllHeroes().size(), 2u);
        EXPECT_FALSE(Game().CurrentPlayerState());
        // The record has to go together with its hero, not stay behind without one.
        EXPECT_TRUE(Account().DailyRunState.BestTimeWonDailyRunStatesBySeed.IsEmpty());
        // The thief can be played, so it is mended and not dropped: it gets a seed for the empty
        // one, and its ally count rises from 0 to 1.
        EXPECT_FALSE(thief->GameSeed.empty());
        EXPECT_EQ(thief->currentStats.BaseAllyCount, 1);
        EXPECT_FALSE(TakeErrors().empty());
    }
    // Character 17 is the digit at the end of the key. The first round has to be in backup1 with
    // PIRATE and the second in backup2 with NONE, so no copy replaces another.
    for (auto* copy : {"/Game.json.backup1", "/Game.json.backup2"})
        EXPECT_NE(Saves().LoadPref(copy).find(copy[17] == '1' ? "PIRATE" : "NONE"), std::string::npos);
}

TEST_F(AccountRepairTest, OffersGiftsUntilTheirDay) {
    struct Case {
        const char* now;
        bool hasHat;
        std::vector<std::string> items;
    };
    std::string hat = "headgear_accesory_santa_hat", coin = "coin", ghost = "headgear_ghost";
    // The month comes first in these dates. On 9 January all five gifts are offered, and on the
    // 10th the first two are over. In December the ghost is over too, and whoever has the hat gets
    // a GachaCoin in its place. On 10 January 2026, a second after midnight, nothing is left.
    for (auto& test :
         {Case{"01/09/2025 12:00:00", false, {hat, coin, ghost, hat, coin}},
          Case{"01/10/2025 12:00:00", false, {ghost, hat, coin}},
          Case{"12/01/2025 12:00:00", true, {"GachaCoin", coin}}, Case{"01/10/2026 00:00:01", false, {}}}) {
        Calendar::SetSource([&] { return ParseDate(test.now); });
        // Asking for the entry is enough to create it, and having the entry means having the hat.
        if (test.hasHat) Account().unlockedSkinDictonary[hat];
        // Otherwise the gifts of the case before would still be in the list.
        Preferences::Delete("ToGift");
        Game().ValidateState();
        std::vector<GiftMessage> gifts;
        ReadValue(Json::parse(Preferences::GetText("ToGift", "[]")), gifts, JsonForm::Save);
        std::vector<std::string> items;
        for (auto& gift : gifts) items.push_back(gift.itemId);
        EXPECT_EQ(items, test.items) << test.now;
    }
}

} // namespace
