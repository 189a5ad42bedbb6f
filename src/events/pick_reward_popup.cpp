/*
 * Lets the hero choose among reward cards and keeps the open choice in the run, so that it can be
 * set up again from item ids. Setup stores the options and saves. Kept and swallowed cards both
 * lead to Done, which strikes the option and then either waits for the next card or forgets the
 * choice and closes. A reroll passes through Setup again with other items. CloseCallback sets
 * closesItself, so that Done leaves the closing to SwallowAndClose.
 */
#include "events/pick_reward_popup.h"

#include "core/asset_data_manager.h"
#include "core/current_run.h"
#include "core/game_events.h"
#include "core/random_extensions.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "events/event_run.h"
#include "items/inventory_management.h"
#include "items/item.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"
#include "map/character_map_info_button.h"
#include "map/map.h"
#include "map/map_ui.h"

REFLECTION_TYPE(PickRewardPopup, ItemOfferPopup, rerollButton, closeButton, title, hint, greedyTitle, greedyHint)

// Among what the run remembers of its events: whoever has drawn again doesn't get the chance back.
static constexpr const char* drawnAgain = "ChestPickUpRewardReroll";

// The hero's page stays in reach, but never in front of what is asked meanwhile.
void PickRewardPopup::SetInteractablesActive(bool active) {
    ItemOfferPopup::SetInteractablesActive(active);
    auto* map = Map::Instance();
    if (map && map->mapUI) map->mapUI->playerMapInfoButton->OverrideSortPlayerInfoButton(active);
}

void PickRewardPopup::Start() {
    ItemOfferPopup::Start();
    if (Hero().baseStats.HasGreedyPerk()) {
        LocalizedLabel::Show(*title, greedyTitle);
        LocalizedLabel::Show(*hint, greedyHint);
    }
    rerollButton->OnClick.Add(this, &PickRewardPopup::OnRerollRewardHandle);
    closeButton->OnClick.Add(this, &PickRewardPopup::CloseCallback);
}

void PickRewardPopup::Setup(std::vector<std::shared_ptr<ItemScriptable>> rewardItems, const std::string& rewardListType,
                            bool reroll) {
    auto& hero = Hero();
    // Nulls go before anything is counted or read: two entries of which one is null leave one
    // item, and the reroll button stays hidden.
    std::erase(rewardItems, nullptr);
    Record().pendingRewardListType = rewardListType;
    hero.PendingPickItemReward = true;
    hero.PendingPickItemRewardOptions.clear();
    std::vector<WholeCard> shown;
    for (auto& item : rewardItems) {
        shown.push_back({item->ItemID});
        hero.PendingPickItemRewardOptions.push_back(item->ItemID);
        EventRun::Acknowledge(*item, true);
    }
    if (reroll) hero.EventsMetadata[drawnAgain] = "1";
    rerollButton->GetObject().SetActive(!reroll && rewardItems.size() > 1);
    ShowOffers(shown);
    // An empty list leaves nothing to pick, so the pending state set above is taken back at once
    // instead of being saved as an open choice.
    if (!shown.empty()) return Game().SavePlayerState();
    Forget();
    Close();
}

void PickRewardPopup::Setup(const std::vector<int>& rewardIDs, const std::string& rewardListType) {
    std::vector<std::shared_ptr<ItemScriptable>> items;
    for (int id : rewardIDs) items.push_back(ItemManager::GetClone(id));
    // The mark is part of the run's metadata, so a choice that was already drawn again comes back
    // without the reroll button.
    Setup(std::move(items), rewardListType, Hero().EventsMetadata.Contains(drawnAgain));
}

void PickRewardPopup::Forget() {
    Record().pendingRewardListType = NameOf(RewardListType::NormalChest);
    Hero().PendingPickItemReward = false;
    Hero().PendingPickItemRewardOptions.clear();
    Hero().EventsMetadata.Remove(drawnAgain);
    Game().SavePlayerState();
}

void PickRewardPopup::Done(const WholeCard& offer) {
    rerollButton->GetObject().SetActive(false);
    auto& left = Hero().PendingPickItemRewardOptions;
    // Strikes one entry only, so if two options share an id, the other one stays open.
    if (auto found = std::find(left.begin(), left.end(), offer.id); found != left.end()) left.erase(found);
    // With 5, 7 and 9 pending, a greedy hero who takes 7 still has 5 and 9 to come. For others the
    // first card settles it all.
    if (!left.empty() && Hero().baseStats.HasGreedyPerk()) return Game().SavePlayerState();
    Forget();
    if (!closesItself) Close();
}

void PickRewardPopup::OnRerollRewardHandle() {
    auto& type = Record().pendingRewardListType;
    auto current = OfferedCards();
    auto others = AssetDataManager::Instance()->GetItemScriptableRandomList(type, Hero().Rules().sameForEverybody);
    // What stays has the rarity of the first card on offer and isn't on offer itself. Reading
    // current[0] needs a card on the table: Setup shows the button only for two or more items, and
    // Done hides it after the first.
    std::erase_if(others, [&](auto& item) {
        return item->rarity != current[0]->itemInfo->rarity ||
               std::any_of(current.begin(), current.end(),
                           [&](auto* card) { return card->itemInfo->ItemID == item->ItemID; });
    });
    // Hidden before the result is known: if no other item is left, the current cards stay and the
    // button is gone all the same.
    rerollButton->GetObject().SetActive(false);
    std::vector<std::string> names;
    for (auto* card : current) names.push_back(card->itemInfo->name);
    Game().persistentEventSystem.Dispatch(OnPlayerReRolledEvent{.Context = "Re-rolled Rewards: " + WriteValue(names)});
    // The type is copied because it refers to the very record field that Setup writes to.
    if (!others.empty()) Setup(TakeRandomScriptable(Random, others, 2), std::string(type), true);
}

// Who isn't greedy leaves the first card where it is; the slime gets the other one.
void PickRewardPopup::CloseCallback() {
    if (closesItself || IsClosing() || InventoryManagement::IsCardHeld()) return;
    closesItself = true;
    closeButton->SetInteractable(false);
    rerollButton->GetObject().SetActive(false);
    auto cards = OfferedCards();
    // From cards A and B only B is swallowed, while a single card is swallowed itself. A greedy
    // hero gives up all that are left.
    if (!Hero().baseStats.HasGreedyPerk() && cards.size() > 1) cards = {cards[1]};
    SwallowAndClose(cards);
}
