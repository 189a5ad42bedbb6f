// The weekly league of the arena: its rivals and prizes, and what becomes of it when its services don't answer.
#include "arena/arena_economy_so.h"
#include "arena/arena_enemy_repository.h"
#include "arena/arena_leaderboard_manager.h"
#include "arena/arena_manager.h"
#include "arena/arena_tier_info_asset.h"
#include "core/asset_data_manager.h"
#include "core/game_test.h"
#include "engine/json.h"
#include "engine/storage/preferences.h"
#include "gifts/gifts_messages_manager.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "platform/local/local_backend.h"
#include "platform/platform.h"

namespace {

using League = ArenaLeaderboardManager;

// Plays weeks of the league in moments by moving its own clock, against the local services, which
// can be told to fail or to be slow. Tests find opponents first, which puts the account into the
// league, then play runs that are decided at once, and move the clock to end the week. Account()
// shows what the game believes and Known() what the leaderboard has been told, and the two may
// differ while there is no network.
class ArenaLeagueTest : public GameTest {
protected:
    ArenaLeagueTest() {
        // The calendar reads the member at each call, so a test changes the date by assigning to
        // it. It is set in the constructor, before any game starts.
        Calendar::SetSource([this] { return now; });
    }
    // The source refers to this fixture and must not outlive it.
    ~ArenaLeagueTest() override { Calendar::SetSource(nullptr); }

    // Lets the game run between the steps, as the services answer in game time. It has no limit of
    // its own, so the task has to finish by itself.
    template <class T> T Await(Task<T> task) {
        while (!task.Step()) Run(0.1f);
        return task.Result();
    }
    bool FindOpponents() { return Await(ArenaManager::StartMatchMaking()); }
    double Known() { return Await(Platform::Get().leaderboards->OwnEntry(League::LEADERBOARD_ID)).score; }

    // A ranked run that is over at once.
    void PlayRun(int won) {
        // Writes ten results straight into the run, the first ones won, against rivals with the
        // player's own points. With 8 the rounds 0 to 7 are won and two are lost. The second at
        // the end gives the score time to reach the leaderboard.
        ArenaManager::StartRun(*Game().GetArenaDeravClass(PlayerClass::BARD), true);
        auto& results = ArenaManager::ArenaState().enemyResults;
        for (int round = 0; round < 10; round++) results.push_back({Account().currentElo, round < won});
        ArenaManager::EndArenaRun(false);
        Run(1);
    }

