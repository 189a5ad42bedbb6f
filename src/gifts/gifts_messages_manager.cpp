/*
 * Keeps gifts sent as messages in the preferences until the player claims them, then hands them to
 * GiftManager. AskServer fetches them, Add merges them into the saved list, and ClaimGifts gives
 * them all and empties it. The giftID ties this together: the account remembers the claimed ones,
 * and Append filters each reading and each addition against them. OnGiftsChanged is raised after
 * both adding and claiming.
 */
#include "gifts/gifts_messages_manager.h"

#include "core/account.h"
#include "core/save_manager.h"
#include "engine/date.h"
#include "engine/json.h"
#include "engine/log.h"
#include "engine/storage/preferences.h"
#include "gifts/gift_manager.h"
#include "platform/platform.h"
#include "services/authorization_manager.h"
#include "services/online_services_manager.h"
#include "services/remote_config_manager.h"

REFLECTION_TYPE(GiftsMessagesManager, Component)

namespace {

constexpr const char* GIFT_MESSAGE_KEY = "ToGift";
constexpr const char* LAST_TIME_INVOKED = "LastInvokeTime";

std::vector<GiftMessage> Read(const Json& list) {
    // Both callers of Read expect that it may throw: one runs it in Log::Guard, the other in a try
    // block.
    if (!list.is_array()) throw std::runtime_error("no list of gifts: " + list.dump());
    std::vector<GiftMessage> messages;
    ReadValue(list, messages, JsonForm::Save);
    return messages;
}

// What doesn't wait there yet, wasn't claimed before, and takes nothing away.
void Append(std::vector<GiftMessage>& queue, const std::vector<GiftMessage>& messages) {
    // The queue is searched again for each message, so doubles within one delivery are caught too:
    // with a waiting, the delivery a, b, b adds b once.
    auto& claimed = Account().ClaimedGiftsIds;
    for (auto& message : messages)
        if (message.amount >= 0 && !message.giftID.empty() && !std::ranges::count(claimed, message.giftID) &&
            !std::ranges::count(queue, message.giftID, &GiftMessage::giftID))
            queue.push_back(message);
}

} // namespace

void GiftsMessagesManager::Awake() { ClaimInstance(this); }

std::vector<GiftMessage> GiftsMessagesManager::MessagesToGift() {
    std::vector<GiftMessage> waiting;
    Log::Guard("waiting gifts", [&] { // another device may have claimed them meanwhile
        // Read finishes before Append starts, so a saved text that can't be read adds nothing.
        Append(waiting, Read(Json::parse(Preferences::GetText(GIFT_MESSAGE_KEY, "[]"))));
    });
    return waiting;
}

int GiftsMessagesManager::GetMessageGiftCount() const { return int(MessagesToGift().size()); }

bool GiftsMessagesManager::TryAddMessageGift(const GiftMessage& giftMessage) {
    int before = GetMessageGiftCount();
    Add({giftMessage});
    // Append refuses silently, so the counts before and after tell whether the gift was taken in.
    return GetMessageGiftCount() > before;
}

void GiftsMessagesManager::Add(const std::vector<GiftMessage>& messages) {
    auto waiting = MessagesToGift();
    Append(waiting, messages);
    Preferences::SetText(GIFT_MESSAGE_KEY, ToSaveText(waiting));
    OnGiftsChanged.Raise();
}

std::vector<GiftableItemDefinition> GiftsMessagesManager::ClaimGifts() {
    std::vector<GiftableItemDefinition> gifts;
    for (auto& message : MessagesToGift()) {
        // Noted before Gift is called, because Gift saves the state: a save that holds the gift
        // then also holds its id. The loop runs over its own copy of the messages, which this
        // doesn't disturb.
        Account().ClaimedGiftsIds.push_back(message.giftID);
        gifts.push_back(GiftManager::Gift({message.rewardType, message.itemId, message.amount}, message.gameState));
    }
    // Even if the old list came back, the claimed ids would keep its gifts from being given twice.
    Game().saveManager->WriteNow({{GIFT_MESSAGE_KEY, "[]"}});
    OnGiftsChanged.Raise();
    return gifts;
}

// ---- The server

void GiftsMessagesManager::CheckForMessageGiftIfNecessary() {
    if (!RemoteConfigManager::GiftEnabled()) return;
    auto now = Calendar::UtcNow(), last = ParseDate(Preferences::GetText(LAST_TIME_INVOKED));
    // Asked at 12:00, it returns at 12:04 and asks again at 12:05.
    if (last <= now && now - last < 5min) return; // one in the future is from a clock that was set back
    CheckForGiftMessages();
    Preferences::SetText(LAST_TIME_INVOKED, DateText(now));
}

void GiftsMessagesManager::ClearLastInvokeTime() { Preferences::SetText(LAST_TIME_INVOKED, DateText(Date())); }

Task<> GiftsMessagesManager::AskServer() {
    // Counted in unscaled time, so a slowed or paused game doesn't stretch the three seconds.
    double deadline = Clock::unscaledTime + 3;
    auto isReady = [] { return OnlineServicesManager::IsInitialized() && AuthorizationManager::IsInitialized(); };
    co_await Until([&] { return isReady() || Clock::unscaledTime >= deadline; });
    // Asked again because the wait also ends at the deadline.
    if (!isReady()) {
        Log::Error("Timed out waiting for Gift. Some services might not be initialized.");
        co_return;
    }
    if (!AuthorizationManager::IsAuthorized()) co_return;
    // Covers the reading of the answer as well as the call. Read comes before Add, so a malformed
    // answer leaves the saved list as it was.
    try {
        auto player = Json::object({{"userId", AuthorizationManager::PlayerId()}});
        auto call = Platform::Get().backend->Call("ClaimGifts", player);
        auto answer = co_await std::move(call);
        if (answer.is_null()) Log::Error("GiftManager :: Response is null");
        else Add(Read(answer));
    } catch (const std::exception& error) {
        Log::Error("GiftManager :: CallEndpointAsync couldn't reach ClaimGifts");
        Log::Error(error.what());
    }
}
