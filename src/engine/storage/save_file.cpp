#include "engine/storage/save_file.h"

#include <cerrno>
#include <fcntl.h>
#include <set>
#include <unistd.h>

#include "engine/log.h"
#include "engine/storage/database.h"
#include "engine/storage/file_lock.h"
#include "engine/storage/rescue.h"

namespace fs = std::filesystem;

namespace {

fs::path With(fs::path file, const char* suffix) { return file += suffix; }

void Write(Database& database, const StoredValues& entries) {
    database.Run("BEGIN IMMEDIATE");
    for (auto& [place, value] : entries) {
        if (value)
            database.Run("INSERT INTO entries (section, name, value) VALUES (?, ?, ?) "
                         "ON CONFLICT (section, name) DO UPDATE SET value = excluded.value",
                         place.first, place.second, *value);
        else database.Run("DELETE FROM entries WHERE section = ? AND name = ?", place.first, place.second);
    }
    database.Run("COMMIT");
}

StoredValues ReadAll(Database& database) {
    StoredValues values;
    auto take = [&](sqlite3_stmt* row) {
        values[{Database::TextAt(row, 0), Database::TextAt(row, 1)}] = Database::ValueAt(row, 2);
    };
    database.Query("SELECT section, name, value FROM entries", take);
    return values;
}

size_t MarkOf(const StoredValues::value_type& entry) {
    auto& [place, value] = entry;
    return std::hash<std::string>()(place.first + '\n' + place.second) * 31 + std::hash<StoredValue>()(*value);
}

// Under a second name. Where a disk knows no such thing it is copied, whole and for good, before the first one goes.
void KeepAs(const fs::path& file, const fs::path& name) {
    std::error_code impossible;
    fs::create_hard_link(file, name, impossible);
    if (!impossible) return;
    auto copy = With(name, ".new");
    fs::remove(copy);
    fs::copy_file(file, copy);
    int descriptor = open(copy.c_str(), O_RDONLY | O_CLOEXEC);
    fsync(descriptor);
    close(descriptor);
    fs::rename(copy, name);
}

} // namespace

SaveFile::SaveFile(fs::path newFolder) : folder(std::move(newFolder)), file(folder / "progress.db") {
    if (folder.empty()) database = std::make_unique<Database>(":memory:");
    else if (!Open()) throw IsUnreadable(file.string()); // whoever began anew would lose what is there
}

SaveFile::~SaveFile() {
    isLastChance = true;
    WriteWaiting();
}

bool SaveFile::Open() {
    std::error_code ignored; // what matters is whether the file can be opened
    fs::create_directories(folder, ignored);
    try {
        auto opened = OpenSound();
        if (isStandIn && !isShared && !IsKnown(ReadAll(*opened))) {
            opened.reset();
            auto played = waiting;
            played.merge(ReadAll(*database));
            foundFile = Replace(played, "found");
            Log::Error("another file with saved data has turned up; it is kept as " + foundFile);
            opened = OpenSound();
        }
        Know(ReadAll(*opened));
        database = std::move(opened);
        isStandIn = false;
    } catch (const std::runtime_error& error) { // of the database or of the file system
        Complain("progress cannot be kept in " + folder.string() + ": " + error.what());
        if (isStandIn) return true;
        auto* ofDatabase = dynamic_cast<const DatabaseError*>(&error);
        isShared = ofDatabase && ofDatabase->IsOfOthers();
        return UseStandIn();
    }
    try {
        WriteOut();
    } catch (const DatabaseError&) {
        database->RollBack(); // it waits for the next chance
    }
    return true;
}

// What is known of a file that was moved away goes on: the one that is there now may be another.
void SaveFile::Reopen() {
    StoredValues held;
    bool wasMoved = database->WasMoved();
    try {
        if (wasMoved) held = ReadAll(*database);
    } catch (const DatabaseError&) {} // its disk is gone
    database.reset();
    isStandIn = isShared = false;
    if (wasMoved) UseStandIn(held);
    Open();
}

// The library would throw away a log that it finds beside an empty file.
static bool IsLostBesideItsLog(const fs::path& file) {
    std::error_code missing;
    auto size = [&](const fs::path& each) { return fs::exists(each, missing) ? fs::file_size(each, missing) : 0; };
    return size(file) == 0 && size(With(file, "-wal")) > 0;
}

// Without it the library would open the file for reading alone, until the game ends, and make a log that nobody may
// write.
static void ExpectRightToWrite(const fs::path& file) {
    for (auto* suffix : {"", "-wal", "-shm"})
        if (auto each = With(file, suffix); access(each.c_str(), W_OK) != 0 && errno != ENOENT)
            throw std::runtime_error(each.string() + " may not be written");
}

// While the file can't be used, what it holds is read from memory; what changes waits.
bool SaveFile::UseStandIn() {
    try {
        UseStandIn(ReadDamaged(file));
        return true;
    } catch (const std::runtime_error&) {
        UseStandIn({});
        return false;
    }
}
void SaveFile::UseStandIn(const StoredValues& values) {
    database = std::make_unique<Database>(":memory:");
    isStandIn = true;
    ::Write(*database, values);
    Know(values);
}

void SaveFile::Know(const StoredValues& values) {
    for (auto& entry : values)
        if (entry.second) known.insert(MarkOf(entry));
}
bool SaveFile::IsKnown(const StoredValues& values) const {
    return std::ranges::all_of(values, [&](auto& entry) { return known.contains(MarkOf(entry)); });
}

