/*
 * Keeps values by section and key in an SQLite database that several instances of the game may use
 * at once. A change goes into the map `waiting` first; WriteOut commits all that waits in one
 * transaction and empties the map only afterwards, so reads look there before they ask the
 * database. When damage is found, the rows that can still be read are put into `waiting` too, the
 * old file is set aside, and the next WriteOut fills the new one. When the file can't be opened
 * for another reason, a database in memory takes its place and `unwritable` is set.
 */
#include "engine/storage/store.h"

#include <fcntl.h>
#include <future>
#include <set>
#include <sqlite3.h>
#include <sys/file.h>
#include <unistd.h>
#include <utility>

#include "engine/log.h"

namespace fs = std::filesystem;

namespace {

struct DatabaseError : std::runtime_error {
    // The low byte is the primary result code, so the extended codes count as damage too:
    // SQLITE_CORRUPT_INDEX is 779, and 779 & 0xff is 11, SQLITE_CORRUPT.
    DatabaseError(sqlite3* database, int code) : runtime_error(sqlite3_errmsg(database)), code(code & 0xff) {}
    bool IsDamage() const { return code == SQLITE_CORRUPT || code == SQLITE_NOTADB; }
    int code;
};

// Other instances of the game wait while one looks at a damaged file.
class FolderLock {
public:
    explicit FolderLock(const fs::path& folder) : descriptor(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
        // Blocks until no other instance holds the lock. Closing the descriptor gives it up, so it
        // lasts exactly as long as this object; if the folder can't be opened, there is no lock
        // and no waiting.
        if (descriptor >= 0) flock(descriptor, LOCK_EX);
    }
    ~FolderLock() {
        if (descriptor >= 0) close(descriptor);
    }
    FolderLock(const FolderLock&) = delete;

private:
    int descriptor;
};

// Appends without a separator, which `/` would add: "progress.db" and "-wal" give
// "progress.db-wal", the name under which SQLite looks for the log.
fs::path With(fs::path file, const char* suffix) { return file += suffix; }

} // namespace

// An open database file. Its errors are exceptions.
class Store::Database {
public:
    explicit Database(const fs::path& file) : file(file) {
        int result = sqlite3_open_v2(file.c_str(), &handle, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, nullptr);
        try {
            if (result != SQLITE_OK) throw DatabaseError(handle, result);
            // Short waits: the library's own grow so long that others get in first again and again.
            auto wait = [](void*, int tries) {
                usleep(1000);
                return int(tries < 3000);
            };
            // Must come before the first statement, as switching to the log and creating the table
            // may already meet another instance's lock. After some 3000 sleeps of a millisecond,
            // about three seconds, the statement fails as busy.
            sqlite3_busy_handler(handle, wait, nullptr);
            // The log takes a commit without waiting for the disk; the order in which it is
            // synced when it is carried over keeps the file sound through a power cut.
            Run("PRAGMA journal_mode = WAL");
            Run("PRAGMA synchronous = NORMAL");
            Run("PRAGMA wal_autocheckpoint = 0");
            // `value` has no declared type, so SQLite stores what is bound unchanged: the text "5"
            // doesn't come back as the number 5. WriteOut's ON CONFLICT needs the UNIQUE pair, and
            // Rescue walks along `id`.
            Run("CREATE TABLE IF NOT EXISTS entries"
                "(id INTEGER PRIMARY KEY, section TEXT, name TEXT, value, UNIQUE(section, name))");
            sqlite3_wal_hook(handle, &Database::Committed, this);
        } catch (...) {
            // The destructor doesn't run when a constructor throws, and SQLite usually hands out a
            // handle even when opening fails.
            Close();
            throw;
        }
    }
    ~Database() { Close(); }
    Database(const Database&) = delete;

    // Runs a statement with texts and values bound in order; calls back for each row.
    template <class Row, class... Values> void Query(const char* text, Row row, const Values&... values) {
        // Prepared once and kept under the address of the text, not its content, so the text must
        // be a literal or live as long as this object. A row callback must not run the same text
        // again, as it would get the statement that is still being stepped.
        auto& statement = statements[text];
        if (!statement) Check(sqlite3_prepare_v2(handle, text, -1, &statement, nullptr));
        [[maybe_unused]] int index = 0;
        (Bind(statement, ++index, values), ...);
        int result;
        try {
            while ((result = sqlite3_step(statement)) == SQLITE_ROW) row(statement);
        } catch (...) {
            // A statement that isn't reset would keep its read transaction open and couldn't be
            // bound again.
            sqlite3_reset(statement);
            throw;
        }
        sqlite3_reset(statement);
        // Texts are bound without a copy, so the statement must not keep pointers to the caller's
        // strings after this call.
        sqlite3_clear_bindings(statement);
        if (result != SQLITE_DONE) throw DatabaseError(handle, result);
    }
    template <class... Values> void Run(const char* text, const Values&... values) {
        Query(text, [](sqlite3_stmt*) {}, values...);
    }

