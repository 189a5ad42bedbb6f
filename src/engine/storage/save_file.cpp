#include "engine/storage/save_file.h"

#include <set>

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

} // namespace

SaveFile::SaveFile(fs::path newFolder) : folder(std::move(newFolder)), file(folder / "progress.db") {
    if (folder.empty()) database = std::make_unique<Database>(":memory:");
    else Open();
}

SaveFile::~SaveFile() {
    isLastChance = true;
    WriteWaiting();
}

void SaveFile::Open() {
    std::error_code ignored; // what matters is whether the file can be opened
    fs::create_directories(folder, ignored);
    try {
        if (!isStandIn) database.reset();
        database = OpenSound();
        isStandIn = false;
    } catch (const std::runtime_error& error) { // of the database or of the file system
        Complain("progress cannot be kept in " + folder.string() + ": " + error.what());
        if (!isStandIn) UseStandIn();
        return;
    }
    try {
        WriteOut();
    } catch (const DatabaseError&) {
        database->RollBack(); // it waits for the next chance
    }
}

// The library would throw away a log that it finds beside an empty file.
static bool IsLostBesideItsLog(const fs::path& file) {
    std::error_code missing;
    auto size = [&](const fs::path& each) { return fs::exists(each, missing) ? fs::file_size(each, missing) : 0; };
    return size(file) == 0 && size(With(file, "-wal")) > 0;
}

// While the file can't be used, what it holds is read from memory; what changes waits.
void SaveFile::UseStandIn() {
    database = std::make_unique<Database>(":memory:");
    isStandIn = true;
    ::Write(*database, ReadDamaged(file));
}

std::unique_ptr<Database> SaveFile::OpenSound() {
    auto open = [&]() -> std::unique_ptr<Database> {
        try {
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
        Repair(repaired);
    }
    // The damaged file's log doesn't belong to the new one. When the game is killed here, it goes on at the next start.
    for (auto* suffix : {"-wal", "-shm"}) fs::remove(With(file, suffix));
    fs::rename(repaired, file);
    return std::make_unique<Database>(file, Patience());
}

// Makes a new file of what can be read, and keeps the damaged one beside it.
void SaveFile::Repair(const fs::path& repaired) {
    auto rescued = ReadDamaged(file);
    auto unfinished = With(repaired, ".new");
    for (auto* suffix : {"", "-wal", "-shm"}) fs::remove(With(unfinished, suffix));
    {
        Database made(unfinished);
        ::Write(made, rescued);
        made.Run("PRAGMA wal_checkpoint(TRUNCATE)");
    }
    fs::path aside;
    for (int number = 1; fs::exists(aside = folder / ("damaged-" + std::to_string(number) + ".db")); number++);
    std::error_code ignored; // there need not be all of them
    for (auto* suffix : {"", "-wal"}) fs::create_hard_link(With(file, suffix), With(aside, suffix), ignored);
    Log::Error("the saved data was damaged; " + std::to_string(rescued.size()) +
               " values could still be read, the damaged file is kept as " + aside.string());
    fs::rename(unfinished, repaired);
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
        Open();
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
    ::Write(*database, waiting);
    waiting.clear();
}

bool SaveFile::WriteWaiting() {
    if (isStandIn) Open(); // perhaps there is room again
    if (isStandIn) return false;
    if (waiting.empty()) return true;
    // By an instance that found it damaged, or the player has cleared the folder.
    if (database->WasMoved()) Open();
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
