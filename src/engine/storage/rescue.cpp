#include "engine/storage/rescue.h"

#include <cstring>
#include <fstream>

#include "engine/log.h"
#include "engine/storage/database.h"

namespace {

constexpr size_t page = 4096;

// Empty where there is no file. One that is there must be read to its end.
std::string ReadBytes(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    std::error_code ignored; // where nobody may look there may be one
    if (!in && std::filesystem::status(file, ignored).type() == std::filesystem::file_type::not_found) return {};
    if (!in) throw std::runtime_error(file.string() + " can't be opened");
    return {std::istreambuf_iterator<char>(in), {}};
}

uint32_t NumberAt(const std::string& bytes, size_t place) {
    uint32_t number = 0;
    for (size_t i = 0; i < 4; i++) number = number << 8 | uint8_t(bytes[place + i]);
    return number;
}

// Lays the log over the file, as far as its transactions are whole. It has a header of 32 bytes, then
// pages behind 24 bytes each: number, size of the file after a commit, two marks of this log, two sums.
void TakeOverLog(const std::string& log, std::string& bytes) {
    constexpr size_t header = 32, frameHeader = 24;
    if (log.size() < header || (NumberAt(log, 0) & ~1u) != 0x377F0682 || NumberAt(log, 8) != page) return;
    bool bigEnds = NumberAt(log, 0) & 1;
    uint32_t sums[2] = {0, 0};
    auto add = [&](size_t from, size_t length) {
        for (size_t at = from; at < from + length; at += 8)
            for (int i : {0, 1}) {
                auto word = NumberAt(log, at + size_t(i) * 4);
                sums[i] += (bigEnds ? word : __builtin_bswap32(word)) + sums[1 - i];
            }
    };
    auto fits = [&](size_t place) { return NumberAt(log, place) == sums[0] && NumberAt(log, place + 4) == sums[1]; };
    add(0, 24);
    if (!fits(24)) return;
    std::map<uint32_t, size_t> changed; // pages of the transaction, and where they stand
    for (size_t at = header; at + frameHeader + page <= log.size(); at += frameHeader + page) {
        add(at, 8);
        add(at + frameHeader, page);
        if (log.compare(at + 8, 8, log, 16, 8) != 0 || !fits(at + 16)) return;
        changed[NumberAt(log, at)] = at + frameHeader;
        auto size = NumberAt(log, at + 4);
        if (!size) continue;
        bytes.resize(size_t(size) * page);
        for (auto [number, place] : changed)
            if (number >= 1 && number <= size) bytes.replace((number - 1) * page, page, log, place, page);
        changed.clear();
    }
}

// What is wrong in the first page, with its header and the plan of the tables, doesn't matter: it is the same in
// every file.
void MendStart(std::string& bytes) {
    bytes.resize(bytes.size() / page * page);
    auto start = Database(":memory:").Bytes().substr(0, page);
    for (size_t i = 0; i < 4; i++) start[28 + i] = char(bytes.size() / page >> (24 - 8 * i));
    bytes.replace(0, page, start);
}

using Row = sqlite3_stmt*;

// Calls back for each row that can be read, from both ends, so that damage in one place costs only what stood there.
template <class Take> void ForEachRow(Database& database, Take take) {
    constexpr int longestGap = 10000; // of numbers in a row that can't be read
    for (int step : {1, -1}) {
        auto* next =
            step > 0
                ? "SELECT id, section, name, value FROM entries NOT INDEXED WHERE id >= ? ORDER BY id LIMIT 1"
                : "SELECT id, section, name, value FROM entries NOT INDEXED WHERE id <= ? ORDER BY id DESC LIMIT 1";
        sqlite3_int64 wanted = step > 0 ? 0 : INT32_MAX;
        bool more = true;
        for (int gap = 0; more && gap < longestGap; wanted += step) {
            more = false;
            try {
                auto read = [&](Row row) {
                    auto id = sqlite3_column_int64(row, 0);
                    if ((id - wanted) * step < 0) throw std::out_of_range("the rows lead back");
                    take(id, row);
                    wanted = id;
                    more = true;
                };
                database.Query(next, read, wanted);
                gap = 0;
            } catch (const std::exception&) {
                more = true;
                gap++;
            }
        }
    }
}

} // namespace

StoredValues ReadDamaged(const std::filesystem::path& file) {
    StoredValues found;
    auto bytes = ReadBytes(file), log = ReadBytes(std::filesystem::path(file) += "-wal");
    try {
        TakeOverLog(log, bytes);
        if (bytes.size() < 2 * page) return found;
        MendStart(bytes);
        Database database(Database::Image{bytes});
        std::map<sqlite3_int64, StoredValue> values;
        ForEachRow(database, [&](sqlite3_int64 id, Row row) {
            auto value = Database::ValueAt(row, 3);
            values[id] = value;
            found.emplace(std::pair(Database::TextAt(row, 1), Database::TextAt(row, 2)), std::move(value));
        });
        // The index tells each key a second time. A value whose keys differ is kept under both.
        database.Query("SELECT section, name, id FROM entries INDEXED BY sqlite_autoindex_entries_1", [&](Row row) {
            auto value = values.find(sqlite3_column_int64(row, 2));
            if (value != values.end())
                found.emplace(std::pair(Database::TextAt(row, 0), Database::TextAt(row, 1)), value->second);
        });
    } catch (const std::exception& error) {
        Log::Warning(file.string() + " cannot be read whole: " + error.what());
    }
    return found;
}
