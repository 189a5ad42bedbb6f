// The SaveFile's wrapper around an SQLite connection, to a file or in memory.
#pragma once

#include <chrono>
#include <filesystem>
#include <future>
#include <sqlite3.h>
#include <stdexcept>

#include "engine/storage/stored_values.h"

struct DatabaseError : std::runtime_error {
    DatabaseError(sqlite3* database, int code) : runtime_error(sqlite3_errmsg(database)), code(code & 0xff) {}
    // Or else the surroundings are at fault: a full disk, no right to write, another instance.
    bool IsDamage() const;
    bool IsOfOthers() const { return code == SQLITE_BUSY || code == SQLITE_LOCKED || code == SQLITE_PROTOCOL; }
    int code;
};

// Its errors are exceptions.
class Database {
public:
    explicit Database(const std::filesystem::path& file, int patience = usualPatience);
    struct Image {
        const std::string& bytes; // of a file
    };
    explicit Database(const Image& image); // in memory, only to be read
    ~Database() { Close(); }
    Database(const Database&) = delete;

    static constexpr int usualPatience = 500, lastPatience = 3000;
    int patience; // milliseconds to wait for another program that holds the file

    // Runs a statement with texts and values bound in order; calls back for each row.
    template <class Row, class... Values> void Query(const char* text, Row row, const Values&... values) {
        auto& statement = statements[text];
        if (!statement) Check(sqlite3_prepare_v2(handle, text, -1, &statement, nullptr));
        [[maybe_unused]] int index = 0;
        (Bind(statement, ++index, values), ...);
        int result;
        try {
            while ((result = sqlite3_step(statement)) == SQLITE_ROW) row(statement);
        } catch (...) {
            sqlite3_reset(statement);
            throw;
        }
        sqlite3_reset(statement);
        sqlite3_clear_bindings(statement);
        if (result != SQLITE_DONE) throw DatabaseError(handle, result);
    }
    template <class... Values> void Run(const char* text, const Values&... values) {
        Query(text, [](sqlite3_stmt*) {}, values...);
    }

    bool IsSound(); // and can be written, unless the surroundings forbid it
    bool WasMoved() {
        int moved = 0;
        sqlite3_file_control(handle, "main", SQLITE_FCNTL_HAS_MOVED, &moved);
        return moved;
    }
    void RollBack() { sqlite3_exec(handle, "ROLLBACK", nullptr, nullptr, nullptr); } // if there is anything to

    std::string Bytes() const; // of the whole file

    static std::string TextAt(sqlite3_stmt* row, int column) {
        auto* text = static_cast<const char*>(sqlite3_column_blob(row, column));
        return std::string(text ? text : "", size_t(sqlite3_column_bytes(row, column)));
    }
    static StoredValue ValueAt(sqlite3_stmt* row, int column) {
        switch (sqlite3_column_type(row, column)) {
        case SQLITE_INTEGER: return sqlite3_column_int(row, column);
        case SQLITE_FLOAT: return float(sqlite3_column_double(row, column));
        default: return TextAt(row, column);
        }
    }

private:
    using Time = std::chrono::steady_clock;

    void Check(int result) {
        if (result != SQLITE_OK) throw DatabaseError(handle, result);
    }
    void Bind(sqlite3_stmt* statement, int index, std::string_view text) {
        Check(sqlite3_bind_text64(statement, index, text.data() ? text.data() : "", text.size(), SQLITE_STATIC,
                                  SQLITE_UTF8));
    }
    void Bind(sqlite3_stmt* statement, int index, const std::string& text) {
        Bind(statement, index, std::string_view(text));
    }
    void Bind(sqlite3_stmt* statement, int index, sqlite3_int64 number) {
        Check(sqlite3_bind_int64(statement, index, number));
    }
    void Bind(sqlite3_stmt* statement, int index, const StoredValue& value) {
        if (auto* text = std::get_if<std::string>(&value)) return Bind(statement, index, *text);
        if (auto* whole = std::get_if<int>(&value)) return Bind(statement, index, sqlite3_int64(*whole));
        Check(sqlite3_bind_double(statement, index, double(std::get<float>(value))));
    }

    static int Committed(void* self, sqlite3*, const char*, int pages);
    static void CarryOver(std::filesystem::path file);
    void Close();

    std::filesystem::path file;
    sqlite3* handle = nullptr;
    Time::time_point waitingSince;
    std::map<const char*, sqlite3_stmt*> statements;
    std::future<void> checkpoint;
};
