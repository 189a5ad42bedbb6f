/*
 * Answers the game's server calls within the process. Call looks a function up by name in a table
 * that the constructor fills and that Provide can extend, then runs it for the signed-in player.
 * Gifts wait in the save file as one JSON array for each player: SendGift appends to it and
 * ClaimGifts empties it.
 */
#include "platform/local/local_backend.h"

#include "engine/date.h"
#include "engine/device.h"
#include "engine/json.h"
#include "engine/storage/preferences.h"
#include "platform/local/local_accounts.h"
#include "platform/local/local_cloud_save.h"

namespace {

constexpr std::string_view gifts = "gifts";

// No kept text means an empty array, so callers can append or return it without a special case.
Json WaitingGifts(const std::string& playerId) {
    auto kept = Preferences::GetSaveFile().Read(gifts, playerId);
    return kept ? Json::parse(std::get<std::string>(*kept)) : Json::array();
}

Json GetDate(const std::string&, const Json&) { return {{"dateTime", DateText(Calendar::UtcNow())}}; }

Json ClaimGifts(const std::string& playerId, const Json&) {
    auto waiting = WaitingGifts(playerId);
    // Deleted as soon as it is read, so a second claim gets an empty array.
    if (!waiting.empty()) Preferences::GetSaveFile().Delete(gifts, playerId);
    return waiting;
}

// The heroes that each of these players has left for every round of the arena.
Json GetArenaOpponentsByPlayerID(const std::string&, const Json& arguments) {
    // The ids come as one text with commas between them. A player without saved rounds is left out
    // of the answer instead of getting an empty entry.
    Json opponents = Json::object();
    std::istringstream ids(arguments.at("playersIds").get<std::string>());
    for (std::string id; std::getline(ids, id, ',');) {
        auto rounds = LocalCloudSave::Read(id, "CloudSaveArenaInventories_V2");
        if (rounds && !rounds->value.empty()) opponents[id] = Json::parse(rounds->value);
    }
    return opponents;
}

} // namespace

LocalBackend::LocalBackend()
    : functions{{"GetDate", GetDate},
                {"ClaimGifts", ClaimGifts},
                {"GetArenaOpponentsByPlayerID", GetArenaOpponentsByPlayerID}} {}

Task<Json> LocalBackend::Call(std::string function, Json arguments) {
    co_await LocalNetwork::Reach(Request::CallFunction);
    auto found = functions.find(function);
    // The name is checked before the player, so an unknown function fails with NotFound even when
    // nobody is signed in.
    if (found == functions.end()) throw ServiceError(ServiceFailure::NotFound);
    co_return found->second(SignedInPlayer(), arguments);
}

Task<std::string> LocalBackend::DailySeed() {
    co_await LocalNetwork::Reach(Request::DailySeed);
    // Called only for its exception: the seed is the same for all, but a player must be signed in
    // to get it.
    SignedInPlayer();
    // Words, so that friends can tell it each other: "plum-teapot-7".
    constexpr const char *first[]{"plum", "mint", "cocoa", "honey", "peach", "olive", "ginger", "pepper"},
        *second[]{"teapot", "ladle", "whisk", "saucer", "kettle", "thimble", "button", "biscuit"};
    // Hashing the UTC day gives every device the same bytes without sharing anything. Bytes 9, 18,
    // 1 and 44 pick "mint" (9 % 8 = 1) and "whisk" (18 % 8 = 2), and 1 * 256 + 44 makes 300:
    // "mint-whisk-300".
    auto digest = Sha256("daily run " + DateText(Calendar::UtcNow(), "yyyy-MM-dd"));
    auto seed = std::string(first[digest[0] % 8]) + "-" + second[digest[1] % 8] + "-" +
                std::to_string((digest[2] * 256 + digest[3]) % 1000);
    co_return seed;
}

// Needs no signed-in player, so a gift can be left for anybody whose id is known.
void LocalBackend::SendGift(const std::string& playerId, const Json& giftMessage) {
    auto waiting = WaitingGifts(playerId);
    waiting.push_back(giftMessage);
    Preferences::GetSaveFile().Write(gifts, playerId, waiting.dump());
}
