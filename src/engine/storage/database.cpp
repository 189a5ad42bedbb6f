#include "engine/storage/database.h"

#include <cstring>
#include <unistd.h>

namespace {
// The file's first page follows from this alone, which ReadDamaged counts on: never change it.
const std::string table = "entries(id INTEGER PRIMARY KEY, section TEXT, name TEXT, value, UNIQUE(section, name))",
                  makeTable = "CREATE TABLE IF NOT EXISTS " + table;
} // namespace

bool DatabaseError::IsDamage() const {
    switch (code) {
    case SQLITE_PERM:
    case SQLITE_BUSY:
    case SQLITE_LOCKED:
    case SQLITE_NOMEM:
    case SQLITE_READONLY:
    case SQLITE_IOERR:
    case SQLITE_FULL:
    case SQLITE_CANTOPEN:
    case SQLITE_PROTOCOL:
    case SQLITE_NOLFS: return false;
    default: return true;
    }
}

Database::Database(const std::filesystem::path& file, int patience) : patience(patience), file(file) {
    int result = sqlite3_open_v2(file.c_str(), &handle, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, nullptr);
    try {
        if (result != SQLITE_OK) throw DatabaseError(handle, result);
        // Short waits: the library's own grow so long that others get in first again and again.
        auto wait = [](void* self, int tries) {
            auto& database = *static_cast<Database*>(self);
            auto now = Time::now(); // a short sleep can take long on a busy machine
            if (tries == 0) database.waitingSince = now;
            if (now - database.waitingSince >= std::chrono::milliseconds(database.patience)) return 0;
            usleep(1000);
            return 1;
        };
        sqlite3_busy_handler(handle, wait, this);
        Run("PRAGMA page_size = 4096");
        // The log takes a commit without waiting for the disk; the order in which it is
        // synced when it is carried over keeps the file sound through a power cut.
        Run("PRAGMA journal_mode = WAL");
        Run("PRAGMA synchronous = NORMAL");
        Run("PRAGMA wal_autocheckpoint = 0");
        Run(makeTable.c_str());
        sqlite3_wal_hook(handle, &Database::Committed, this);
    } catch (...) {
        Close();
        throw;
    }
}

Database::Database(const Image& image) : patience(0) {
    int result = sqlite3_open_v2(":memory:", &handle, SQLITE_OPEN_READWRITE, nullptr);
    auto* bytes = static_cast<unsigned char*>(sqlite3_malloc64(image.bytes.size()));
    if (result == SQLITE_OK && bytes) {
        std::memcpy(bytes, image.bytes.data(), image.bytes.size());
        auto size = sqlite3_int64(image.bytes.size());
        result = sqlite3_deserialize(handle, "main", bytes, size, size,
                                     SQLITE_DESERIALIZE_FREEONCLOSE | SQLITE_DESERIALIZE_READONLY);
    }
    if (result == SQLITE_OK && bytes) return;
    DatabaseError error(handle, result);
    Close();
    throw error;
}

bool Database::IsSound() {
    std::string found;
    auto take = [&](sqlite3_stmt* row) { found = TextAt(row, 0); };
    Query("PRAGMA encoding", take); // in another one all keys would be missing
    if (found != "UTF-8") return false;
    Query("PRAGMA integrity_check(1)", take);
    if (found != "ok") return false;
    Query("SELECT group_concat(sql) FROM sqlite_master", take); // a bit there can rename a column
    if (found != "CREATE TABLE " + table) return false;
    // Its own header can forbid to write.
    return sqlite3_db_readonly(handle, "main") != 1 || access(file.c_str(), W_OK) != 0;
}

std::string Database::Bytes() const {
    sqlite3_int64 size = 0;
    std::unique_ptr<unsigned char, decltype(&sqlite3_free)> bytes(sqlite3_serialize(handle, "main", &size, 0),
                                                                  sqlite3_free);
    return bytes ? std::string(reinterpret_cast<char*>(bytes.get()), size_t(size)) : "";
}

// A log that has grown long is carried over into the database beside the game.
int Database::Committed(void* self, sqlite3*, const char*, int pages) {
    constexpr int longLog = 250; // pages of 4 KB: what damage to the log can cost
    auto& database = *static_cast<Database*>(self);
    bool running = database.checkpoint.valid() &&
                   database.checkpoint.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
    if (pages > longLog && !running) database.checkpoint = std::async(std::launch::async, CarryOver, database.file);
    return SQLITE_OK;
}

void Database::CarryOver(std::filesystem::path file) {
    sqlite3* handle = nullptr;
    if (sqlite3_open_v2(file.c_str(), &handle, SQLITE_OPEN_READWRITE, nullptr) == SQLITE_OK) {
        sqlite3_exec(handle, "SELECT 1 FROM sqlite_master", nullptr, nullptr, nullptr); // before it knows of no log
        sqlite3_wal_checkpoint_v2(handle, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
    }
    sqlite3_close(handle);
}

void Database::Close() {
    if (checkpoint.valid()) checkpoint.wait();
    for (auto& [text, statement] : statements) sqlite3_finalize(statement);
    sqlite3_close(handle);
}
