// The game's own small values by key: settings and saved records. In memory until a folder
// is opened, so that a test needs no file.
#pragma once

#include "engine/storage/save_file.h"

class Preferences {
public:
    static void Open(const std::filesystem::path& folder = DefaultFolder());
    static std::filesystem::path DefaultFolder(); // where this system keeps a player's data

    // A value of another kind reads as the fallback.
    static std::string GetText(std::string_view key, std::string_view fallback = {});
    static int GetInt(std::string_view key, int fallback = 0);
    static float GetFloat(std::string_view key, float fallback = 0);
    static bool Has(std::string_view key);

    // These answer whether the change is written. If not, it holds until the game ends, and
    // is written as soon as that works again.
    static bool SetText(std::string_view key, std::string value);
    static bool SetInt(std::string_view key, int value);
    static bool SetFloat(std::string_view key, float value);
    static bool Delete(std::string_view key);
    static bool Change(SaveFile::Changes changes); // several values, all or nothing
    static bool DeleteAll();
    static bool AreKept(); // whether all changes are written; if not, it tries again
    static bool Flush();   // onto the disk itself, for the moment when the game is paused

    static SaveFile& GetSaveFile(); // for what is kept beside the preferences and outlives DeleteAll
};
