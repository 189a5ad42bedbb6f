/*
 * Checks that stored values outlive kills, damage, full disks, missing permissions and vanishing
 * folders. A test opens Preferences on a temporary folder, harms that folder or the process, then
 * opens it again to see what a new start finds. Preferences is one static store per process, so
 * tests that need a process to die, hit a limit or give up root run that part in a forked child
 * and judge it by its exit status. A Set answers whether everything is on disk by now; a value
 * whose saving failed is still readable from memory, and AreKept tells when it has been saved
 * after all.
 */
#include "engine/storage/preferences.h"

#include <chrono>
#include <csignal>
#include <fcntl.h>
#include <fstream>
#include <poll.h>
#include <random>
#include <sys/resource.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

#include <gtest/gtest.h>

#include "engine/storage/database.h"
#include "engine/storage/file_lock.h"

namespace fs = std::filesystem;
using namespace std::chrono_literals;

// In place of the system's: for a disk on which a file has one name.
static bool diskKnowsLinks = true;
// The program's own definition takes the place of the C library's, so calls from the storage code
// land here too. linkat with flags 0 does the same as link, and EPERM is the error Linux gives on
// a file system without hard links.
extern "C" int link(const char* from, const char* to) noexcept {
    if (diskKnowsLinks) return linkat(AT_FDCWD, from, AT_FDCWD, to, 0);
    errno = EPERM;
    return -1;
}

// In place of the system's: for a busy machine, on which the shortest sleep takes long.
static bool isBusy = false;
// Waits asked for by the tests themselves come through here as well. While isBusy is set, a sleep
// of 1 µs takes at least 5 ms.
extern "C" int usleep(useconds_t time) {
    std::this_thread::sleep_for(std::chrono::microseconds(time) + (isBusy ? 5ms : 0ms));
    return 0;
}

namespace {

class PreferencesTest : public testing::Test {
protected:
    void SetUp() override {
        // mkdtemp writes the final name over the X's, so it needs a buffer of its own that may be
        // changed.
        auto name = (fs::temp_directory_path() / "preferences-XXXXXX").string();
        folder = mkdtemp(name.data());
    }
    void TearDown() override {
        // The store is static and outlasts the fixture, so it has to leave the folder before the
        // folder is removed.
        Preferences::Open({});
        fs::remove_all(folder);
    }

    // In a process of its own, which can be killed, limited, or run beside others.
    template <class Call> static pid_t Fork(Call call) {
        // The parent returns at once with the child's id and has to wait for it. The child must
        // not return into the test runner, or the remaining tests would run twice; _exit also
        // skips static destructors, so the store gets no orderly end. A failed expectation in the
        // child becomes exit status 1.
        pid_t child = fork();
        if (child != 0) return child;
        call();
        _exit(HasFailure());
    }
    // A child ended by a signal fails here too, since WIFEXITED is false for it.
    static void ExpectSuccess(pid_t child) {
        int status = 0;
        waitpid(child, &status, 0);
        EXPECT_TRUE(WIFEXITED(status) && WEXITSTATUS(status) == 0);
    }

