/*
 * Tests how the account and the hero of the current run are saved, loaded, brought up to date and
 * backed up. Two texts lie in the preferences; GetStateFromLocalSave reads them and backs up what
 * it can't fully take over, LoadLocalData makes them the current state, and WriteNow stores both.
 * The later tests damage the texts at random or kill a saving process, and expect that the game
 * still starts and keeps what was sound.
 */
#include "core/save_manager.h"

#include <csignal>
#include <filesystem>
#include <poll.h>
#include <random>
#include <sys/wait.h>
#include <unistd.h>

#include <gtest/gtest.h>

#include "engine/device.h"
#include "engine/json.h"
#include "engine/storage/preferences.h"

namespace fs = std::filesystem;

namespace {

// The two keys everything is stored under. Backups add ".backup1", ".backup2" and so on to them.
const std::string accountKey = SaveManager::GAME_SAVE_PATH, heroKey = SaveManager::CHARACTER_SAVE_PATH;

class SaveManagerTest : public testing::Test {
protected:
    void SetUp() override {
        Preferences::Open({});
        // Stops the calendar at one moment, so that saved dates can be compared as text.
        Calendar::SetSource([] { return ParseDate("03/07/2025 14:05:09"); });
    }
    void TearDown() override {
        Calendar::SetSource(nullptr);
        Preferences::Open({});
    }

