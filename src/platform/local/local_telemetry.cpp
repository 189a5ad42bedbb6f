/*
 * Writes analytics events and crash reports as lines of text files that are rolled over by size.
 * Ordinary lines go through Journal::Write, while the signal handler writes straight to the
 * journal's open descriptor, relying on what was prepared before the crash. The handlers belong to
 * one LocalCrashReports at a time, the one in watching.
 */
#include "platform/local/local_telemetry.h"

#include <csignal>
#include <cstring>
#include <execinfo.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/date.h"
#include "engine/device.h"
#include "engine/json.h"
#include "engine/storage/preferences.h"
#include "platform/local/local_network.h"

namespace {

// Usable while the process is crashing: no memory, no locks.
void WriteTo(int descriptor, std::string_view text) {
    // One write may take only part of the text, so the rest is tried again; an error drops it.
    while (!text.empty()) {
        auto written = write(descriptor, text.data(), text.size());
        if (written <= 0) return;
        text.remove_prefix(size_t(written));
    }
}

constexpr int crashSignals[] = {SIGSEGV, SIGABRT, SIGFPE, SIGILL, SIGBUS};
// The handler gets nothing but a signal number, so it finds its journal and keys through this.
LocalCrashReports* watching = nullptr;

} // namespace

Journal::Journal(std::string_view name) {
    if (auto& folder = Preferences::GetSaveFile().Folder(); !folder.empty()) path = folder / name;
    Open();
}

Journal::~Journal() {
    if (descriptor >= 0) close(descriptor);
}

void Journal::Open() {
    if (!path.empty()) descriptor = open(path.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
}

void Journal::Write(std::string_view line) {
    constexpr off_t longest = 1 << 20;
    struct stat file;
    if (descriptor < 0 || fstat(descriptor, &file) != 0) return;
    // Checked before the line is added, so the file may pass 1048576 bytes by one line, and the
    // next call moves it away.
    if (file.st_size > longest) {
        close(descriptor);
        std::error_code ignored; // then it goes on growing
        // Replaces an older .old file, so at most one earlier journal remains.
        std::filesystem::rename(path, path.string() + ".old", ignored);
        // After the rename the path is free, and this starts a new file there. Should it fail, the
        // descriptor is -1 and later lines are dropped.
        Open();
    }
    WriteTo(descriptor, DateText(Calendar::UtcNow()) + " " + std::string(line) + "\n");
}

void LocalAnalytics::Track(std::string_view event, Json properties) {
    properties["Player ID"] = playerId;
    properties["Player Play Time"] = playerPlayTime;
    // Text that is not valid UTF-8 gets replacement characters; by default dump would throw.
    journal.Write(std::string(event) + " " + properties.dump(-1, ' ', false, Json::error_handler_t::replace));
}

Task<> LocalCrashReports::Initialize() {
    co_await LocalNetwork::Reach(Request::StartCrashReports);
    void* frame = nullptr;
    backtrace(&frame, 1); // its first call may need memory
    SetKey("Version", Device::Version());
    // Set before the handlers, so that a crash right after finds the instance.
    watching = this;
    for (int signal : crashSignals) std::signal(signal, &Crashed);
}

LocalCrashReports::~LocalCrashReports() {
    // A newer instance may have taken over the handlers, and they must stay in place for it.
    if (watching != this) return;
    watching = nullptr;
    for (int signal : crashSignals) std::signal(signal, SIG_DFL);
}

void LocalCrashReports::Crashed(int signal) {
    // With the default action back, raising the signal at the end stops the process instead of
    // coming here again.
    std::signal(signal, SIG_DFL);
    // Emptied at once: if the report itself crashes with another of the signals, the handler skips
    // it and lets the process end.
    if (auto* reports = std::exchange(watching, nullptr)) {
        int file = reports->journal.Descriptor();
        WriteTo(file, "CRASH: ");
        WriteTo(file, sigdescr_np(signal));
        WriteTo(file, "\n");
        reports->WriteKeys();
        void* frames[64];
        backtrace_symbols_fd(frames, backtrace(frames, 64), file);
    }
    raise(signal);
}

void LocalCrashReports::WriteKeys() const {
    // Piece by piece, since joining the strings would need memory during a crash.
    for (auto& [key, text] : keys)
        for (std::string_view part : {"    ", key.c_str(), " = ", text.c_str(), "\n"})
            WriteTo(journal.Descriptor(), part);
}

void LocalCrashReports::SetKey(std::string_view key, std::string_view text) {
    auto found = keys.find(key);
    if (found == keys.end()) found = keys.emplace(key, "").first;
    found->second = text;
    keysChanged = true;
}

void LocalCrashReports::Log(std::string_view line) { journal.Write(line); }

void LocalCrashReports::ReportException(std::string_view what) {
    journal.Write("EXCEPTION: " + std::string(what));
    // The keys follow an exception only if one was set since the last such report, which keeps
    // repeated reports short.
    if (std::exchange(keysChanged, false)) WriteKeys();
}