    fs::path folder;
};

// A record that shows whether it is whole, and which one it is.
std::string Record(int number, size_t length = 200'000) {
    // Record(7, 5) is "7 7 7 ": whole repetitions until the length is reached, so the result may
    // be slightly longer than asked. std::stoi on the text gives the number back.
    std::string record;
    while (record.size() < length) record += std::to_string(number) + " ";
    return record;
}

TEST_F(PreferencesTest, KeepsValuesOfEachKind) {
    Preferences::Open(folder);
    // The length is given because the text holds a zero byte, at which a plain literal would end.
    // The é counts as two bytes in UTF-8, which makes 7.
    std::string text("/a\0\"é\n", 7);
    Preferences::SetText("/Game.json", text);
    Preferences::SetInt("least", INT_MIN);
    Preferences::SetFloat("SFXVolume", 0.1f);
    Preferences::SetFloat("whole", 1);
    Preferences::SetText("empty", "");
    Preferences::Open(folder);
    EXPECT_EQ(Preferences::GetText("/Game.json"), text);
    EXPECT_EQ(Preferences::GetInt("least"), INT_MIN);
    EXPECT_EQ(Preferences::GetFloat("SFXVolume", 1), 0.1f);
    EXPECT_EQ(Preferences::GetFloat("whole"), 1);
    // A float isn't turned into an int, even when it is a whole number: the caller's default comes
    // back.
    EXPECT_EQ(Preferences::GetInt("whole", 7), 7);
    EXPECT_TRUE(Preferences::Has("empty"));

    Preferences::Delete("empty");
    EXPECT_FALSE(Preferences::Has("empty"));
    // DeleteAll clears the preferences alone; an entry in another section of the same save file
    // has to survive it.
    Preferences::GetSaveFile().Write("elsewhere", "key", 1);
    Preferences::DeleteAll();
    EXPECT_FALSE(Preferences::Has("/Game.json"));
    EXPECT_TRUE(Preferences::GetSaveFile().Read("elsewhere", "key"));
}

TEST_F(PreferencesTest, LosesNoFinishedWriteWhenTheGameIsKilled) {
    // The seed fixes how many writes are awaited and for how long, though not the exact moment at
    // which the kill strikes.
    std::mt19937 random(1);
    int finished[2];
    // The child reports each number after its SetText has returned true. What has gone into the
    // pipe outlives the child, so the parent knows which writes were promised.
    ASSERT_EQ(pipe(finished), 0);
    int last = 0;
    for (int round = 0; round < 8; round++) {
        pid_t child = Fork([&] {
            Preferences::Open(folder);
            // The child has its own copy of last from the moment of the fork, so the parent's
            // reading doesn't move the bounds of this loop.
            for (int number = last + 1; number <= last + 200; number++)
                if (Preferences::SetText("/Game.json", Record(number)))
                    if (write(finished[1], &number, sizeof number) < 0) _exit(1);
            // Keeps a child that is through with its 200 writes alive until the kill.
            pause();
        });
        auto readNext = [&] { EXPECT_EQ(read(finished[0], &last, sizeof last), int(sizeof last)); };
        // At most 120 of 200 numbers are awaited, so the kill can fall among the remaining writes.
        // The parent holds the writing end too, so reading an empty pipe would wait rather than
        // end.
        for (int writes = std::uniform_int_distribution(1, 120)(random); writes > 0; writes--) readNext();
        usleep(std::uniform_int_distribution(0u, 3000u)(random));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        // What it finished between the last look and its end.
        int number = 0;
        // The child has been reaped by now and nobody else writes, so an empty pipe means that all
        // reports are read. The timeout of 0 keeps poll from waiting.
        for (pollfd more{finished[0], POLLIN, 0}; poll(&more, 1, 0) > 0;) {
            ASSERT_EQ(read(finished[0], &number, sizeof number), int(sizeof number));
            last = number;
        }

        Preferences::Open(folder);
        int found = std::stoi(Preferences::GetText("/Game.json"));
        // One more than reported is allowed: with 57 as the last report, the child may have stored
        // 58 and died before writing it to the pipe. Less than 57 would be a lost write.
        EXPECT_TRUE(found == last || found == last + 1) << found << " after " << last;
        EXPECT_EQ(Preferences::GetText("/Game.json"), Record(found));
        // The next round counts on from what is really stored, which keeps the numbers rising by
        // one.
        last = found;
        // An SQLite connection must not be carried across a fork, so it is closed before the next
        // round makes a child.
        Preferences::Open({});
    }
}

// All four processes fight over one large value, while their numbers have keys of their own:
// instance 2 writes "200" to "249".
TEST_F(PreferencesTest, LetsSeveralInstancesWriteAtOnce) {
    std::vector<pid_t> children;
    for (int instance = 0; instance < 4; instance++)
        children.push_back(Fork([&] {
            Preferences::Open(folder);
            for (int number = 0; number < 50; number++) {
                Preferences::SetText("shared", Record(number));
                Preferences::SetInt(std::to_string(instance * 100 + number), number);
            }
            // On a busy machine a write may have to wait, but none is lost.
            for (int tries = 0; !Preferences::AreKept() && tries < 200; tries++) usleep(50'000);
            EXPECT_TRUE(Preferences::AreKept());
        }));
    for (pid_t child : children) ExpectSuccess(child);
    Preferences::Open(folder);
    // Whichever process wrote last, its last record was number 49, and a mixture of two records
    // would not compare equal.
    EXPECT_EQ(Preferences::GetText("shared"), Record(49));
    for (int instance = 0; instance < 4; instance++)
        EXPECT_EQ(Preferences::GetInt(std::to_string(instance * 100 + 49)), 49);
}

TEST_F(PreferencesTest, NobodyWaitsForAnotherProgramThatHoldsTheFile) {
    Preferences::Open(folder);
    Preferences::SetInt("before", 1);
    {
        Database other(folder / "progress.db");
        // Takes SQLite's write lock without writing anything, so every save of the preferences is
        // refused until the rollback.
        other.Run("BEGIN IMMEDIATE");
        isBusy = true;
        auto began = std::chrono::steady_clock::now();
        for (int number = 0; number < 20; number++)
            EXPECT_FALSE(Preferences::SetInt("while " + std::to_string(number), number));
        // Twenty refused writes share one second. With 5 ms for the shortest sleep, that leaves
        // room for fewer than 200 sleeps, or ten for each write.
        EXPECT_LT(std::chrono::steady_clock::now() - began, std::chrono::seconds(1));
        isBusy = false;
        EXPECT_EQ(Preferences::GetInt("before"), 1);
        EXPECT_EQ(Preferences::GetInt("while 19"), 19);
        other.RollBack();
    }
    // No further Set is needed: the twenty waiting values are saved once the lock has gone.
    EXPECT_TRUE(Preferences::AreKept());
    Preferences::Open(folder);
    EXPECT_EQ(Preferences::GetInt("while 19"), 19);
}

TEST_F(PreferencesTest, RescuesWhatADamagedFileStillHolds) {
    Preferences::Open(folder);
    for (int number = 0; number < 100; number++) Preferences::SetText(std::to_string(number), Record(number, 3000));
    Preferences::Open({});
    {
        std::fstream file(folder / "progress.db", std::ios::in | std::ios::out | std::ios::binary);
        // Overwrites 12,288 bytes from byte 163,840 on. The records alone take 300,000 bytes, so
        // this falls inside the file.
        file.seekp(4096 * 40);
        file << std::string(4096 * 3, 'x');
    }
    Preferences::Open(folder);
    int readable = 0;
    for (int number = 0; number < 100; number++)
        readable += Preferences::GetText(std::to_string(number)) == Record(number, 3000);
    // Up to ten records may be lost with the overwritten bytes. At least one must be, or the
    // damage has missed the records and the test shows nothing.
    EXPECT_GE(readable, 90);
    EXPECT_LT(readable, 100);
    EXPECT_TRUE(fs::exists(folder / "damaged-1.db"));

    Preferences::Open({});
    // Nothing can be rescued from this one, so the store begins empty. The file is still put
    // aside, under the next number, as damaged-1.db is taken.
    std::ofstream(folder / "progress.db") << "this is no database at all, but long enough to look at";
    Preferences::Open(folder);
    EXPECT_FALSE(Preferences::Has("1"));
    EXPECT_TRUE(Preferences::SetInt("1", 1));
    EXPECT_TRUE(fs::exists(folder / "damaged-2.db"));
}

TEST_F(PreferencesTest, CopiesADamagedFileWhereItCannotHaveASecondName) {
    std::string damaged(20'000, 'x');
    std::ofstream(folder / "progress.db") << damaged;
    // Just the opening that puts the damaged file aside sees the refusal. The copy must match the
    // original byte for byte.
    diskKnowsLinks = false;
    Preferences::Open(folder);
    diskKnowsLinks = true;
    EXPECT_TRUE(Preferences::SetInt("new", 1));
    std::ifstream kept(folder / "damaged-1.db");
    EXPECT_EQ(std::string(std::istreambuf_iterator<char>(kept), {}), damaged);
}

// Each of these once lost everything, stopped the start, or let nothing be saved ever again.
TEST_F(PreferencesTest, AFlippedBitCostsNothing) {
    Preferences::Open(folder);
    for (int number = 0; number < 50; number++) Preferences::SetText(std::to_string(number), Record(number, 400));
    // Closing first leaves everything in progress.db, which is the one file that the rounds below
    // put back.
    Preferences::Open({});
    std::ifstream in(folder / "progress.db", std::ios::binary);
    const std::string whole{std::istreambuf_iterator<char>(in), {}};

    // Fixed places first, then words from the table definitions that SQLite stores as text, then
    // 24 places drawn with a fixed seed. The words must occur in the file as spelled here: find
    // gives npos for a missing one, which is no index into damaged.
    std::vector<size_t> places{18,
                               19,
                               16,
                               59,
                               28,
                               whole.find("PRIMARY"),
                               whole.find("entries"),
                               whole.find("UNIQUE"),
                               whole.find("TEXT"),
                               whole.find("value,"),
                               whole.find("section TEXT")};
    std::mt19937 random(1);
    for (int i = 0; i < 24; i++) places.push_back(random() % whole.size());
    for (size_t place : places) {
        SCOPED_TRACE(place);
        fs::remove_all(folder);
        fs::create_directory(folder);
        auto damaged = whole;
        // Changes a single bit: the T of TEXT (0x54) becomes a P (0x50).
        damaged[place] ^= 4;
        std::ofstream(folder / "progress.db", std::ios::binary) << damaged;
        Preferences::Open(folder);
        int found = 0;
        for (int number = 0; number < 50; number++) found += Preferences::Has(std::to_string(number));
        // Asks for the keys and not for their values, since a flip inside a record changes its
        // text.
        EXPECT_EQ(found, 50);
        EXPECT_TRUE(Preferences::SetInt("new", 1));
        // Opened once more, because the repair must have left a good file and not just good values
        // in memory.
        Preferences::Open(folder);
        EXPECT_TRUE(Preferences::Has("new"));
        EXPECT_TRUE(Preferences::Has("7"));
    }
}

// The newest values stand in a log until they are carried over.
TEST_F(PreferencesTest, DamageToTheFileOrItsLogCostsLittle) {
    // Plays in a child that leaves without closing, so the log stays beside the file. The pauses
    // give the store time to carry values over while it runs.
    auto play = [&](int saves) {
        ExpectSuccess(Fork([&] {
            Preferences::Open(folder);
            for (int number = 1; number <= saves; number++) {
                Preferences::SetText("/Game.json", Record(number));
                usleep(5000);
            }
            usleep(300'000);
        })); // without an end
    };
    play(100);
    fs::remove(folder / "progress.db-wal");
    Preferences::Open(folder);
    // Without the log, the newest records may be gone, but some earlier one must have reached the
    // file. Which one is left open.
    EXPECT_TRUE(Preferences::Has("/Game.json"));
    Preferences::Open({});

    fs::remove_all(folder);
    fs::create_directory(folder);
    play(1);
    // The opposite case: the file is emptied and the single save has to come back whole from the
    // log.
    fs::resize_file(folder / "progress.db", 0);
    Preferences::Open(folder);
    EXPECT_EQ(Preferences::GetText("/Game.json"), Record(1));
}

TEST_F(PreferencesTest, StartsOnAFullDisk) {
    ExpectSuccess(Fork([&] {
        // A write beyond the limit raises SIGXFSZ, which would end the process. Ignored, it lets
        // the write fail with an error, much as on a full disk.
        signal(SIGXFSZ, SIG_IGN);
        // Just the soft limit is lowered, to 3000 bytes for any one file. Without privileges, a
        // lowered hard limit could not be raised again.
        rlimit usual{}, full{3000, RLIM_INFINITY};
        getrlimit(RLIMIT_FSIZE, &usual);
        setrlimit(RLIMIT_FSIZE, &full);
        Preferences::Open(folder);
        EXPECT_FALSE(Preferences::SetInt("first", 1));
        EXPECT_FALSE(Preferences::AreKept());
        setrlimit(RLIMIT_FSIZE, &usual);
        // The value that waited in memory is saved as soon as there is room, without another Set.
        EXPECT_TRUE(Preferences::AreKept());
        Preferences::Open({});

        setrlimit(RLIMIT_FSIZE, &full);
        Preferences::Open(folder);
        EXPECT_EQ(Preferences::GetInt("first"), 1);
        EXPECT_FALSE(Preferences::SetInt("second", 2));
        setrlimit(RLIMIT_FSIZE, &usual);
        // True means that "second", which was refused before, is on disk as well; the parent
        // checks this below.
        EXPECT_TRUE(Preferences::SetInt("third", 3));
    })); // which ends like a killed game
    Preferences::Open(folder);
    for (auto* key : {"first", "second", "third"}) EXPECT_TRUE(Preferences::Has(key)) << key;
}

TEST_F(PreferencesTest, GoesOnWithAFullDisk) {
    ExpectSuccess(Fork([&] {
        Preferences::Open(folder);
        EXPECT_TRUE(Preferences::SetText("/Game.json", Record(1)));
        signal(SIGXFSZ, SIG_IGN);
        // Large enough for the record of 200,000 bytes that is already stored, too small for
        // another one beside it in the same file.
        rlimit usual{}, full{300'000, RLIM_INFINITY};
        getrlimit(RLIMIT_FSIZE, &usual);
        setrlimit(RLIMIT_FSIZE, &full);
        EXPECT_FALSE(Preferences::SetText("/Game.json", Record(2)));
        // There is no such key, yet the answer is false, because Record(2) is still waiting to be
        // saved.
        EXPECT_FALSE(Preferences::Delete("gone"));
        EXPECT_EQ(Preferences::GetText("/Game.json"), Record(2));
        setrlimit(RLIMIT_FSIZE, &usual);
        EXPECT_TRUE(Preferences::SetInt("next", 1));
    }));
    Preferences::Open(folder);
    EXPECT_EQ(Preferences::GetText("/Game.json"), Record(2));
}

// Whoever began anew would write over it as soon as that is allowed.
TEST_F(PreferencesTest, BeginsNothingBesideAFileThatCannotBeRead) {
    ExpectSuccess(Fork([&] {
        Preferences::Open(folder);
        Preferences::SetInt("kept", 1);
        _exit(0); // without an end, so that there is a log
    }));
    for (auto& locked : {folder / "progress.db", folder / "progress.db-wal", folder}) {
        SCOPED_TRACE(locked);
        // The folder comes first, since its files can't be reached while it is shut. Open to
        // everyone, they leave the one locked place as the only obstacle for the child's other
        // user.
        for (auto& each : {folder, folder / "progress.db", folder / "progress.db-wal"})
            fs::permissions(each, fs::perms(0777));
        fs::permissions(locked, fs::perms(0));
        ExpectSuccess(Fork([&] {
            if (getuid() == 0 && setuid(65534) != 0) _exit(1); // root may read everything
            FileLock lock(folder / "progress.lock", 0ms);      // as the game takes it first
            // The opening has to throw instead of starting with an empty store, and the value is
            // still there once access is back.
            EXPECT_THROW(Preferences::Open(folder), SaveFile::IsUnreadable);
        }));
        fs::permissions(locked, fs::perms(0777));
    }
    Preferences::Open(folder);
    EXPECT_EQ(Preferences::GetInt("kept"), 1);
}

// Its disk was mounted while the game was running, on a place where the folder couldn't be made or was empty.
TEST_F(PreferencesTest, KeepsAFileAsideThatTurnsUpLater) {
    // The game looks at place, while the real save is prepared in disk. Renaming disk to place
    // later stands for the mounting.
    auto place = folder / "disk", disk = folder / "elsewhere";
    for (bool canBeginAnew : {false, true}) {
        SCOPED_TRACE(canBeginAnew);
        fs::remove_all(place);
        Preferences::Open(disk);
        Preferences::SetText("/Game.json", "a year of play");
        Preferences::SetFloat("volume", 0.5f);
        Preferences::Open({});
        // With a plain file in its way the folder can't be made, and values stay in memory.
        // Otherwise place doesn't exist, and the store makes a new folder with a new save.
        if (!canBeginAnew) std::ofstream(place) << "no folder";

        Preferences::Open(place);
        EXPECT_EQ(Preferences::SetText("/Game.json", "a new game"), canBeginAnew);
        fs::rename(place, folder / ("covered " + std::to_string(canBeginAnew)));
        fs::rename(disk, place);
        // This save meets a progress.db that the running game has never opened. The game's own
        // values take that name, and the found file is kept as found-1.db.
        EXPECT_TRUE(Preferences::SetInt("played", 1));
        EXPECT_EQ(Preferences::GetSaveFile().FoundFile(), "found-1.db");
        Preferences::Open(place);
        EXPECT_EQ(Preferences::GetText("/Game.json"), "a new game");
        EXPECT_EQ(Preferences::GetInt("played"), 1);
        // The two saves aren't mixed: a value that only the found file holds doesn't show up in
        // the running game's.
        EXPECT_FALSE(Preferences::Has("volume"));
        Preferences::Open({});

        // Putting the found file back brings the old state back in full, so nothing in it was
        // changed.
        fs::rename(place / "found-1.db", place / "progress.db");
        Preferences::Open(place);
        EXPECT_EQ(Preferences::GetText("/Game.json"), "a year of play");
        EXPECT_EQ(Preferences::GetFloat("volume"), 0.5f);
        Preferences::Open({});
    }
}

TEST_F(PreferencesTest, GoesOnWhenItsDiskComesBack) {
    auto place = folder / "disk", away = folder / "away";
    Preferences::Open(place);
    Preferences::SetText("/Game.json", "before");
    Preferences::SetFloat("volume", 0.5f);
    fs::rename(place, away);
    std::ofstream(place) << "no folder";
    // The path now leads to a plain file, so saving fails although the moved folder still exists
    // elsewhere.
    EXPECT_FALSE(Preferences::SetText("/Game.json", "meanwhile"));
    EXPECT_EQ(Preferences::GetFloat("volume"), 0.5f);
    fs::remove(place);
    fs::rename(away, place);
    EXPECT_TRUE(Preferences::AreKept());
    Preferences::Open(place);
    EXPECT_EQ(Preferences::GetText("/Game.json"), "meanwhile");
    EXPECT_EQ(Preferences::GetFloat("volume"), 0.5f);
    // What came back is the very file the game had been writing, so the waiting values go into it
    // and nothing is put aside.
    EXPECT_FALSE(fs::exists(place / "found-1.db"));
}

TEST_F(PreferencesTest, LocksAlsoWhatOnlyAnotherMayWrite) {
    std::ofstream(folder / "lock") << "";
    // mkdtemp makes a folder that only its owner may enter; the other user has to get in to reach
    // the lock.
    fs::permissions(folder, fs::perms(0755));
    fs::permissions(folder / "lock", fs::perms(0444));
    ExpectSuccess(Fork([&] {
        if (getuid() == 0 && setuid(65534) != 0) _exit(1); // root may write everywhere
        // Both locks are taken in one process and the second still finds the file held, so the
        // lock must count for each opening and not for the process.
        FileLock first(folder / "lock", 0ms), second(folder / "lock", 0ms);
        EXPECT_FALSE(first.IsElsewhere());
        EXPECT_TRUE(second.IsElsewhere());
    }));
}

TEST_F(PreferencesTest, GoesOnWhereItMayOnlyRead) {
    for (bool isFolderToo : {false, true}) {
        SCOPED_TRACE(isFolderToo);
        auto file = folder / "progress.db";
        Preferences::Open(folder);
        Preferences::SetInt("kept", 1);
        Preferences::Open({});
        ExpectSuccess(Fork([&] {
            constexpr uid_t nobody = 65534; // root may write everywhere
            // The order matters: giving files away needs root, so it happens before setuid. As
            // their owner, the child can then change the permissions itself.
            if (getuid() == 0 && (chown(folder.c_str(), nobody, 0) || chown(file.c_str(), nobody, 0) || setuid(nobody)))
                _exit(1);
            fs::permissions(file, fs::perms(0444));
            // In a folder closed to writing, no new file can be made beside the database either.
            if (isFolderToo) fs::permissions(folder, fs::perms(0555));
            Preferences::Open(folder);
            EXPECT_EQ(Preferences::GetInt("kept"), 1);
            EXPECT_FALSE(Preferences::SetInt("kept", 2));
            EXPECT_EQ(Preferences::GetInt("kept"), 2);
            fs::permissions(folder, fs::perms(0755));
            fs::permissions(file, fs::perms(0644));
            // The value 2 was held in memory and is saved once the permissions are back, without
            // another Set.
            EXPECT_TRUE(Preferences::AreKept());
        }));
        Preferences::Open(folder);
        EXPECT_EQ(Preferences::GetInt("kept"), 2);
    }
}

} // namespace
