#include "engine/storage/preferences.h"

#include <SDL.h>

#include "engine/log.h"

namespace {

constexpr std::string_view section = "preferences";

std::unique_ptr<Store> store;

template <class T> T Get(std::string_view key, T fallback) {
    auto value = Preferences::GetStore().Read(section, key);
    auto* found = value ? std::get_if<T>(&*value) : nullptr;
    return found ? std::move(*found) : std::move(fallback);
}

} // namespace

void Preferences::Open(const std::filesystem::path& folder) {
    store.reset(); // closed first, in case it is the same folder
    store = std::make_unique<Store>(folder);
}

std::filesystem::path Preferences::DefaultFolder() {
    std::unique_ptr<char, decltype(&SDL_free)> path(SDL_GetPrefPath(nullptr, GAME_NAME), SDL_free);
    if (path) return path.get();
    // It can't be made now. The store tells so, and keeps trying.
    auto* data = std::getenv("XDG_DATA_HOME");
    auto* home = std::getenv("HOME");
    return (data ? std::filesystem::path(data) : std::filesystem::path(home ? home : "/") / ".local/share") / GAME_NAME;
}

Store& Preferences::GetStore() {
    if (!store) store = std::make_unique<Store>();
    return *store;
}

std::string Preferences::GetText(std::string_view key, std::string_view fallback) {
    return Get(key, std::string(fallback));
}
int Preferences::GetInt(std::string_view key, int fallback) { return Get(key, fallback); }
float Preferences::GetFloat(std::string_view key, float fallback) { return Get(key, fallback); }
bool Preferences::Has(std::string_view key) { return GetStore().Read(section, key).has_value(); }

bool Preferences::SetText(std::string_view key, std::string value) {
    return GetStore().Write(section, key, std::move(value));
}
bool Preferences::SetInt(std::string_view key, int value) { return GetStore().Write(section, key, value); }
bool Preferences::SetFloat(std::string_view key, float value) { return GetStore().Write(section, key, value); }
bool Preferences::Delete(std::string_view key) { return GetStore().Delete(section, key); }
bool Preferences::Change(Store::Changes changes) { return GetStore().Write(section, std::move(changes)); }
bool Preferences::DeleteAll() { return GetStore().DeleteAll(section); }
bool Preferences::AreKept() { return GetStore().IsKept(); }
bool Preferences::Flush() { return GetStore().Flush(); }
