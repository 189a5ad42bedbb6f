/*
 * Keeps each player's values in a section of their own in the save file. A kept text is the date
 * of creation, the date of the last change and then the value, with no separators. Write and Read
 * must agree on this layout; Save and Load go through them after reaching the network.
 */
#include "platform/local/local_cloud_save.h"

#include "engine/storage/preferences.h"
#include "platform/local/local_accounts.h"

namespace {

// Two dates stand before the value itself, which is long.
constexpr size_t dateLength = invariantDate.size();

std::string SectionOf(const std::string& playerId) { return "cloud of " + playerId; }

} // namespace

std::optional<CloudItem> LocalCloudSave::Read(const std::string& playerId, const std::string& key) {
    auto kept = Preferences::GetSaveFile().Read(SectionOf(playerId), key);
    if (!kept) return std::nullopt;
    std::string_view text = std::get<std::string>(*kept);
    // Both dates have the same fixed length, so with a length of n the value starts at 2n, and an
    // empty value is simply a text that ends there.
    return CloudItem{.value = std::string(text.substr(2 * dateLength)),
                     .created = ParseDate(text.substr(0, dateLength)),
                     .modified = ParseDate(text.substr(dateLength, dateLength))};
}

void LocalCloudSave::Write(const std::string& playerId, const std::string& key, const std::string& value) {
    auto now = Calendar::UtcNow();
    auto old = Read(playerId, key);
    // The first date is carried over from the old text and only the second moves on. A new key
    // gets the same moment for both.
    auto dates = DateText(old ? *old->created : now) + DateText(now);
    Preferences::GetSaveFile().Write(SectionOf(playerId), key, dates + value);
}

Task<> LocalCloudSave::Save(std::map<std::string, std::string> values) {
    co_await LocalNetwork::Reach(Request::SaveCloud);
    // The player is asked for after the wait, so the values go to whoever is signed in by then.
    for (auto& [key, value] : values) Write(SignedInPlayer(), key, value);
}

Task<std::map<std::string, CloudItem>> LocalCloudSave::Load(std::vector<std::string> keys) {
    co_await LocalNetwork::Reach(Request::LoadCloud);
    std::map<std::string, CloudItem> items;
    for (auto& key : keys)
        if (auto item = Read(SignedInPlayer(), key)) items[key] = std::move(*item);
    co_return items;
}

Task<> LocalCloudSave::Delete(std::string key) {
    co_await LocalNetwork::Reach(Request::SaveCloud);
    Preferences::GetSaveFile().Delete(SectionOf(SignedInPlayer()), key);
}
