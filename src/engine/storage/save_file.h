// The file that keeps what must outlive the game: values by section and key, in SQLite.
//
// A write that was reported as done survives the end of the process at any instant, and no
// value is ever half written. A power cut never damages the file; it may cost the last
// seconds, except for what was written before a Flush. Several programs may use one file. While
// nothing can be written (full disk, read-only folder, another program that holds the file) what is
// in the file can still be read, and changes are kept in memory and written at the next chance. A
// damaged file is kept aside, and a new one made of all that can be read.
#pragma once

#include <filesystem>
#include <memory>
#include <vector>

#include "engine/storage/stored_values.h"

class Database;

class SaveFile {
public:
    using Value = StoredValue;

    // Without a folder: in memory, for as long as this object lives.
    explicit SaveFile(std::filesystem::path folder = {});
    ~SaveFile();

    std::optional<Value> Read(std::string_view section, std::string_view key);
    std::vector<std::string> Keys(std::string_view section); // sorted

    // These answer whether the change, and any that had to wait, is in the file.
    bool Write(std::string_view section, std::string_view key, Value value);
    bool Delete(std::string_view section, std::string_view key);
    using Changes = std::map<std::string, std::optional<Value>, std::less<>>; // without a value: to be deleted
    bool Write(std::string_view section, Changes changes);                    // all or nothing
    bool DeleteAll(std::string_view section);

    // Waits until everything is on the disk itself: for the moment when the game is paused.
    bool Flush();

    const std::filesystem::path& Folder() const { return folder; }

    // Whether everything is in the file. If not, it tries again.
    bool IsKept() { return WriteWaiting(); }

private:
    void Open();
    std::unique_ptr<Database> OpenSound();
    void Repair(const std::filesystem::path& repaired);
    void UseStandIn();
    void WriteOut(); // what waits, all or nothing
    bool WriteWaiting();
    template <class Call> bool Try(std::string_view action, Call call);
    void Complain(const std::string& problem); // once, until it works again
    int Patience() const;                      // milliseconds, with another program that holds the file

    std::filesystem::path folder, file;
    std::unique_ptr<Database> database;
    StoredValues waiting;   // not in the file yet; without a value: to be deleted
    bool isStandIn = false; // the database is one in memory, with what the file holds
    bool failing = false, isLastChance = false;
};
