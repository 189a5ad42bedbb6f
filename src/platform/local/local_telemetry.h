// Analytics and crash reports as text files in the data folder, for whoever develops the game.
#pragma once

#include <filesystem>
#include <map>

#include "platform/telemetry.h"

// A text file that never grows beyond a megabyte; what was there before is kept once.
class Journal {
public:
    explicit Journal(std::string_view name); // without a data folder nothing is written
    ~Journal();
    Journal(const Journal&) = delete;

    void Write(std::string_view line);
    int Descriptor() const { return descriptor; }

private:
    void Open();

    std::filesystem::path path;
    int descriptor = -1;
};

class LocalAnalytics : public Analytics {
public:
    void Track(std::string_view event, Json properties) override;

private:
    Journal journal{"analytics.txt"};
};

class LocalCrashReports : public CrashReports {
public:
    ~LocalCrashReports() override;

    Task<> Initialize() override;
    void SetUserId(std::string_view id) override { SetKey("User", id); }
    void SetKey(std::string_view key, std::string_view text) override;
    void Log(std::string_view line) override;
    void ReportException(std::string_view what) override;

private:
    static void Crashed(int signal);
    void WriteKeys() const;

    Journal journal{"crash-reports.txt"};
    std::map<std::string, std::string, std::less<>> keys;
    bool keysChanged = false; // since the last report
};
