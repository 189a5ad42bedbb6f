/*
 * Reads and writes the game's values by key, in one section of a save file that is shared by the
 * whole program. Get looks a value up and chooses between it and the fallback; the setters pass
 * theirs on to SaveFile and return its answer. GetSaveFile makes a save file without a folder if
 * none is there yet, so these calls also work before Open.
 */
#include "engine/storage/preferences.h"

#include <SDL.h>

#include "engine/log.h"

namespace {

constexpr std::string_view section = "preferences";

std::unique_ptr<SaveFile> file;

template <class T> T Get(std::string_view key, T fallback) {
    auto value = Preferences::GetSaveFile().Read(section, key);
    // Numbers aren't converted: after SetInt(key, 2), GetFloat(key, 1) answers 1.
    auto* found = value ? std::get_if<T>(&*value) : nullptr;
    return found ? std::move(*found) : std::move(fallback);
}

} // namespace

void Preferences::Open(const std::filesystem::path& folder) {
    // References that GetSaveFile gave out before end here.
    file.reset(); // closed first, in case it is the same folder
    file = std::make_unique<SaveFile>(folder);
}

std::filesystem::path Preferences::DefaultFolder() {
    std::unique_ptr<char, decltype(&SDL_free)> path(SDL_GetPrefPath(nullptr, GAME_NAME), SDL_free);
    if (path) return path.get();
    // It can't be made now. The save file tells so, and keeps trying.
    auto* data = std::getenv("XDG_DATA_HOME");
    auto* home = std::getenv("HOME");
    // With HOME at /root and no XDG_DATA_HOME this is GAME_NAME in /root/.local/share.
    return (data ? std::filesystem::path(data) : std::filesystem::path(home ? home : "/") / ".local/share") / GAME_NAME;
}

SaveFile& Preferences::GetSaveFile() {
    if (!file) file = std::make_unique<SaveFile>();
    return *file;
}

std::string Preferences::GetText(std::string_view key, std::string_view fallback) {
    // The fallback becomes a std::string because Get looks for exactly the type that is stored.
    return Get(key, std::string(fallback));
}
int Preferences::GetInt(std::string_view key, int fallback) { return Get(key, fallback); }
float Preferences::GetFloat(std::string_view key, float fallback) { return Get(key, fallback); }
// True for a value of any kind, even one for which GetInt would answer the fallback.
bool Preferences::Has(std::string_view key) { return GetSaveFile().Read(section, key).has_value(); }

bool Preferences::SetText(std::string_view key, std::string value) {
    return GetSaveFile().Write(section, key, std::move(value));
}
bool Preferences::SetInt(std::string_view key, int value) { return GetSaveFile().Write(section, key, value); }
bool Preferences::SetFloat(std::string_view key, float value) { return GetSaveFile().Write(section, key, value); }
bool Preferences::Delete(std::string_view key) { return GetSaveFile().Delete(section, key); }
bool Preferences::Change(SaveFile::Changes changes) { return GetSaveFile().Write(section, std::move(changes)); }
bool Preferences::DeleteAll() { return GetSaveFile().DeleteAll(section); }
bool Preferences::AreKept() { return GetSaveFile().IsKept(); }
bool Preferences::Flush() { return GetSaveFile().Flush(); }