    bool IsSound() {
        bool sound = false;
        // Stops at the first problem. A sound file gives the single row "ok"; damage may also show
        // as an exception, which OpenSound handles.
        Query("PRAGMA quick_check(1)", [&](sqlite3_stmt* row) { sound = TextAt(row, 0) == "ok"; });
        return sound;
    }
    bool WasMoved() {
        int moved = 0;
        sqlite3_file_control(handle, "main", SQLITE_FCNTL_HAS_MOVED, &moved);
        return moved;
    }
    // Not through Run, which would throw when no transaction is open; this is called while another
    // error is being handled.
    void RollBack() { sqlite3_exec(handle, "ROLLBACK", nullptr, nullptr, nullptr); } // if there is anything to

    static std::string TextAt(sqlite3_stmt* row, int column) {
        // The length is taken from SQLite, so zero bytes inside a text survive. An empty value may
        // come as a null pointer.
        auto* text = static_cast<const char*>(sqlite3_column_blob(row, column));
        return std::string(text ? text : "", size_t(sqlite3_column_bytes(row, column)));
    }
    static Value ValueAt(sqlite3_stmt* row, int column) {
        switch (sqlite3_column_type(row, column)) {
        case SQLITE_INTEGER: return sqlite3_column_int(row, column);
        // Bind widened the float to a double, which is exact, so narrowing gives back the same
        // float.
        case SQLITE_FLOAT: return float(sqlite3_column_double(row, column));
        default: return TextAt(row, column);
        }
    }

private:
    void Check(int result) {
        if (result != SQLITE_OK) throw DatabaseError(handle, result);
    }
    void Bind(sqlite3_stmt* statement, int index, std::string_view text) {
        // SQLite would bind a null pointer as NULL, which equals nothing in a WHERE; an empty
        // string_view may have one, so it becomes an empty text.
        Check(sqlite3_bind_text64(statement, index, text.data() ? text.data() : "", text.size(), SQLITE_STATIC,
                                  SQLITE_UTF8));
    }
    // Without this overload a std::string would fit string_view and Value equally well, and the
    // call would be ambiguous.
    void Bind(sqlite3_stmt* statement, int index, const std::string& text) {
        Bind(statement, index, std::string_view(text));
    }
    void Bind(sqlite3_stmt* statement, int index, sqlite3_int64 number) {
        Check(sqlite3_bind_int64(statement, index, number));
    }
    void Bind(sqlite3_stmt* statement, int index, const Value& value) {
        if (auto* text = std::get_if<std::string>(&value)) return Bind(statement, index, *text);
        if (auto* whole = std::get_if<int>(&value)) return Bind(statement, index, sqlite3_int64(*whole));
        Check(sqlite3_bind_double(statement, index, double(std::get<float>(value))));
    }

