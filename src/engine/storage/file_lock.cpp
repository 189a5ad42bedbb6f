#include "engine/storage/file_lock.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <thread>
#include <unistd.h>

FileLock::FileLock(const std::filesystem::path& place, std::chrono::milliseconds patience) {
    constexpr std::chrono::milliseconds pause{20};
    std::error_code ignored; // where nobody may look nothing can be locked
    bool isFolder = std::filesystem::is_directory(place, ignored);
    descriptor = open(place.c_str(), isFolder ? O_RDONLY | O_CLOEXEC : O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    if (descriptor < 0) descriptor = open(place.c_str(), O_RDONLY | O_CLOEXEC); // it belongs to somebody else
    if (descriptor < 0) return;
    while (flock(descriptor, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
        if (patience < pause) {
            isElsewhere = true;
            return;
        }
        if (patience != anyTime) patience -= pause;
        std::this_thread::sleep_for(pause);
    }
}

FileLock::~FileLock() {
    if (descriptor < 0) return;
    if (!isElsewhere) flock(descriptor, LOCK_UN); // closing alone would leave it to a forked copy of the process
    close(descriptor);
}
