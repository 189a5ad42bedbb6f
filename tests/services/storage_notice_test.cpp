/*
 * Brings about troubles with the saved game on the disk and waits for the notice that tells the
 * player. The tests write to the files or move the folder themselves, and point Preferences away
 * with an empty path before they start a game on the result. TakeErrors then shows how many errors
 * were reported on the way.
 */
#include <csignal>
#include <fstream>
#include <sys/resource.h>

#include "core/game_test.h"
#include "engine/storage/preferences.h"

class StorageNoticeTest : public GameTest {};

TEST_F(StorageNoticeTest, TellsWhileNothingCanBeSaved) {
    Start("Ui/PopupCanvas");
    Run(1);
    // Writing past the size limit raises this signal, which by default ends the process. Ignored,
    // it lets the write fail with an error instead.
    signal(SIGXFSZ, SIG_IGN);
    rlimit usual{};
    getrlimit(RLIMIT_FSIZE, &usual);
    // Only the soft limit is lowered, since a process without privileges could not raise the hard
    // one again. The 100,000 characters below cannot fit into 4096 bytes.
    rlimit full{4096, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    Preferences::SetText("/Game.json", std::string(100'000, 'x'));
    Wait("StorageNotice/Notice");
    setrlimit(RLIMIT_FSIZE, &usual);
    Gone("StorageNotice/Notice");
    EXPECT_EQ(TakeErrors().size(), 1u);
}

// The copy online is as old as the last start.
TEST_F(StorageNoticeTest, TellsWhatADamagedGameGoesOnWith) {
    EnterCity([](GameState& account) { account.Gold = 50; });
    Saves().SaveGameState(true);
    Run(1);
    // These 70 are in the local save only, and are lost with it: the older copy brings back 50,
    // and a new game begins with 0.
    Account().Gold = 70;
    Saves().SaveGameState();
    Quit();
    for (bool hasCopy : {true, false}) {
        SCOPED_TRACE(hasCopy);
        Preferences::Open(data);
        auto account = Preferences::GetText("/Game.json");
        // Without its last character the text is no longer complete JSON, hence the parse error
        // looked for in the reports.
        Preferences::SetText("/Game.json", account.substr(0, account.size() - 1));
        auto copies = "cloud of " + Preferences::GetText("SignInID");
        if (!hasCopy) Preferences::GetSaveFile().DeleteAll(copies);
        Preferences::Open({});

        StartGame();
        if (hasCopy) Wait("\"Your saved game is damaged. It is kept, and you go on with an older copy.\"");
        else Wait("\"Your saved game is damaged. It is kept, and a new one begins.\"");
        EXPECT_EQ(Account().Gold, hasCopy ? 50 : 0);
        // The second round runs in the same folder, where backup1 still holds the copy of the
        // first.
        EXPECT_TRUE(Preferences::Has(hasCopy ? "/Game.json.backup1" : "/Game.json.backup2"));
        Run(65);
        Gone("StorageNotice/Notice");
        EXPECT_EQ(TakeErrors().size(), 2u) << "what is wrong, and where it is kept";
        std::ifstream file(data / "crash-reports.txt");
        std::string reports(std::istreambuf_iterator<char>(file), {});
        EXPECT_NE(reports.find("EXCEPTION: /Game.json: [json.exception.parse_error"), reports.npos) << reports;
        Quit();
    }
}

// Its disk was mounted after the game had begun anew.
TEST_F(StorageNoticeTest, TellsOfAGameThatHasTurnedUp) {
    EnterCity([](GameState& account) { account.Gold = 50'000; });
    Quit();
    Preferences::Open({});
    auto disk = data.string() + " disk", covered = data.string() + " covered";
    std::filesystem::rename(data, disk);

    EnterCity([](GameState& account) { account.Gold = 7; });
    // Changes the folders under a running game: the path now leads to the save with 50,000 Gold,
    // while the game in play has 7. The next save has to notice this and overwrite neither.
    std::filesystem::rename(data, covered);
    std::filesystem::rename(disk, data);
    Saves().SaveGameState();
    Wait("\"Another saved game has turned up. It is kept as found-1.db.\"");
    EXPECT_EQ(TakeErrors().size(), 1u);
    Kill();
    StartGame();
    EXPECT_EQ(Account().Gold, 7);
    Quit();
    Preferences::Open({});
    // Under its usual name the kept file must start as a whole game, which shows that nothing in
    // it was lost.
    std::filesystem::rename(data / "found-1.db", data / "progress.db");
    StartGame();
    EXPECT_EQ(Account().Gold, 50'000);
    std::filesystem::remove_all(covered);
}