    // A log that has grown long is carried over into the database beside the game.
    static int Committed(void* self, sqlite3*, const char*, int pages) {
        constexpr int longLog = 4000; // pages of 4 KB
        auto& database = *static_cast<Database*>(self);
        // Replacing the future of an unfinished std::async task would block the commit until that
        // task ends, so a new one starts only when the last is done. If the log is still long
        // then, a later commit starts the next.
        bool running = database.checkpoint.valid() &&
                       database.checkpoint.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
        if (pages > longLog && !running) database.checkpoint = std::async(std::launch::async, CarryOver, database.file);
        return SQLITE_OK;
    }
    static void CarryOver(fs::path file) {
        sqlite3* handle = nullptr;
        // Uses a connection of its own, as this runs on another thread. PASSIVE waits for no
        // reader or writer and carries over what it can.
        if (sqlite3_open_v2(file.c_str(), &handle, SQLITE_OPEN_READWRITE, nullptr) == SQLITE_OK)
            sqlite3_wal_checkpoint_v2(handle, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
        sqlite3_close(handle);
    }

    void Close() {
        // The order matters: the other thread must be done with the file before it may be renamed,
        // and sqlite3_close refuses a connection that still has statements.
        if (checkpoint.valid()) checkpoint.wait();
        for (auto& [text, statement] : statements) sqlite3_finalize(statement);
        sqlite3_close(handle);
    }

    fs::path file;
    sqlite3* handle = nullptr;
    std::map<const char*, sqlite3_stmt*> statements;
    std::future<void> checkpoint;
};

Store::Store(fs::path newFolder) : folder(std::move(newFolder)), file(folder / "progress.db") {
    if (folder.empty()) database = std::make_unique<Database>(":memory:");
    else Open();
}

Store::~Store() { WriteWaiting(); }

void Store::Open() {
    database.reset();
    std::error_code ignored; // what matters is whether the file can be opened
    fs::create_directories(folder, ignored);
    try {
        OpenSound();
    } catch (const DatabaseError& error) {
        Log::Error("progress cannot be kept in " + folder.string() + ": " + error.what());
        unwritable = true;
        database = std::make_unique<Database>(":memory:");
        // Puts what can be read into `waiting`, from where WriteOut below moves it into the memory
        // database. Reads then work as usual, while WriteWaiting answers false because of
        // `unwritable`.
        RescueFromCopy();
    }
    try {
        WriteOut();
    } catch (const DatabaseError&) {
        database->RollBack(); // what was rescued waits for the next chance
    }
}

void Store::OpenSound() {
    // False means damage, with `database` left empty. Other errors, such as a file that stays
    // locked, go on to Open, so that a file that is merely busy is never set aside.
    auto open = [&] {
        try {
            database = std::make_unique<Database>(file);
            if (database->IsSound()) return true;
        } catch (const DatabaseError& error) {
            if (!error.IsDamage()) throw;
        }
        database.reset();
        return false;
    };
    if (open()) return;
    FolderLock lock(folder);
    if (open()) return; // another instance was faster

    int rescued = Rescue(file); // before anything changes, in case the game is killed meanwhile
    fs::path aside;
    // Takes the first free number: with damaged-1.db and damaged-2.db there, it stops at
    // damaged-3.db.
    for (int number = 1; fs::exists(aside = folder / ("damaged-" + std::to_string(number) + ".db")); number++);
    std::error_code ignored; // there need not be all of them
    for (auto* suffix : {"", "-wal", "-shm"}) fs::rename(With(file, suffix), With(aside, suffix), ignored);
    Log::Error("the saved data was damaged; " + std::to_string(rescued) +
               " values could still be read, the damaged file is kept as " + aside.string());
    // The lock is still held here, so an instance that waited for it finds this file at its second
    // try.
    database = std::make_unique<Database>(file);
}

// A file that can be read but not written still gives the player's progress.
void Store::RescueFromCopy() {
    std::error_code ignored; // there need not be anything to copy
    auto name = (fs::temp_directory_path(ignored) / "progress-XXXXXX").string();
    // mkdtemp replaces the X's within `name` itself, so from here on it is the real folder.
    if (!mkdtemp(name.data())) return;
    fs::path copy = fs::path(name) / "copy";
    // Opening a Database writes to it, hence the copy. The log comes along because it may hold the
    // latest commits; SQLite rebuilds the "-shm" file from it.
    for (auto* suffix : {"", "-wal"}) fs::copy_file(With(file, suffix), With(copy, suffix), ignored);
    if (fs::exists(copy, ignored)) Rescue(copy);
    fs::remove_all(name, ignored);
}

// Row by row, so that damage in one place costs only what stood there.
int Store::Rescue(const fs::path& from) {
    constexpr int longestGap = 10000; // of rows in a row that cannot be read
    int rescued = 0;
    try {
        Database source(from);
        sqlite3_int64 next = 0;
        // After a row, `next` goes on behind its id; after a failure it moves by one. If ids 3 to
        // 6 can't be read, four queries fail, `gap` reaches 4, and the row with id 7 sets it back
        // to 0.
        for (int gap = 0; gap < longestGap; next++) {
            bool found = false;
            try {
                source.Query(
                    "SELECT id, section, name, value FROM entries WHERE id >= ? ORDER BY id LIMIT 1",
                    [&](sqlite3_stmt* row) {
                        next = sqlite3_column_int64(row, 0);
                        // emplace leaves an existing entry alone, so a change or deletion that was
                        // already waiting wins over the older value from the file.
                        waiting.emplace(Place{Database::TextAt(row, 1), Database::TextAt(row, 2)},
                                        Database::ValueAt(row, 3));
                        found = true;
                    },
                    next);
                if (!found) break;
                gap = 0;
                rescued++;
            } catch (const DatabaseError&) {
                gap++;
            }
        }
    } catch (const DatabaseError& error) {
        Log::Warning(from.string() + " cannot be read: " + error.what());
    }
    return rescued;
}

// What fails because the file is damaged is tried once more after the repair.
template <class Call> bool Store::Try(std::string_view action, Call call) {
    for (bool repaired = false;; repaired = true) {
        try {
            call();
            return true;
        } catch (const DatabaseError& error) {
            // Otherwise the transaction would stay open, and the next BEGIN would fail.
            database->RollBack();
            if (!error.IsDamage() || repaired) {
                if (!std::exchange(failing, true))
                    Log::Error("saved data cannot be " + std::string(action) + ": " + error.what());
                return false;
            }
        }
        // Replaces `database`, so `call` must reach it through the member each time and must bear
        // being run twice.
        Open();
    }
}

std::optional<Store::Value> Store::Read(std::string_view section, std::string_view key) {
    std::optional<Value> value;
    Try("read", [&] {
        if (!waiting.empty())
            if (auto found = waiting.find({std::string(section), std::string(key)}); found != waiting.end()) {
                // Empty for a waiting deletion, which hides the row that is still in the file.
                value = found->second;
                return;
            }
        database->Query(
            "SELECT value FROM entries WHERE section = ? AND name = ?",
            [&](sqlite3_stmt* row) { value = Database::ValueAt(row, 0); }, section, key);
    });
    return value;
}

std::vector<std::string> Store::Keys(std::string_view section) {
    std::set<std::string> keys;
    Try("read", [&] {
        database->Query(
            "SELECT name FROM entries WHERE section = ?",
            [&](sqlite3_stmt* row) { keys.insert(Database::TextAt(row, 0)); }, section);
    });
    // Stands after Try because a repair in there may have added rescued entries to `waiting`.
    for (auto& [place, value] : waiting) {
        if (place.first != section) continue;
        if (value) keys.insert(place.second);
        else keys.erase(place.second);
    }
    return {keys.begin(), keys.end()};
}

bool Store::Write(std::string_view section, std::string_view key, Value value) {
    waiting[{std::string(section), std::string(key)}] = std::move(value);
    return WriteWaiting();
}

bool Store::Delete(std::string_view section, std::string_view key) {
    // An empty value instead of no entry, since the row in the file has yet to be deleted.
    waiting[{std::string(section), std::string(key)}] = std::nullopt;
    return WriteWaiting();
}

bool Store::DeleteAll(std::string_view section) {
    for (auto& key : Keys(section)) waiting[{std::string(section), key}] = std::nullopt;
    return WriteWaiting();
}

void Store::WriteOut() {
    if (waiting.empty()) return;
    // Takes the write lock at once, so waiting for another instance happens here and not halfway
    // through.
    database->Run("BEGIN IMMEDIATE");
    for (auto& [place, value] : waiting) {
        if (value)
            database->Run("INSERT INTO entries (section, name, value) VALUES (?, ?, ?) "
                          "ON CONFLICT (section, name) DO UPDATE SET value = excluded.value",
                          place.first, place.second, *value);
        else database->Run("DELETE FROM entries WHERE section = ? AND name = ?", place.first, place.second);
    }
    database->Run("COMMIT");
    // Reached only after the commit; if anything throws before, all changes stay for the next
    // attempt.
    waiting.clear();
}

bool Store::WriteWaiting() {
    if (waiting.empty()) return !unwritable;
    // By an instance that found it damaged, or the player has cleared the folder.
    if (database->WasMoved()) Open();
    if (!Try("written", [&] { WriteOut(); })) return false;
    if (std::exchange(failing, false)) Log::Info("saved data can be written again");
    return !unwritable;
}

bool Store::Flush() {
    if (!WriteWaiting()) return false;
    bool synced = false;
    Try("written", [&] {
        // Commits alone don't wait for the disk; this syncs the log and carries it over. The first
        // column is 1 if another connection kept it from finishing, and then the answer is false
        // although the changes are committed.
        database->Query("PRAGMA wal_checkpoint(FULL)",
                        [&](sqlite3_stmt* row) { synced = !sqlite3_column_int(row, 0); });
    });
    return synced;
}
