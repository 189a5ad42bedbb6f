/*
 * Sells a roll for tokens and plays the show that goes with it. A click runs OnRoll, which checks
 * the price, draws a skin, pays, gives it to the player and only then starts Play for the camera,
 * the lever and the popup. The draw and the views switched by Refresh go by the same list from
 * Candidates, so a roll is offered only while that list has something in it. isRolling spans the
 * whole show and turns away further clicks.
 */
#include "store/gacha_ui.h"

#include "app/hint.h"
#include "app/price_text.h"
#include "city/city_bus.h"
#include "city/city_manager.h"
#include "core/account.h"
#include "core/game_events.h"
#include "core/purse.h"
#include "core/resources_manager.h"
#include "core/save_manager.h"
#include "cosmetics/player_skin_item_manager.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "gifts/gift_manager.h"
#include "gifts/gift_popup.h"
#include "store/gacha_machine.h"
#include "store/store_manager.h"
#include "store/store_ui.h"

REFLECTION_TYPE(GachaUI, Component, gachaCoinsRollCost, rarityWeightedList, rollCostLabels, rollBtnContainer,
                noMoreItemsBtnContainer, offerInStall, aboutInStall, rollButton, goBackButton)

void GachaUI::Awake() {
    rollButton->OnClick.Add(this, &GachaUI::OnRoll);
    goBackButton->OnClick.Add(this, [this] { GetObject().GetInParents<StoreUI>()->OpenShop(); });
    CityBus().AddEventListener<OnStateModificatedEvent>(this, &GachaUI::Refresh);
    Refresh();
}

Price GachaUI::Cost() const {
    return {0, {{ResourcesManager::Instance()->gachaCoinDefinition, float(gachaCoinsRollCost)}}};
}

void GachaUI::Refresh() {
    for (auto& label : rollCostLabels) label->text = HaveAndNeed(Cost(), Purse::OfAccount());
    bool hasItems = HasItemsToUnlock();
    rollBtnContainer->SetActive(hasItems);
    noMoreItemsBtnContainer->SetActive(!hasItems);
    for (auto& part : offerInStall) part->SetActive(hasItems);
    // The order of the tests matters: HasUseForTokens is also true while there are skins to win,
    // so "gacha_dyes" is reached only when a dye is all that is left.
    const char* about = hasItems ? "gacha_about" : StoreManager::HasUseForTokens() ? "gacha_dyes" : "gacha_none";
    LocalizedLabel::Show(*aboutInStall, {"City", about});
    GachaMachine::Instance()->ShowAllItems(hasItems);
}

// ---- What comes out

std::vector<const SkinItem*> GachaUI::Candidates() {
    auto skins = PlayerSkinItemManager::Instance()->AllSkinItems();
    // Owned skins drop out here, so a roll can't bring a duplicate, and the list shrinks with each
    // prize.
    std::erase_if(skins, [&](auto* skin) {
        return !Game().IsClassUnlocked(skin->playerClass) || skin->unlockedByDefault || skin->premiumSkin ||
               skin->IsOwned();
    });
    return skins;
}

const SkinItem* GachaUI::GetNewItemToUnlock() const {
    auto candidates = Candidates();
    WeightedList<WeightedRarity> rarities;
    // Rarity is drawn first, by weight, and a skin within it second. Rarities without a candidate
    // stay out of the draw, or it could land on one and leave nothing to choose from below.
    for (auto& entry : rarityWeightedList.list)
        if (std::ranges::count(candidates, entry->rarity, &SkinItem::rarity)) rarities.Add(entry);
    // Null also when the remaining skins have no rarity that is in the list, so OnRoll tests the
    // result before it takes payment.
    if (!rarities.HasElements()) return nullptr;
    auto rarity = rarities.Get()->rarity;
    std::erase_if(candidates, [&](auto* skin) { return skin->rarity != rarity; });
    return Chance::Of(candidates);
}

// ---- A roll

void GachaUI::OnRoll() {
    if (isRolling) return;
    if (auto missing = WhatIsShort(Cost(), Purse::OfAccount())) {
        GetObject().GetInParents<StoreUI>()->OpenShop(StoreItemTabGroup::ALL); // what is free there
        return Hint::Say(rollCostLabels.back()->GetObject(), missing);
    }
    auto* skin = GetNewItemToUnlock();
    if (!skin) return;
    // Set only once a skin is certain: closing the prize is what clears it, and the early returns
    // above never get that far.
    isRolling = true;
    // Paid and owned at once: all that follows only shows it.
    Game().persistentEventSystem.Dispatch(OnPlayerRolledGachaEvent{{}, skin->itemID});
    Purse::OfAccount().Pay(Cost());
    GiftManager::Gift({"stylist", skin->itemID});
    GetObject().GetInParents<StoreUI>()->Log("Rolled for a gacha item: " + skin->itemID);
    StartTask(Play(*skin));
}

// The skin is held by reference and used again after the wait, so it must outlive the whole
// animation.
Task<> GachaUI::Play(const SkinItem& skin) {
    auto& city = *CityManager::Instance();
    auto& store = *GetObject().GetInParents<StoreUI>();
    auto& machine = *GachaMachine::Instance();
    store.Show(false);
    city.MoveCameraTo(*machine.CameraPosition, 0.3f);
    co_await machine.StartAnimation(skin);
    auto* prize = GiftPopup::Show({{"stylist", skin.itemID}});
    city.MoveCameraTo(*machine.gachaPosition, 0.3f);
    // The stall returns when the prize is closed, not when it appears, and the next roll is
    // possible from that moment.
    prize->OnBeforeClose.Add(this, [this, &store](BasePopUp*) {
        store.Show(true);
        isRolling = false;
    });
}