    // The quotes in the metadata make every save of such a hero go through escaping.
    static HeroRecord Hero(const std::string& id, int exp = 0) {
        auto hero = std::make_shared<PlayerStateData>();
        hero->id = id;
        hero->Class = "THIEF";
        hero->EXP = exp;
        hero->Inventory = {{"dagger", {1, 0}, 42, nullptr}};
        hero->EventsMetadata["well"] = "a \"coin\"";
        return hero;
    }
    // The assertion leaves just this helper, so a test that fails here goes on with the empty save
    // manager.
    static void Load(SaveManager& saves) {
        SaveManager::Records records;
        ASSERT_TRUE(SaveManager::GetStateFromLocalSave(records));
        saves.LoadLocalData(std::move(records));
    }
    static SaveManager NewPlayer() {
        SaveManager saves;
        saves.LoadLocalData({SaveManager::GetNewGameState(), nullptr});
        return saves;
    }
};

TEST_F(SaveManagerTest, GivesANewPlayerAnAccount) {
    SaveManager::Records none;
    EXPECT_FALSE(SaveManager::GetStateFromLocalSave(none));
    EXPECT_FALSE(none.GameState);

    auto saves = NewPlayer();
    saves.SaveGameState();
    saves.WriteNow();
    // The key is written even without a hero, and such a text must read back as none.
    EXPECT_TRUE(Preferences::Has(heroKey));

    SaveManager again;
    Load(again);
    EXPECT_EQ(again.GameState->stateVersion, "0.0.8");
    EXPECT_EQ(again.GameState->currentElo, 10);
    EXPECT_EQ(again.GameState->lastUpdateDate, "03/07/2025 14:05:09");
    EXPECT_EQ(again.GameState->stateCreationDate, "03/07/2025 14:05:09");
    EXPECT_EQ(again.GameState->createdFromDeviceUID, Device::Identifier());
    EXPECT_FALSE(again.GameState->arenaState.seed.empty());
    EXPECT_FALSE(again.GameState->currentDeravState);
    EXPECT_FALSE(again.playerStateData);
    EXPECT_FALSE(Preferences::Has(accountKey + ".backup1"));
}

TEST_F(SaveManagerTest, CountsPlayTimeAndKeepsTheDayOfCreation) {
    struct Case {
        std::string played, created;
        TimeSpan before;
        std::string createdAfter;
    };
    // Play time comes in quotes, perhaps with days and fractions, and counts as zero if it can't
    // be read. A creation date that can't be read, such as one in month 31, gives way to the
    // present moment.
    for (auto& [played, created, before, createdAfter] : {
             Case{"\"01:02:03\"", "01/31/2024 00:00:00", 1h + 2min + 3s, "01/31/2024 00:00:00"},
             Case{"", "", 0s, "03/07/2025 14:05:09"},
             Case{"\"1.00:00:00.5000000\"", "31/31/2024 00:00:00", 24h + 500ms, "03/07/2025 14:05:09"},
             Case{"soon", "yesterday", 0s, "03/07/2025 14:05:09"},
         }) {
        auto saves = NewPlayer();
        saves.GameState->totalPlayTime = played;
        saves.GameState->stateCreationDate = created;
        // Moves the game's clock by hand, so two seconds of play cost no waiting.
        Clock::unscaledTime += 2;
        saves.SaveGameState();
        saves.WriteNow();
        auto first = ParseTimeSpan(saves.GameState->totalPlayTime);
        EXPECT_GE(first, before + 2s) << played;
        EXPECT_LT(first, before + 60s) << played;
        EXPECT_EQ(saves.GameState->stateCreationDate, createdAfter);
        Clock::unscaledTime += 2;
        saves.SaveGameState();
        saves.WriteNow();
        EXPECT_GE(ParseTimeSpan(saves.GameState->totalPlayTime), first + 2s) << played;
    }
    auto saves = NewPlayer();
    // Near the top of what 64 bits can count in steps of 100 nanoseconds, about 10675199 days.
    // Adding to it must not wrap round to a negative time.
    saves.GameState->totalPlayTime = "\"10675198.23:59:59\"";
    saves.SaveGameState();
    saves.WriteNow();
    EXPECT_GT(ParseTimeSpan(saves.GameState->totalPlayTime), 24h);
}

TEST_F(SaveManagerTest, BringsOlderAccountsToTheCurrentVersion) {
    struct Case {
        std::string version;
        bool migrated;
        float wins, losses;
        bool converts;
        int roundWins, roundLosses;
    };
    // Versions compare as numbers: 0.0.10 is newer than 0.0.8, though as text it would sort before
    // it. Accounts below 0.0.8 are converted unless marked as migrated. Wins become whole numbers
    // in a range: 3.9 gives 3, -5 gives 0 and 1e30 stops at 1'000'000'000.
    for (auto& test :
         {Case{"", false, 3.9f, 2, true, 3, 2}, Case{"0.0.7", false, 0, 1, true, 0, 1},
          Case{"0.0.7", true, 3, 2, false, 0, 0}, Case{"0.0.8", false, 3, 2, false, 0, 0},
          Case{"0.0.10", false, 3, 2, false, 0, 0}, Case{"0.0.1", false, 1e30f, -5, true, 1'000'000'000, 0}}) {
        auto saves = NewPlayer();
        auto& account = *saves.GameState;
        account.stateVersion = test.version;
        account.MigratedArenaState = test.migrated;
        account.currentElo = 57.5;
        account.totalWins = test.wins;
        account.totalLoses = test.losses;
        // Gives the current win rates something to lose, so that an empty list proves the
        // conversion.
        account.currentArenaWinRateState["THIEF"].totalRuns = 1;
        saves.CheckStateVersions();
        EXPECT_EQ(account.stateVersion, test.version == "0.0.10" ? "0.0.10" : "0.0.8") << "a newer one keeps its own";
        EXPECT_EQ(account.MigratedArenaState, test.migrated || test.converts);
        EXPECT_EQ(account.currentElo, test.converts ? 10 : 57.5);
        // The old rating lives on as the best one reached, while the current one starts again at
        // 10.
        EXPECT_EQ(account.bestEloReached, test.converts ? 57.5 : 0);
        EXPECT_EQ(account.totalWins, test.converts ? 0 : test.wins);
        EXPECT_EQ(account.currentArenaWinRateState.IsEmpty(), test.converts);
        // The old totals were not kept by class, so they go under "NONE".
        auto* best = account.bestArenaWinRateState.Find("NONE");
        ASSERT_EQ(best != nullptr, test.converts);
        if (!best) continue;
        EXPECT_EQ(best->roundWins, test.roundWins);
        EXPECT_EQ(best->roundLosses, test.roundLosses);
        EXPECT_EQ(best->totalRuns, test.roundWins + test.roundLosses);
    }
}

TEST_F(SaveManagerTest, MovesSkinsOfOlderVersions) {
    using Styles = std::vector<int>;
    auto saves = NewPlayer();
    auto& account = *saves.GameState;
    account.unlockedSkinDictonary["warrior_helmet_00"].styleIndexUnlocks = {3};
    account.unlockedSkinIDs = {"warrior_helmet_01",           "warrior_helmet_03",           "cap",
                               "face_accesory_black_glasses", "face_accesory_black_glasses", "Warrior_helmet_01"};
    saves.SanitizeSkinState();
    // The second call must change nothing; it would add styles again if the first had left the old
    // ids in place.
    saves.SanitizeSkinState();
    // The helmets 01 and 03 add styles 0 and 1 behind the style 3 already owned. The black glasses
    // become a style of the red ones, twice because the id was listed twice. Ids that match no
    // rule, including one that differs just by its capital letter, become skins without styles.
    std::vector<std::pair<std::string, Styles>> found, expected{{"warrior_helmet_00", {3, 0, 1}},
                                                                {"cap", {}},
                                                                {"face_accesory_red_glasses", {0, 0}},
                                                                {"Warrior_helmet_01", {}}};
    for (auto& [id, skin] : account.unlockedSkinDictonary) found.emplace_back(id, skin.styleIndexUnlocks);
    EXPECT_EQ(found, expected);
    EXPECT_TRUE(account.unlockedSkinIDs.empty());
}

// The hero's record may be newer than the copies of it in the account, as older versions of the game saved them.
TEST_F(SaveManagerTest, ContinuesFromTheNewestStateOfARun) {
    auto saves = NewPlayer();
    auto& account = *saves.GameState;
    account.currentDeravState = Hero("a", 1);
    account.AllTowerStates = {{.Champion = Hero("b", 1)}, {.Champion = Hero("a", 1)}};
    account.DailyRunState.LatestDailyRunStatesBySeed["7"].RunData = Hero("a", 1);
    account.DailyRunState.BestTimeWonDailyRunStatesBySeed["7"].RunData = Hero("a", 1);
    account.CustomRunStates.CustomRunsStatesBySeed["x"].RunData = Hero("a", 1);
    // The hero's own record is ahead, with 9 against the 1 of every copy in the account.
    saves.playerStateData = Hero("a", 9);
    saves.WriteNow();

    SaveManager again;
    Load(again);
    auto& read = *again.GameState;
    EXPECT_EQ(again.playerStateData->EXP, 9);
    // Compares pointers, not values: hero and account must share one object again, or further play
    // would change one and leave the other behind.
    EXPECT_EQ(read.currentDeravState, again.playerStateData);
    // This champion has another id and so belongs to another run.
    EXPECT_EQ(read.AllTowerStates[0].Champion->EXP, 1);
    EXPECT_EQ(read.AllTowerStates[1].Champion, again.playerStateData);
    EXPECT_EQ(read.DailyRunState.LatestDailyRunStatesBySeed["7"].RunData, again.playerStateData);
    // The best result is a finished one and must not follow the run that goes on.
    EXPECT_EQ(read.DailyRunState.BestTimeWonDailyRunStatesBySeed["7"].RunData->EXP, 1);
    EXPECT_EQ(read.CustomRunStates.CustomRunsStatesBySeed["x"].RunData, again.playerStateData);
}

TEST_F(SaveManagerTest, DeletesOnlyTheHeroThatFell) {
    auto saves = NewPlayer();
    saves.GameState->currentDeravState = Hero("story");
    // The champion becomes the current hero while the account's run belongs to another, so its
    // death may not touch that run.
    saves.InitBaseState(Hero("champion"));
    saves.DeletePlayerState();
    saves.WriteNow();
    EXPECT_FALSE(Preferences::Has(heroKey));
    EXPECT_FALSE(saves.playerStateData);
    ASSERT_TRUE(saves.GameState->currentDeravState);

    saves.InitBaseState(saves.GameState->currentDeravState);
    saves.DeletePlayerState();
    EXPECT_FALSE(saves.GameState->currentDeravState);
}

TEST_F(SaveManagerTest, BacksUpWhatItCannotTakeOver) {
    auto account = SaveManager::GetNewGameState();
    account->currentDeravState = Hero("a", 1);
    auto good = ToSaveText(*account), hero = ToSaveText(*Hero("a", 9));
    // An empty version counts as older than any other.
    account->stateVersion = "";
    auto old = ToSaveText(*account);
    account->stateVersion = "0.1.0";
    auto newer = ToSaveText(*account);
    struct Case {
        std::string account, hero;
        bool found;
        int exp; // of the hero that goes on; -1: none
        bool backedUp;
    };
    // A hero that can't be read gives way to the account's copy, which has 1. One that is partly
    // readable goes on with what was read. An old account loses its run, and without a readable
    // account the hero alone is of no use. Whatever is lost or not understood calls for a backup,
    // while an empty hero beside a good account is normal.
    for (auto& test : {
             Case{good, hero, true, 9, false},
             Case{good, "", true, -1, false},
             Case{good, "{\"Class\":", true, 1, true},
             Case{good, "{}", true, 1, true},
             Case{good, R"({"Class":"THIEF","EXP":5,"Gold":"much"})", true, 5, true},
             Case{old, hero, true, -1, true},
             Case{newer, hero, true, 9, true},
             Case{R"({"stateVersion":8,"currentElo":50})", hero, true, 9, true},
             Case{"{\"Gold\"", hero, false, -1, true},
             Case{"[]", "", false, -1, true},
             Case{"", hero, false, -1, true},
         }) {
        Preferences::Open({});
        Preferences::SetText(accountKey, test.account);
        Preferences::SetText(heroKey, test.hero);
        SaveManager::Records records;
        for (int start = 0; start < 2; start++) // the second finds the backup made
            EXPECT_EQ(SaveManager::GetStateFromLocalSave(records), test.found) << test.account;
        EXPECT_EQ(records.GameState != nullptr, test.found);
        EXPECT_EQ(records.playerStateData ? records.playerStateData->EXP : -1, test.exp) << test.hero;
        EXPECT_EQ(Preferences::Has(accountKey + ".backup1"), test.backedUp) << test.hero;
        // The second start found the same texts again and made no further copy.
        EXPECT_FALSE(Preferences::Has(accountKey + ".backup2"));
        if (!test.backedUp) continue;
        EXPECT_EQ(Preferences::GetText(accountKey + ".backup1"), test.account);
        // Both texts are copied together, even if just one of them was damaged, so that the pair
        // still fits.
        EXPECT_EQ(Preferences::GetText(heroKey + ".backup1"), test.hero);

        Preferences::SetText(accountKey, "another damage");
        SaveManager::GetStateFromLocalSave(records);
        // Later damage gets the next number and must never replace an earlier backup.
        EXPECT_EQ(Preferences::GetText(accountKey + ".backup1"), test.account);
        EXPECT_EQ(Preferences::GetText(accountKey + ".backup2"), "another damage");
    }
}

// Only its copy holds what this version doesn't know of it; nothing else is wrong with it.
TEST_F(SaveManagerTest, CopiesTheAccountOfANewerVersionOnceEachTimeThatOneHasWritten) {
    // Counts up to the first gap, as backups are numbered without one.
    auto backups = [] {
        int count = 0;
        while (Preferences::Has(accountKey + ".backup" + std::to_string(count + 1))) count++;
        return count;
    };
    const std::string mark = "AccountWritten", ourNumber = SaveManager::CURRENT_STATE_VERSION;
    for (int visit = 1; visit <= 2; visit++) {
        // Each visit takes place on another day, so the dates written by the two visits differ.
        Calendar::SetSource([visit] { return ParseDate("03/07/2025 14:05:09") + visit * 24h; });
        NewPlayer().WriteNow();
        for (auto& key : {accountKey, mark}) { // the newer game does the same under its own number
            auto text = Preferences::GetText(key);
            if (auto place = text.find(ourNumber); place != text.npos) text.replace(place, ourNumber.size(), "0.1.0");
            Preferences::SetText(key, text);
        }
        // Puts a field this game doesn't know right behind the opening brace. It would be gone
        // from the text after the first save here, which is why a copy is needed.
        auto text = Preferences::GetText(accountKey).insert(1, "\"NewRoom\":7,");
        Preferences::SetText(accountKey, text);
        for (int start = 0; start < 3; start++) {
            SaveManager saves;
            SaveManager::Records records;
            ASSERT_TRUE(SaveManager::GetStateFromLocalSave(records));
            EXPECT_TRUE(records.isWhole) << "or the player is asked to choose between two games";
            saves.LoadLocalData(std::move(records));
            // Changes the account at each start, so comparing it with the last backup can't tell
            // that it has been copied already.
            saves.GameState->Gold++;
            saves.WriteNow();
            // The account keeps the newer number even after this game has written it. The number
            // alone therefore doesn't say who wrote last; the separate mark has to.
            EXPECT_EQ(saves.GameState->stateVersion, "0.1.0");
            // A mark may also hold the bare date; the third start must understand that form and
            // make no copy.
            if (start == 1) Preferences::SetText(mark, saves.GameState->lastUpdateDate); // as it was once written
        }
        EXPECT_EQ(backups(), visit);
        EXPECT_EQ(Preferences::GetText(accountKey + ".backup" + std::to_string(visit)), text);
    }
}

class DamagedSavesTest : public SaveManagerTest {
protected:
    // Prepares one sound account and one sound hero with nested records, lists and maps, so that
    // damage can strike each kind of structure.
    DamagedSavesTest() {
        GameState account;
        account.stateVersion = SaveManager::CURRENT_STATE_VERSION;
        account.currentDeravState = Hero("a", 1);
        account.AllTowerStates = {{.VisitedNodes = {1, 2}, .Champion = Hero("b", 2)}};
        account.unlockedSkinDictonary["hat"].styleIndexUnlocks = {2, 0};
        account.seenStylistIDs = {"one", "two"};
        account.totalRuns = 7;
        accountText = ToSaveText(account);
        heroText = ToSaveText(*Hero("a", 9));
    }
    // Gives a number from 0 to count - 1. The count must not be 0, since count - 1 would wrap
    // round to the largest number.
    size_t Below(size_t count) { return std::uniform_int_distribution<size_t>(0, count - 1)(random); }

    std::string Hostile() {
        // Numbers beyond the range of a double or a 32-bit integer, values of the wrong kind, half
        // of a surrogate pair, maps whose keys and values don't match, and brackets nested 20'000
        // deep, which a reader must survive without running out of stack.
        static const std::string values[]{"1e999",
                                          "-1e308",
                                          "99999999999999999999999",
                                          "-2147483649",
                                          "1.5",
                                          "null",
                                          "true",
                                          "\"\"",
                                          "\"\\ud800\"",
                                          "[]",
                                          "{}",
                                          "[null,1,\"a\",{}]",
                                          R"({"m_Keys":[1,1,"a"],"m_Values":[]})",
                                          R"({"m_Keys":{},"m_Values":3})",
                                          std::string(20'000, '[') + std::string(20'000, ']')};
        return values[Below(std::size(values))];
    }

    // Loads, plays and saves with it; what is saved then must be sound.
    static void Play(const std::string& account, const std::string& hero) {
        Preferences::Open({});
        Preferences::SetText(accountKey, account);
        Preferences::SetText(heroKey, hero);
        SaveManager saves;
        SaveManager::Records records;
        // Starts afresh when there is no usable account, as otherwise there would be nothing to
        // load.
        if (!SaveManager::GetStateFromLocalSave(records)) records.GameState = SaveManager::GetNewGameState();
        saves.LoadLocalData(std::move(records));
        saves.SanitizeSkinState();
        saves.SaveGameState();
        saves.WriteNow();
        GameState read;
        EXPECT_EQ(FromSaveText(Preferences::GetText(accountKey), read), Readable::Whole) << account;
    }

    std::string accountText, heroText;
    // A fixed start value makes each failure come again in the next run.
    std::mt19937 random{1};
};

TEST_F(DamagedSavesTest, NeverStopTheGame) {
    for (int i = 0; i < 2000; i++) {
        std::string texts[]{accountText, heroText};
        // The remainders by 2 and by 3 combine freely, so both texts meet all three kinds of
        // damage within six rounds.
        auto& text = texts[i % 2];
        // The new length is below the old one, so at least one character is cut off, perhaps all
        // of them.
        if (i % 3 == 0) text.resize(Below(text.size()));
        else if (i % 3 == 1)
            for (size_t flips = Below(8) + 1; flips > 0; flips--) text[Below(text.size())] ^= char(1 << Below(8));
        else {
            // Hostile text in place of any value.
            size_t from = text.find(':', Below(text.size() - 10));
            if (from == std::string::npos) continue;
            // Replaces up to the next comma or brace. For a nested value that is just its
            // beginning, which breaks the structure around it as well.
            text.replace(from + 1, text.find_first_of(",}", from) - from - 1, Hostile());
        }
        Play(texts[0], texts[1]);
        // One failure is enough, as each prints a whole account.
        if (HasFailure()) break;
    }
}

TEST_F(DamagedSavesTest, KeepEverythingAroundTheDamage) {
    auto whole = Json::parse(accountText);
    for (int i = 0; i < 1000; i++) {
        auto damaged = whole.begin();
        std::advance(damaged, Below(whole.size()));
        std::string text = "{";
        // Puts the text together by hand, because the hostile pieces are raw text and not values a
        // JSON object could hold.
        for (auto& [key, value] : whole.items())
            text += (text.size() > 1 ? ",\"" : "\"") + key + "\":" + (key == damaged.key() ? Hostile() : value.dump());
        text += "}";
        // A number beyond all numbers makes the text no JSON; the backup holds it then.
        if (!Json::accept(text)) continue;
        Preferences::Open({});
        Preferences::SetText(accountKey, text);
        SaveManager::Records records;
        ASSERT_TRUE(SaveManager::GetStateFromLocalSave(records));
        // Saves what was read and compares field by field, so every field but the damaged one must
        // have come through unchanged.
        auto read = Json::parse(ToSaveText(*records.GameState));
        for (auto& [key, value] : whole.items())
            EXPECT_TRUE(key == damaged.key() || read[key] == value) << key << " beside " << damaged.key();
        if (HasFailure()) break;
    }
}

TEST_F(SaveManagerTest, LosesNothingSavedWhenTheGameIsKilled) {
    // mkdtemp writes the real name over the six X, so it needs a string that may be changed.
    auto name = (fs::temp_directory_path() / "saves-XXXXXX").string();
    fs::path folder = mkdtemp(name.data());
    Preferences::Open(folder);
    {
        auto saves = NewPlayer();
        saves.GameState->currentDeravState = Hero("a");
        saves.InitBaseState(saves.GameState->currentDeravState);
        saves.WriteNow();
    }
    std::mt19937 random(1);
    int finished[2];
    ASSERT_EQ(pipe(finished), 0);
    int last = 0; // what the game said it had saved
    // Waits for the next number. Each is written whole, as a pipe doesn't split so small a write.
    auto hear = [&] { ASSERT_EQ(read(finished[0], &last, sizeof last), int(sizeof last)); };
    for (int round = 0; round < 15; round++) {
        // Lets go of the folder before the fork, so that the child alone has it open while it
        // saves.
        Preferences::Open({});
        pid_t child = fork();
        if (child == 0) {
            Preferences::Open(folder);
            SaveManager saves;
            Load(saves);
            for (;;) {
                // The same number goes into the hero and into the account, which are stored under
                // two keys; unequal numbers after a load would betray a save that was half done.
                int step = ++saves.playerStateData->EXP;
                saves.GameState->totalRuns = step;
                saves.SaveGameState();
                saves.WriteNow();
                // Sent after WriteNow, so every number heard stands for a finished save. _exit
                // keeps the child from running the parent's test code and exit handlers.
                if (write(finished[1], &step, sizeof step) < 0) _exit(1);
            }
        }
        // Lets at least one save finish, and the pause of up to two milliseconds then moves the
        // kill to any point of a later one.
        for (size_t steps = std::uniform_int_distribution<size_t>(1, 60)(random); steps > 0; steps--) hear();
        usleep(std::uniform_int_distribution(0u, 2000u)(random));
        kill(child, SIGKILL);
        // The folder may be opened again only once the child is really gone.
        waitpid(child, nullptr, 0);
        // Numbers may still wait in the pipe. Reading them all makes last the newest save
        // announced, and leaves none to confuse the next round.
        for (pollfd more{finished[0], POLLIN, 0}; poll(&more, 1, 0) > 0;) hear();

        Preferences::Open(folder);
        SaveManager saves;
        Load(saves);
        ASSERT_TRUE(saves.playerStateData);
        int exp = saves.playerStateData->EXP;
        // One more than announced is right too: the kill may have come between the finished save
        // and its message.
        EXPECT_TRUE(exp == last || exp == last + 1) << exp << " after " << last;
        EXPECT_EQ(saves.GameState->totalRuns, exp); // both or neither
        EXPECT_EQ(saves.GameState->currentDeravState, saves.playerStateData);
        // A backup would mean that one of the texts was found damaged.
        EXPECT_FALSE(Preferences::Has(accountKey + ".backup1"));
    }
    // Lets go of the folder before it is deleted.
    Preferences::Open({});
    fs::remove_all(folder);
}

} // namespace
