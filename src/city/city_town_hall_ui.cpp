/*
 * Lists the upgrades that are not unlocked yet and carries out their purchase. A row only reports
 * that its button was pressed; the list takes the payment, applies the upgrade, removes the row,
 * saves, and then tells the rest of the city through the bus. The rows listen to the same bus, so
 * those that remain refresh their price, lock and reason after each change.
 */
#include "city/city_town_hall_ui.h"

#include <ranges>

#include "app/audio_system.h"
#include "app/hint.h"
#include "app/price_text.h"
#include "city/city_manager.h"
#include "city/leaving_row.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "core/account.h"
#include "core/asset_data_manager.h"
#include "core/save_manager.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(TownHallUpgradeItem, Component, openView, lockedView, titleLabel, descriptionLabel, priceLabel,
                reasonLabel, icon, chip, shadow, buyButton, notificationIcon)
REFLECTION_TYPE(CityTownHallUI, CityFeatureUI, noUpgradesLabel, itemsParent, upgradeItemTemplate)

// ---- A row

void TownHallUpgradeItem::Setup(Shared<TownHallUpgradeScriptable> upgrade) {
    Upgrade = std::move(upgrade);
    LocalizedLabel::Show(*titleLabel, Upgrade->Title);
    LocalizedLabel::Show(*descriptionLabel, Upgrade->Description);
    icon->sprite = shadow->sprite = Upgrade->Icon;
    chip->sprite = Upgrade->Chip;
    // The parent is switched and not the chip alone, so that nothing around it stays behind when
    // the upgrade has no chip.
    chip->GetObject().Parent()->SetActive(bool(Upgrade->Chip));
    buyButton->OnClick.Add(this, [this] { OnUpgradePurchased.Raise(*this); });
    CityBus().AddEventListener<OnStateModificatedEvent>(this, &TownHallUpgradeItem::UpdateView);
    UpdateView();
}

void TownHallUpgradeItem::UpdateView() {
    // A closed row can still hear the bus while it shrinks. Without this, the event sent by its
    // own purchase would set up its button and notification again.
    if (closed) return;
    open = CityTownHallUI::IsOffered(*Upgrade);
    openView->SetActive(open);
    lockedView->SetActive(!open);
    bool isInhabited = CityManager::Instance()->IsInhabited(*Upgrade);
    LocalizedLabel::Show(*reasonLabel, isInhabited ? Upgrade->WhyNot() : LocalizedText{"City", "city_empty"});
    LockWith(*buyButton, WhatIsShort(Upgrade->Cost(), Purse::OfAccount()));
    notificationIcon->SetActive(Upgrade->CanBePurchased());
    priceLabel->text = HaveAndNeed(Upgrade->Cost(), Purse::OfAccount());
}

void TownHallUpgradeItem::Close() {
    closed = true;
    buyButton->SetInteractable(false);
    notificationIcon->SetActive(false);
    LeavingRow::Start(*this);
}

// ---- The list

bool CityTownHallUI::IsOffered(const TownHallUpgradeScriptable& upgrade) {
    return upgrade.CanBeShown() && CityManager::Instance()->IsInhabited(upgrade);
}

// What can be paid comes first, then what is still too dear, then what has to wait.
void CityTownHallUI::Start() {
    // This is a copy, so the erasing and sorting below leave the shared list as it is.
    auto upgrades = AssetDataManager::Instance()->townhallUpgradeScriptables;
    std::erase_if(upgrades, [](auto& upgrade) { return upgrade->IsUnlocked(); });
    // Gives 0 to what is offered and can be purchased, 1 to what is offered but cannot, and 2 to
    // what is not offered. The stable sort keeps the order of the asset list within each rank.
    auto rank = [](auto& upgrade) { return !IsOffered(*upgrade) ? 2 : !upgrade->CanBePurchased(); };
    std::stable_sort(upgrades.begin(), upgrades.end(), [&](auto& a, auto& b) { return rank(a) < rank(b); });
    for (auto& upgrade : upgrades) {
        auto& item = *upgradeItemTemplate.Instantiate<TownHallUpgradeItem>(itemsParent.Get());
        item.Setup(upgrade);
        item.OnUpgradePurchased.Add(this, &CityTownHallUI::OnUpgradePurchased);
        items.push_back(&item);
    }
    noUpgradesLabel->SetActive(items.empty());
}

// What can be paid comes to the top, above all that is too dear.
void CityTownHallUI::ShowWhatHasOpened() {
    for (bool canBePaid : {false, true})
        for (auto& item : items | std::views::reverse) { // each goes above the last one
            auto& upgrade = *item->Upgrade;
            // Only a row that was shut at its last UpdateView and is offered now gets moved.
            // UpdateView then marks it open, so the second pass does not move it again.
            if (item->IsOpen() || !IsOffered(upgrade) || upgrade.CanBePurchased() != canBePaid) continue;
            item->UpdateView();
            item->GetObject().SetSiblingIndex(canBePaid ? 0 : 1);
        }
    noUpgradesLabel->SetActive(items.empty());
}

void CityTownHallUI::OnUpgradePurchased(TownHallUpgradeItem& item) {
    auto upgrade = item.Upgrade;
    // Pay stands last because it takes the price when it succeeds. The checks before it keep an
    // upgrade from being paid twice, and stop further purchases once a zone has been bought.
    if (leaving || upgrade->IsUnlocked() || !Purse::OfAccount().Pay(upgrade->Cost())) return;
    leaving = upgrade->GetType().Is(TownHallZoneUnlockScriptable::Type());
    CurrentActivityTracker.UpgradesMade.push_back(upgrade->name);
    upgrade->ApplyUpgrade(Account().TownHallUpgrades);
    std::erase(items, &item);
    item.Close();
    OnUpgradePurchasedEvent.Raise(*upgrade);
    Game().saveManager->SaveGameState();
    // Has to run before the state event reaches the rows: their UpdateView sets open, and after
    // that no row would pass for newly opened.
    ShowWhatHasOpened();
    CityBus().Dispatch(OnStateModificatedEvent());
    CityBus().Dispatch(OnTownHallUpgradedFeature{{}, upgrade.get()});
    AudioSystem::TriggerEvent("OnBuild");
}
