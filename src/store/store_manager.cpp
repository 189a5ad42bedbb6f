/*
 * Keeps the waiting times of the free token and the videos, and hands both out. The two moments
 * and the count are read from the preferences at each question, not held in members. Both claims
 * end in Give, which stores the gift and the note before anyone is told. The claims don't check
 * whether they are due, so the caller asks first.
 */
#include "store/store_manager.h"

#include "core/account.h"
#include "core/game_events.h"
#include "core/live_scene.h"
#include "core/save_manager.h"
#include "cosmetics/player_skin_item_manager.h"
#include "engine/json.h"
#include "engine/storage/preferences.h"
#include "gifts/gift_manager.h"
#include "gifts/gift_popup.h"
#include "services/analytics_manager.h"
#include "store/gacha_ui.h"

REFLECTION_TYPE(StoreManager, Component, freeCoin, videoRewards)

namespace {

// Moments to come, in UTC.
constexpr const char* nextFreeCoin = "LastFreeCoinDateTimeClaimedKey";
constexpr const char* nextVideos = "LastVideoRewardDateTimeClaimedKey";
constexpr const char* videosSeen = "TotalVideoRewardSeenKey";

std::string Tomorrow() { return DateText(Calendar::UtcNow() + 24h); }
// Zero or less means that the wait is over; a missing moment counts as that too. No wait is longer
// than a day: a moment 30 hours ahead is rewritten to 24 hours from now, so even a question may
// change the preferences.
TimeSpan LeftUntil(const char* key) {
    auto moment = ParseDate(Preferences::GetText(key));
    if (moment == Date()) return {};
    auto left = moment - Calendar::UtcNow();
    if (left <= 24h) return left;
    Preferences::SetText(key, Tomorrow()); // by a clock that was ahead
    return 24h;
}

// Together with the note that it was given.
void Give(const GiftableItemDefinition& gift, SaveFile::Changes note) {
    GiftManager::Gift(gift);
    Game().saveManager->WriteNow(std::move(note));
    // Told after the writing, because listeners such as StoreUI::Refresh read the times and the
    // tokens again.
    LiveScene::Tell(OnStateModificatedEvent{});
    GiftPopup::Show({gift});
}

} // namespace

void StoreManager::Awake() { ClaimInstance(this); }

TimeSpan StoreManager::LeftTimeToClaimFreeGachaCoin() const { return LeftUntil(nextFreeCoin); }
TimeSpan StoreManager::LeftTimeVideoRewardReset() const { return LeftUntil(nextVideos); }
int StoreManager::TotalRewardsClaims() const { return Preferences::GetInt(videosSeen); }

bool StoreManager::HasUseForTokens() {
    auto lacksDye = [](const SkinItem* skin) {
        // Styles are numbered from 1, so the last one equals the size.
        for (int style = 1; style <= int(skin->styles.size()); style++)
            if (!skin->IsStyleOwned(style)) return true;
        return false;
    };
    return GachaUI::HasItemsToUnlock() ||
           std::ranges::any_of(PlayerSkinItemManager::Instance()->AllSkinItems(), lacksDye);
}

const GiftableItemDefinition& StoreManager::NextVideoReward() const {
    // The count is the index: after 2 videos comes entry 2, and after the third the card previews
    // entry 0. The remainder lets the list be shorter than a day's videos, but it must not be
    // empty.
    int next = CanClaimVideoReward() ? TotalRewardsClaims() : 0; // tomorrow's first one
    auto* reward = &videoRewards.at(size_t(next) % videoRewards.size());
    bool isOfNoUse = reward->itemId == freeCoin.itemId && !HasUseForTokens();
    // One step on, and from the last entry back to the first. What follows isn't tested again, so
    // two tokens in a row would still yield a token.
    return isOfNoUse ? videoRewards.at(size_t(next + 1) % videoRewards.size()) : *reward;
}

void StoreManager::ClaimFreeCoin() {
    Game().saveManager->SaveGameState(true);
    Give(freeCoin, {{nextFreeCoin, Tomorrow()}});
    AnalyticsManager::SendCustomData("store_daily_claimed", {{"rewardType", "Gacha"}});
}

void StoreManager::ClaimVideoReward() {
    int seen = TotalRewardsClaims();
    SaveFile::Changes note{{videosSeen, seen + 1}};
    // Later videos leave the moment alone, so the day ends 24 hours after its first: with videos
    // at 10:00 and 20:00, all are back at 10:00.
    if (seen == 0) note[nextVideos] = Tomorrow(); // the first one begins the day
    Give(GiftableItemDefinition(NextVideoReward()), std::move(note));
}

// Both go together: a count of zero is what makes the next claim set a new moment.
void StoreManager::ResetRewardVideo() { Preferences::Change({{nextVideos, {}}, {videosSeen, {}}}); }
