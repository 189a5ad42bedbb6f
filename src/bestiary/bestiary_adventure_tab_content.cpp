/*
 * Builds a row of buttons, one for each land, and shows beneath it either the inhabitants of the
 * chosen land or the steps that open it. OpenTab rebuilds the buttons before it picks a land,
 * because ChangeZoneType goes through them to set highlight and dot. The choice is kept in the
 * preferences by name and restored on the next opening. The same test for news feeds the dots on
 * the buttons and the one on the tab.
 */
#include "bestiary/bestiary_adventure_tab_content.h"

#include "app/hint.h"
#include "bestiary/bestiary_adventure_unlocked_zone_tab_content.h"
#include "bestiary/bestiary_events.h"
#include "bestiary/bestiary_manager.h"
#include "bestiary/bestiary_steps_to_unlock_item.h"
#include "bestiary/discoveries.h"
#include "engine/palette.h"
#include "engine/storage/preferences.h"
#include "engine/ui/button.h"
#include "zones/zone_manager.h"

REFLECTION_TYPE(BestiaryAdventureZoneTabButton, Component, tabButton, zoneIcon, selectedView, lockedViewContainer,
                lockIcon, notificationIcon)
REFLECTION_TYPE(BestiaryAdventureTabContent, BestiaryMainTab, zoneTabButtonsContainer,
                adventureUnlockedZoneTabContentInfo, adventureLockedZoneTabContentInfo, stepsToUnlockItemContainter)

// Where the player can look at it: some are met up the clock long before their land opens.
static bool HasNews(const ZoneGroupDefinition& land) {
    // One open time of day with one foe that has news is enough. The lock is tested first, so the
    // foes of a closed zone aren't looked at.
    return std::ranges::any_of(land.zones, [&](auto& zone) {
        return zone->IsUnlocked() &&
               std::ranges::any_of(BestiaryManager::Instance()->EnemiesOf(land.zoneGroupName, zone->zoneName),
                                   [](auto& enemy) { return Discoveries::HasNews(*enemy); });
    });
}

// ---- The button of a land

void BestiaryAdventureZoneTabButton::Setup(Shared<::ZoneGroupDefinition> zoneGroup) {
    ZoneGroupDefinition = std::move(zoneGroup);
    // Reading a foe's page can use up the land's last news, so the dot is worked out again on the
    // way back.
    CityBus().AddEventListener<OnBestiaryReturnNPCExtraInfoRequestEvent>(this,
                                                                         &BestiaryAdventureZoneTabButton::RefreshView);
    RefreshView();
}

void BestiaryAdventureZoneTabButton::RefreshView() {
    bool isKnown = ZoneGroupDefinition->IsKnown(), isUnlocked = ZoneGroupDefinition->IsUnlocked();
    zoneIcon->sprite = ZoneGroupDefinition->zoneIcon;
    // Three looks: an open land has the default colour, one that is known but closed is tinted,
    // and an unknown one is a black silhouette.
    zoneIcon->color = isUnlocked ? Color() : isKnown ? Palette::Get("Jelly") : Color(0, 0, 0, 1);
    lockedViewContainer->SetActive(!isUnlocked);
    lockIcon->SetActive(!isUnlocked);
    // This depends on isKnown, not on isUnlocked: a land that is known but closed gets no message
    // here, and choosing it leads to its steps.
    LockWith(*tabButton, isKnown ? LocalizedText() : LocalizedText{"Bestiary", "book_zone_locked"});
    notificationIcon->SetActive(HasNews(*ZoneGroupDefinition));
}

// ---- The view

bool BestiaryAdventureTabContent::HasPendingChanges() {
    return std::ranges::any_of(ZoneManager::Instance()->allZones, [](auto& land) { return HasNews(*land); });
}

void BestiaryAdventureTabContent::OpenTab() {
    BestiaryMainTab::OpenTab();
    PopulateZoneButtons();
    auto& lands = ZoneManager::Instance()->allZones;
    auto last = std::ranges::find(lands, Preferences::GetText(SAVED_CURRENT_SELECTED_ZONE_DEFINITION_KEY),
                                  [](auto& group) { return group->zoneGroupName; });
    // Nothing is found before the first choice, or when the saved name no longer belongs to a
    // land. The first land then stands in, so the list must not be empty.
    ChangeZoneType(last == lands.end() ? lands.front() : *last);
}

void BestiaryAdventureTabContent::PopulateZoneButtons() {
    zoneTabButtonsContainer->DestroyChildren();
    // The references point at the children just destroyed and have to go with them.
    AllZoneTabButtons.clear();
    for (auto& group : ZoneManager::Instance()->allZones) {
        auto* object = Object::Instantiate("Bestiary/LandButton", zoneTabButtonsContainer.Get());
        auto* button = object->Get<BestiaryAdventureZoneTabButton>();
        button->Setup(group);
        button->tabButton->OnClick.Add(this, [this, group] { OnZoneTabButtonTappedHandler(group); });
        AllZoneTabButtons.push_back(button);
    }
}

void BestiaryAdventureTabContent::OnZoneTabButtonTappedHandler(const Shared<ZoneGroupDefinition>& zoneGroup) {
    // A tap on the land already shown does nothing. OpenTab calls ChangeZoneType directly, so
    // reopening the tab on the same land still fills it anew.
    if (zoneGroup != currentSelectedZone) ChangeZoneType(zoneGroup);
}

void BestiaryAdventureTabContent::ChangeZoneType(const Shared<ZoneGroupDefinition>& zoneGroup) {
    currentSelectedZone = zoneGroup;
    Preferences::SetText(SAVED_CURRENT_SELECTED_ZONE_DEFINITION_KEY, zoneGroup->zoneGroupName);
    bool isUnlocked = zoneGroup->IsUnlocked();
    adventureLockedZoneTabContentInfo->SetActive(!isUnlocked);
    // It must be active before Setup runs, because the list of foes isn't filled while the object
    // is inactive.
    adventureUnlockedZoneTabContentInfo->GetObject().SetActive(isUnlocked);
    if (isUnlocked) adventureUnlockedZoneTabContentInfo->Setup(zoneGroup);
    else BestiaryStepsToUnlockItem::ShowAll(zoneGroup->bestiaryStepsToUnlock, *stepsToUnlockItemContainter);
    // Every button is refreshed, not just the chosen one: Setup marks the page being left as seen,
    // which can clear the dot of the previous land. So this has to follow it.
    for (auto& button : AllZoneTabButtons) {
        button->ChangeSelectionView(button->ZoneGroupDefinition == zoneGroup);
        button->RefreshView(); // a look at a land takes its dot away
    }
}
