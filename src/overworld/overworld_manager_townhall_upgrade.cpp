/*
 * Plays the opening of the zone that the last town hall purchase brought, then returns to the
 * city. Owe stores the upgrade's id, and it is deleted only on the way back, so a show that was
 * cut short stays owed. Setup builds the map with the new zone still locked and a new land still
 * hidden, and ShowWhatIsNew opens them one after the other. It may start only once Setup has
 * succeeded, because the flights need the map and the area found there.
 */
#include "overworld/overworld_manager_townhall_upgrade.h"

#include "app/audio_system.h"
#include "app/popup_manager.h"
#include "app/scene_transition_manager.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "core/account.h"
#include "core/asset_data_manager.h"
#include "core/game_manager.h"
#include "engine/log.h"
#include "engine/rays.h"
#include "engine/storage/preferences.h"
#include "engine/text/localized_label.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "overworld/overworld_map.h"
#include "overworld/select_zone_button.h"
#include "overworld/zone_area.h"

REFLECTION_TYPE(OverworldManagerTownhallUpgrade, Component, storyMap, towerMap, mapParent, cameraTransform, whooshSound,
                discoverSound)

static constexpr const char* owedKey = "NewLandToShow";

void OverworldManagerTownhallUpgrade::Owe(const TownHallZoneUnlockScriptable& upgrade) {
    Preferences::SetInt(owedKey, upgrade.upgradeID);
}
bool OverworldManagerTownhallUpgrade::IsOwed() {
    auto& purchased = TownHall().PurchasedUpgrades;
    // Only the latest purchase counts: an id left from an earlier one no longer matches.
    return !purchased.empty() && Preferences::GetInt(owedKey) == purchased.back();
}

static Shared<TownHallZoneUnlockScriptable> LastPurchase() {
    // Null comes back when nothing was bought, when the id is not in the list, or when the upgrade
    // is of a kind that opens no zone.
    auto& purchased = TownHall().PurchasedUpgrades;
    for (auto& upgrade : AssetDataManager::Instance()->townhallUpgradeScriptables)
        if (!purchased.empty() && upgrade->upgradeID == purchased.back())
            return std::dynamic_pointer_cast<const TownHallZoneUnlockScriptable>(upgrade);
    return nullptr;
}

void OverworldManagerTownhallUpgrade::Start() {
    if (Setup()) StartTask(ShowWhatIsNew());
    else {
        Log::Error("the last purchase of the town hall opens no zone of the map");
        ReturnToCity();
    }
}

bool OverworldManagerTownhallUpgrade::Setup() {
    lastUpgrade = LastPurchase();
    if (!lastUpgrade) return false;
    currentMapInstance = (lastUpgrade->isTower ? towerMap : storyMap).Instantiate<OverworldMap>(mapParent.Get());

    auto& areas = currentMapInstance->Areas();
    size_t before = 0; // the camera sets out from the land before the new one
    for (size_t i = 0; i < areas.size(); i++) {
        auto& group = *areas[i]->zoneGroup;
        bool opens = &group == lastUpgrade->ZoneGroupDefinition.get() && OpensArea(group);
        if (opens) {
            areaToUnlock = areas[i];
            // Land 3 gives 2, and lands 1 and 0 both give 0; the max keeps the unsigned index from
            // wrapping below zero.
            before = std::max<size_t>(i, 1) - 1;
        }
        for (auto& button : areas[i]->ZoneLevel) {
            bool isNew = button->zoneDefinition == lastUpgrade->zoneToUnlock;
            if (isNew) toUnlock = button, area = areas[i];
            // After the purchase the zone may count as unlocked already, so it is held back here
            // until TriggerUnlockAnimation.
            button->Setup(button->zoneDefinition->IsUnlocked() && !isNew);
            button->SetActive(false);
            button->ActivateCanvas(false);
        }
        // The land that opens stays hidden for the same reason, until UnlockArea reaches it.
        areas[i]->SetActive(!opens && areas[i]->isUnlocked());
    }
    // The map holds no button for the zone, so there would be nowhere to fly.
    if (!toUnlock) return false;
    auto start = areas[before]->centerZoneTransform->GetTransform().Position();
    cameraTransform->GetTransform().SetPosition({start.x, areas[before]->extraHeight, start.z});
    return true;
}

// The land is new unless another of its zones was open already.
bool OverworldManagerTownhallUpgrade::OpensArea(const ZoneGroupDefinition& group) const {
    // If only the new zone is open, the land counts as new; one other open zone is enough to make
    // it an old land.
    return std::none_of(group.zones.begin(), group.zones.end(),
                        [&](auto& zone) { return zone != lastUpgrade->zoneToUnlock && zone->IsUnlocked(); });
}

Task<> OverworldManagerTownhallUpgrade::ShowWhatIsNew() {
    // In a land that was open before, the camera goes straight to the zone.
    if (areaToUnlock) co_await UnlockArea();
    co_await FlyTo(toUnlock->GetObject());
    Discover();
    toUnlock->ActivateCanvas(true);
    toUnlock->TriggerUnlockAnimation();
    co_await Seconds(1.6f);
    ReturnToCity();
}

void OverworldManagerTownhallUpgrade::ReturnToCity() {
    // A failed Setup comes through here as well, so a purchase with nothing to show is not owed
    // for good.
    Preferences::Delete(owedKey);
    Game().GoToCity();
}

Task<> OverworldManagerTownhallUpgrade::UnlockArea() {
    co_await FlyTo(*areaToUnlock->unlockCameraPosition);
    Discover();
    areaToUnlock->UnlockAnimation();
    co_await Seconds(1);
    Ref<BasePopUp> news = PopupManager::Instance()->OpenPopup("NewItemsUnlockPopup");
    auto& land = *areaToUnlock->zoneGroup;
    news->GetObject().FindBelow("Picture")->Need<Image>().sprite = land.zoneIcon;
    LocalizedLabel::Show(news->GetObject().FindBelow("Name")->Need<Label>(), land.zoneGroupNameLocalizedString);
    // The popup may be gone altogether by the time this is asked, so an empty Ref counts as closed
    // and has to be tested first.
    co_await Until([&] { return !news || news->HasClosed(); });
}

Tween OverworldManagerTownhallUpgrade::FlyTo(const Object& place) {
    AudioSystem::Play(whooshSound, 1, 0.7f, false);
    constexpr float behind = 30; // the camera looks a little ahead
    auto goal = place.GetTransform().Position();
    // Over the map as when a zone is chosen, so that the landmark stays in the picture.
    auto bounds = currentMapInstance->Need<BoxCollider>().GetBounds();
    // For a goal at z 100 the camera heads for z 70; a point outside the map's box is drawn back
    // to its edge.
    return Tween::Move(cameraTransform, bounds.ClosestPoint({goal.x, area->extraHeight, goal.z - behind}), 1)
        .Ease(Ease::InOutCirc);
}

void OverworldManagerTownhallUpgrade::Discover() const { AudioSystem::Play(discoverSound, 0.8f, 1.3f, false); }
