// The file that keeps what must outlive the game: values by section and key, in SQLite.
//
// A write that was reported as done survives the end of the process at any instant, and no
// value is ever half written. A power cut never damages the file; it may cost the last
// seconds, except for what was written before a Flush. Several programs may use one file. While
// nothing can be written (full disk, read-only folder, another program that holds the file) what is
// in the file can still be read, and changes are kept in memory and written at the next chance. A
// damaged file is kept aside, and a new one made of all that can be read. So is a file that turns up
// later, say with its disk: nothing is ever written over what wasn't read.
#pragma once

#include <filesystem>
#include <memory>
#include <stdexcept>
#include <unordered_set>
#include <vector>

#include "engine/storage/stored_values.h"

class Database;

class SaveFile {
public:
    using Value = StoredValue;

    // The file is there, and the system doesn't let it be read.
    struct IsUnreadable : std::runtime_error {
        using runtime_error::runtime_error;
    };

    // Without a folder: in memory, for as long as this object lives. May throw IsUnreadable.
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

    // Names of the files that were kept aside since it was opened; empty: none.
    const std::string& DamagedFile() const { return damagedFile; }
    const std::string& FoundFile() const { return foundFile; } // which had turned up later

    // Whether everything is in the file. If not, it tries again.
    bool IsKept() { return WriteWaiting(); }

private:
    bool Open();   // false: there is a file, and the system doesn't let it be read
    void Reopen(); // when it is damaged, or another file lies in its place
    std::unique_ptr<Database> OpenSound();
    std::string Replace(const StoredValues& values, const std::string& nameOfOld);
    bool UseStandIn(); // answers as Open does
    void UseStandIn(const StoredValues& values);
    void Know(const StoredValues& values);
    bool IsKnown(const StoredValues& values) const;
    void WriteOut(); // what waits, all or nothing
    bool WriteWaiting();
    template <class Call> bool Try(std::string_view action, Call call);
    void Complain(const std::string& problem); // once, until it works again
    int Patience() const;                      // milliseconds, with another program that holds the file

    std::filesystem::path folder, file;
    std::string damagedFile, foundFile;
    std::unique_ptr<Database> database;
    StoredValues waiting;             // not in the file yet; without a value: to be deleted
    std::unordered_set<size_t> known; // marks of all values that were ever read from the file or written there
    bool isStandIn = false;           // the database is one in memory, with what the file holds
    bool isShared = false;            // it is one because another program held the file
    bool failing = false, isLastChance = false;
};