std::unique_ptr<Database> SaveFile::OpenSound() {
    auto open = [&]() -> std::unique_ptr<Database> {
        try {
            ExpectRightToWrite(file);
            if (IsLostBesideItsLog(file)) return nullptr;
            auto opened = std::make_unique<Database>(file, Patience());
            if (opened->IsSound()) return opened;
        } catch (const DatabaseError& error) {
            if (!error.IsDamage()) throw;
        }
        return nullptr;
    };
    fs::path repaired = folder / "repaired.db";
    if (!fs::exists(repaired))
        if (auto opened = open()) return opened;
    FileLock lock(folder); // others wait while one looks at a damaged file
    if (!fs::exists(repaired)) {
        if (auto opened = open()) return opened; // another instance was faster
        auto rescued = ReadDamaged(file);
        damagedFile = Replace(rescued, "damaged");
        Log::Error("the saved data was damaged; " + std::to_string(rescued.size()) +
                   " values could still be read, the damaged file is kept as " + damagedFile);
    }
    // The old file's log doesn't belong to the new one. When the game is killed here, it goes on at the next start.
    for (auto* suffix : {"-wal", "-shm"}) fs::remove(With(file, suffix));
    fs::rename(repaired, file);
    return std::make_unique<Database>(file, Patience());
}

// Makes a new file of these values, which OpenSound takes up, and keeps the old one beside it. Answers its new name.
std::string SaveFile::Replace(const StoredValues& values, const std::string& nameOfOld) {
    auto replacement = folder / "repaired.db", unfinished = With(replacement, ".new");
    for (auto* suffix : {"", "-wal", "-shm"}) fs::remove(With(unfinished, suffix));
    {
        Database made(unfinished);
        ::Write(made, values);
        made.Run("PRAGMA wal_checkpoint(TRUNCATE)");
    }
    fs::path aside;
    for (int number = 1; fs::exists(aside = folder / (nameOfOld + "-" + std::to_string(number) + ".db")); number++);
    for (auto* suffix : {"-wal", ""}) // there need not be both
        if (fs::exists(With(file, suffix))) KeepAs(With(file, suffix), With(aside, suffix));
    fs::rename(unfinished, replacement);
    return aside.filename().string();
}

// What fails because the file is damaged is tried once more after the repair.
template <class Call> bool SaveFile::Try(std::string_view action, Call call) {
    for (bool repaired = false;; repaired = true) {
        database->patience = Patience();
        try {
            call();
            return true;
        } catch (const DatabaseError& error) {
            database->RollBack();
            if (!error.IsDamage() || repaired) {
                Complain("saved data cannot be " + std::string(action) + ": " + error.what());
                return false;
            }
        }
        Reopen();
    }
}

std::optional<SaveFile::Value> SaveFile::Read(std::string_view section, std::string_view key) {
    std::optional<Value> value;
    Try("read", [&] {
        if (!waiting.empty())
            if (auto found = waiting.find({std::string(section), std::string(key)}); found != waiting.end()) {
                value = found->second;
                return;
            }
        database->Query(
            "SELECT value FROM entries WHERE section = ? AND name = ?",
            [&](sqlite3_stmt* row) { value = Database::ValueAt(row, 0); }, section, key);
    });
    return value;
}

std::vector<std::string> SaveFile::Keys(std::string_view section) {
    std::set<std::string> keys;
    Try("read", [&] {
        database->Query(
            "SELECT name FROM entries WHERE section = ?",
            [&](sqlite3_stmt* row) { keys.insert(Database::TextAt(row, 0)); }, section);
    });
    for (auto& [place, value] : waiting) {
        if (place.first != section) continue;
        if (value) keys.insert(place.second);
        else keys.erase(place.second);
    }
    return {keys.begin(), keys.end()};
}

bool SaveFile::Write(std::string_view section, std::string_view key, Value value) {
    waiting[{std::string(section), std::string(key)}] = std::move(value);
    return WriteWaiting();
}

bool SaveFile::Delete(std::string_view section, std::string_view key) {
    waiting[{std::string(section), std::string(key)}] = std::nullopt;
    return WriteWaiting();
}

bool SaveFile::Write(std::string_view section, Changes changes) {
    for (auto& [key, value] : changes) waiting[{std::string(section), key}] = std::move(value);
    return WriteWaiting();
}

bool SaveFile::DeleteAll(std::string_view section) {
    for (auto& key : Keys(section)) waiting[{std::string(section), key}] = std::nullopt;
    return WriteWaiting();
}

void SaveFile::WriteOut() {
    if (waiting.empty()) return;
    Know(waiting);
    ::Write(*database, waiting);
    waiting.clear();
}

bool SaveFile::WriteWaiting() {
    if (isStandIn) Open(); // perhaps there is room again
    if (isStandIn) return false;
    if (waiting.empty()) return true;
    // By an instance that found it damaged, or the player has cleared the folder, or a disk was mounted there.
    if (database->WasMoved()) Reopen();
    if (isStandIn || !Try("written", [&] { WriteOut(); })) return false;
    if (std::exchange(failing, false)) Log::Info("saved data can be written again");
    return true;
}

void SaveFile::Complain(const std::string& problem) {
    if (!std::exchange(failing, true)) Log::Error(problem);
}

// What can't be written waits in memory, so that the player needn't.
int SaveFile::Patience() const {
    if (isLastChance) return Database::lastPatience;
    return failing ? 0 : Database::usualPatience;
}

bool SaveFile::Flush() {
    isLastChance = true;
    bool synced = false;
    if (WriteWaiting())
        Try("written", [&] {
            database->Query("PRAGMA wal_checkpoint(FULL)",
                            [&](sqlite3_stmt* row) { synced = !sqlite3_column_int(row, 0); });
        });
    isLastChance = false;
    return synced;
}