    Date now = ParseDate("12/23/2026 12:00:00"); // a Wednesday
};

TEST_F(ArenaLeagueTest, FindsNamedRivalsWhoseBuildsGrow) {
    StartGame();
    ASSERT_TRUE(FindOpponents());
    EXPECT_EQ(Account().currentElo, 10);
    auto& rounds = Account().arenaRoundEnemies.arenaRoundMementos;
    ASSERT_EQ(rounds.size(), 10u);
    std::array<int, 10> levels{};
    for (size_t round = 0; round < rounds.size(); round++) {
        // Rounds are counted from 1 here, but from 0 in the stored list.
        auto rival = ArenaCloudEnemyRepository().GetEnemy(int(round) + 1);
        ASSERT_TRUE(rival);
        EXPECT_NE(rival->playerName.find('#'), std::string::npos) << "as the service names players";
        EXPECT_FALSE(rival->Inventory.empty());
        EXPECT_FALSE(rival->playerDeravSkinSelection.headgearID.empty());
        for (auto& build : rounds[round].mementos) levels[round] += build->Level;
    }
    // Compares the summed levels of all builds for the last round with those for the first, so
    // that single strong or weak builds don't decide.
    EXPECT_GT(levels[9], levels[0] + 3);

    auto page = Await(League::GetPlayersInLeaderboard(false));
    EXPECT_TRUE(page.PlayerData);
    EXPECT_GE(page.PlayersData.size(), 10u);
}

TEST_F(ArenaLeagueTest, LeavesARoundToChanceWhenTheAnswerMakesNoSense) {
    StartGame();
    auto& server = static_cast<LocalBackend&>(*Platform::Get().backend);
    // Three answers of the wrong shape: a bare word, a list, and an object whose entry is no
    // build. Each still counts as a match found, but leaves round 1 without a stored rival.
    for (auto& nonsense : {Json("soup"), Json::array({1, 2}), Json::object({{"rival Noodle", "soup"}})}) {
        server.Provide("GetArenaOpponentsByPlayerID", [nonsense](auto&, auto&) { return nonsense; });
        EXPECT_TRUE(FindOpponents()) << nonsense;
        EXPECT_FALSE(ArenaCloudEnemyRepository().GetEnemy(1));
        TakeErrors();
    }
}

TEST_F(ArenaLeagueTest, CountsEachPointOnce) {
    StartGame();
    LocalNetwork::delay = 20;
    EXPECT_FALSE(FindOpponents()) << "nobody waits as long as that";
    EXPECT_EQ(TakeErrors().size(), 1u);
    LocalNetwork::delay = 0;
    LocalNetwork::faults[Request::ReadLeaderboard] = {.failure = ServiceFailure::NoConnection};
    EXPECT_FALSE(FindOpponents());
    LocalNetwork::Repair();
    ASSERT_TRUE(FindOpponents());
    EXPECT_EQ(Known(), 10);

    PlayRun(8);
    EXPECT_EQ(Account().currentElo, 58);
    EXPECT_EQ(Known(), 58);

    LocalNetwork::offline = true;
    // These points are added to the account only. The leaderboard stays at 58 until the next run,
    // whose report carries the full 90 rather than its own gain.
    PlayRun(7);
    LocalNetwork::Repair();
    EXPECT_EQ(Known(), 58);
    PlayRun(5);
    EXPECT_EQ(Account().currentElo, 90);
    EXPECT_EQ(Known(), 90) << "what was missing came along";
}

TEST_F(ArenaLeagueTest, EndsTheWeekAndSendsItsPrize) {
    StartGame();
    ASSERT_TRUE(FindOpponents());
    PlayRun(9);
    ASSERT_EQ(Account().currentElo, 74);
    // Leaves a second ranked run open, to see that the end of the week removes it too.
    ArenaManager::StartRun(*Game().GetArenaDeravClass(PlayerClass::BARD), true);
    // Seven days lead past the end of a week from whichever day they are counted.
    now += 7 * 24h;
    Run(15);

    auto& account = Account();
    // The points of the old week wait here for their prize, while the current ones start again at
    // 10.
    EXPECT_EQ(account.pendingElo, 74);
    EXPECT_EQ(account.bestEloReached, 74);
    EXPECT_EQ(account.currentElo, 10);
    EXPECT_TRUE(account.currentLeaderboardVersion.empty());
    EXPECT_TRUE(account.currentArenaWinRateState.IsEmpty());
    EXPECT_FALSE(ArenaManager::HasStateData());
    EXPECT_TRUE(account.unlockedSkinDictonary.Contains("headgear_tacks")) << "of the Eggcup";
    EXPECT_EQ(Preferences::GetFloat(ArenaManager::LAST_PROMOTION), 10);

    // Read only after the week has ended, so that the difference is the gift alone.
    float gold = account.Gold;
    auto& gifts = *GiftsMessagesManager::Instance();
    EXPECT_EQ(gifts.GetMessageGiftCount(), 1);
    gifts.ClaimGifts();
    EXPECT_EQ(account.Gold, gold + ArenaTierInfoAsset::Of(74).rewards.gold);
    gifts.CheckForGiftMessages();
    Run(1);
    EXPECT_EQ(gifts.GetMessageGiftCount(), 0) << "each week pays once";
}

TEST_F(ArenaLeagueTest, GoesOnThisWeekAfterADateOfNextYear) {
    // The clock goes 365 days ahead, then 7 more, and later 372 back, which is the first day
    // again. The account then remembers a league that lies in the future.
    now += 365 * 24h;
    StartGame();
    ASSERT_TRUE(FindOpponents());
    PlayRun(9);
    now += 7 * 24h;
    Run(15);
    ASSERT_TRUE(FindOpponents());
    PlayRun(3);
    // Takes the gift of the future week, so that the one counted at the end can only come from
    // this week.
    GiftsMessagesManager::Instance()->ClaimGifts();
    Quit();

    now -= 372 * 24h;
    StartGame();
    Run(1);
    ASSERT_TRUE(FindOpponents());
    EXPECT_EQ(Account().currentElo, 10);
    PlayRun(9);
    EXPECT_EQ(Account().currentElo, 74);
    EXPECT_EQ(Known(), 74);
    now += 7 * 24h;
    Run(15);
    EXPECT_EQ(Account().pendingElo, 74);
    EXPECT_EQ(GiftsMessagesManager::Instance()->GetMessageGiftCount(), 1);
}

// As that of a phone is whose battery was empty, until it has a network.
TEST_F(ArenaLeagueTest, KeepsRunAndWeekWhileTheClockIsBehind) {
    StartGame();
    Account().TownHallUpgrades.PurchasedUpgrades = {34868}; // the Soup Bowl
    ASSERT_TRUE(FindOpponents());
    PlayRun(9);
    ArenaManager::StartRun(*Game().GetArenaDeravClass(PlayerClass::BARD), true);
    // Six rounds won but the run not over, to be found again after the restart.
    ArenaManager::ArenaState().enemyResults.assign(6, {10, true});
    Quit();

    // Keeps the true date for later and puts the clock at 1970 in one step.
    auto today = std::exchange(now, ParseDate("01/01/1970 00:00:00"));
    StartGame();
    Run(15);
    EXPECT_EQ(ArenaManager::CurrentWins(), 6);
    EXPECT_EQ(Account().currentElo, 74);
    // Ending a run must still earn points, although the date lies before the league's own week.
    ArenaManager::EndArenaRun(false);
    double earned = Account().currentElo;
    EXPECT_GT(earned, 74);
    Quit();

    now = today;
    StartGame();
    Run(15);
    // With the right date back, the week goes on: the points are neither reset nor counted twice,
    // and the leaderboard has caught up.
    EXPECT_EQ(Account().currentElo, earned);
    EXPECT_EQ(Known(), earned);
}

TEST_F(ArenaLeagueTest, PaysForTheRankedRunThatItEndsAndLeavesPracticeAlone) {
    for (bool ranked : {true, false}) {
        SCOPED_TRACE(ranked);
        StartGame();
        ASSERT_TRUE(FindOpponents());
        ArenaManager::StartRun(*Game().GetArenaDeravClass(PlayerClass::BARD), ranked);
        ArenaManager::ArenaState().enemyResults.assign(5, {10, true});
        ArenaManager::ArenaState().arenaLevel = 5;
        float gold = Account().Gold;
        // The week ends in the middle of a run with five wins. A ranked one is closed and its wins
        // are paid in gold, while practice goes on with its five wins and gets nothing.
        now += 7 * 24h;
        Run(15);
        EXPECT_EQ(Account().Gold, gold + (ranked ? 5 * float(ArenaEconomySO::Get().GoldPerRoundWon) : 0));
        EXPECT_EQ(ArenaManager::HasStateData(), !ranked);
        EXPECT_EQ(ArenaManager::CurrentWins(), ranked ? 0 : 5);
        // The ranked run hands over the 10 points it began with, so its five wins haven't raised
        // them either.
        EXPECT_EQ(Account().pendingElo, ranked ? 10 : 0) << "rounds that were cut off cost nothing";
        // The second pass needs a new account, so the saved one is deleted once the game is gone.
        Kill();
        Preferences::DeleteAll();
    }
}

// ---- Builds

TEST_F(ArenaLeagueTest, LetsChanceBuildRivalsForEveryRound) {
    StartGame();
    ArenaManager::StartRun(*Game().GetArenaDeravClass(PlayerClass::WARRIOR), false);
    ArenaManager::Instance()->ResumeHero();
    ArenaRandomEnemyRepositorySO chance;
    // Goes through rounds 1 to 10 sixty times, as the builds are random. The level of the run is
    // set to one less, because it counts from 0.
    for (int i = 0; i < 600; i++) {
        int round = i % 10 + 1;
        ArenaManager::ArenaState().arenaLevel = round - 1;
        auto rival = chance.GeneratePlayerState(*chance.GetEnemy(round));
        SCOPED_TRACE(rival->playerClass + " in round " + std::to_string(round));
        auto& items = rival->currentInventory->itemData;
        ASSERT_FALSE(items.empty());
        EXPECT_TRUE(rival->currentBackpack->itemData.empty()) << "it never fights";
        // Collects the cells that cards cover. Inserting one a second time fails, which means that
        // two cards overlap. The grid is 3 wide and 2 high: a card of 2 x 1 at (1, 0) covers (1,
        // 0) and (2, 0), while at (2, 0) it would reach x = 3 and stick out.
        std::set<std::pair<int, int>> cells;
        for (auto& item : items)
            for (int x = 0; x < int(item.itemInfo->size.x); x++)
                for (int y = 0; y < int(item.itemInfo->size.y); y++) {
                    ivec2 cell = ivec2(item.slot) + ivec2(x, y);
                    EXPECT_TRUE(cells.insert({cell.x, cell.y}).second);
                    EXPECT_TRUE(cell.x < 3 && cell.y < 2);
                }
        // Only these two classes need a stored plan for their skills. For the others it has to be
        // empty.
        bool needsPlan = rival->playerClass == "BARD" || rival->playerClass == "SORCERER";
        EXPECT_EQ(rival->AutoClassSkillData.conditionJson.empty(), !needsPlan);
    }
}

TEST_F(ArenaLeagueTest, RefusesBuildsThatCannotFight) {
    StartGame();
    ASSERT_TRUE(FindOpponents());
    auto good = ArenaCloudEnemyRepository().GetEnemy(1);
    auto& places = Account().arenaRoundEnemies.arenaRoundMementos[0].mementos;
    // Puts a spoiled copy among a null and a blank build as the only choices for round 1. The
    // rival is then found only if the copy itself is accepted, and the first check, which spoils
    // nothing, shows that the other two do no harm.
    auto plays = [&](const std::function<void(ArenaPlayerStateData&)>& spoil) {
        auto build = std::make_shared<ArenaPlayerStateData>(*good);
        spoil(*build);
        places = {build, nullptr, std::make_shared<ArenaPlayerStateData>()};
        return ArenaCloudEnemyRepository().GetEnemy(1) != nullptr;
    };
    EXPECT_TRUE(plays([](auto&) {}));
    EXPECT_FALSE(plays([](auto& build) { build.Class = "WIZARD"; }));
    EXPECT_FALSE(plays([](auto& build) { build.Level = 0; }));
    // The columns go from 0 to 2, so the card lies outside the grid.
    EXPECT_FALSE(plays([](auto& build) { build.Inventory[0].slot = {3, 0}; }));
    EXPECT_FALSE(plays([](auto& build) { build.Inventory[0].id = -1; }));
    // The cards stay in the inventory while the data that belongs to them is gone.
    EXPECT_FALSE(plays([](auto& build) { build.itemPersistantData.clear(); }));
    EXPECT_FALSE(plays([](auto& build) { build.EnergyDeckStored = {EnergyType::None}; }));
}

} // namespace
