// The file that keeps what must outlive the game: values by section and key, in SQLite.
//
// A write that was reported as done survives the end of the process at any instant, and no
// value is ever half written. A power cut never damages the file; it may cost the last
// seconds, except for what was written before a Flush. Several instances of the game may
// use one file. While nothing can be written (full disk, read-only folder) the values are
// kept in memory and written at the next chance.
#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

class Store {
public:
    using Value = std::variant<int, float, std::string>;

    // Without a folder: in memory, for as long as the store lives.
    explicit Store(std::filesystem::path folder = {});
    ~Store();

    std::optional<Value> Read(std::string_view section, std::string_view key);
    std::vector<std::string> Keys(std::string_view section); // sorted

    // These answer whether the change, and any that had to wait, is in the file.
    bool Write(std::string_view section, std::string_view key, Value value);
    bool Delete(std::string_view section, std::string_view key);
    bool DeleteAll(std::string_view section);

    // Waits until everything is on the disk itself: for the moment when the game is paused.
    bool Flush();

    const std::filesystem::path& Folder() const { return folder; }

private:
    class Database;
    using Place = std::pair<std::string, std::string>; // section and key

    void Open();
    void OpenSound();                              // sets a damaged file aside and rescues what can be read
    int Rescue(const std::filesystem::path& from); // into what waits to be written; answers how many values
    void RescueFromCopy();
    void WriteOut(); // what waits, all or nothing
    bool WriteWaiting();
    template <class Call> bool Try(std::string_view action, Call call);

    std::filesystem::path folder, file;
    std::unique_ptr<Database> database;
    std::map<Place, std::optional<Value>> waiting; // not in the file yet; without a value: to be deleted
    bool failing = false;                          // which is said once, until it works again
    bool unwritable = false;                       // the folder: everything lasts only until the end
};
