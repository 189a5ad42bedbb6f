// Keeps a file or folder to one process for as long as it stands. The system lifts it when the process ends, however
// that happens, so that none is ever left behind.
#pragma once

#include <chrono>
#include <filesystem>

class FileLock {
public:
    static constexpr auto anyTime = std::chrono::milliseconds::max();

    // Waits for whoever has it, but no longer than this. A file that isn't there is made.
    explicit FileLock(const std::filesystem::path& place, std::chrono::milliseconds patience = anyTime);
    ~FileLock();
    FileLock(const FileLock&) = delete;

    bool IsElsewhere() const { return isElsewhere; } // another process has it; where nothing can be locked nobody has

private:
    int descriptor;
    bool isElsewhere = false;
};
