/*
 * Shows the foes of an open land at one time of day, with the runs and wins there, and remembers
 * the chosen time for each land. Setup and a tap on a time button both lead to ChangeDifficulty,
 * which saves the choice and refills statistics, list and highlights. The vector page holds the
 * foes on display, and it is what gets marked as seen when the player moves on, so marking has to
 * come before the page is replaced.
 */
#include "bestiary/bestiary_adventure_unlocked_zone_tab_content.h"

#include "battle/combatants/enemy_ai_base.h"
#include "bestiary/bestiary_events.h"
#include "bestiary/bestiary_grid_item.h"
#include "bestiary/bestiary_manager.h"
#include "bestiary/discoveries.h"
#include "core/game_manager.h"
#include "core/save_manager.h"
#include "engine/storage/preferences.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/recycling_list.h"
#include "zones/zone_definition.h"

REFLECTION_TYPE(BestiaryAdventureZoneDifficultySelectionButton, Component, tabButton, selectedView, lockedViewContainer,
                lockIcon, allZoneIcons)
REFLECTION_TYPE(BestiaryAdventureUnlockedZoneTabContent, Component, zoneNameLabel, zoneRunsLabel, zoneWinsLabel,
                difficultySelectionContainer, npcCollection)

// ---- A time of day

std::vector<Ref<BestiaryAdventureZoneDifficultySelectionButton>>
BestiaryAdventureZoneDifficultySelectionButton::ShowAll(const ZoneGroupDefinition& zoneGroup, Object& container,
                                                        const char* templatePath) {
    // The old buttons are destroyed here, so references from an earlier call are of no use
    // afterwards and callers take the returned ones.
    container.DestroyChildren();
    std::vector<Ref<BestiaryAdventureZoneDifficultySelectionButton>> buttons;
    for (auto& zone : zoneGroup.zones) {
        auto* object = Object::Instantiate(templatePath, &container);
        buttons.push_back(object->Get<BestiaryAdventureZoneDifficultySelectionButton>());
        buttons.back()->Setup(zone);
    }
    return buttons;
}

void BestiaryAdventureZoneDifficultySelectionButton::Setup(Shared<ZoneDefinition> zone) {
    BestiaryZoneDifficulty = std::move(zone);
    bool isUnlocked = BestiaryZoneDifficulty->IsUnlocked();
    lockedViewContainer->SetActive(!isUnlocked);
    lockIcon->SetActive(!isUnlocked);
    for (auto& icon : allZoneIcons) icon->sprite = BestiaryZoneDifficulty->zoneDifficultyIcon;
}

// ---- The land

void BestiaryAdventureUnlockedZoneTabContent::Awake() {
    // A foe that was just looked at may have lost its mark, so the list is built again on return,
    // without the Refill that ChangeDifficulty adds.
    CityBus().AddEventListener<OnBestiaryReturnNPCExtraInfoRequestEvent>(
        this, &BestiaryAdventureUnlockedZoneTabContent::PopulateNPCCollection);
}

// One preference holds the choices for all lands, as a map from the land's name to the zone's
// name.
BestiaryAdventureUnlockedZoneTabContent::ZoneNamesByGroup BestiaryAdventureUnlockedZoneTabContent::SavedZoneNames() {
    ZoneNamesByGroup names;
    FromSaveText(Preferences::GetText(SAVED_CURRENT_SELECTED_ZONE_DIFFICULTY_DEFINITION_KEY), names);
    return names;
}

void BestiaryAdventureUnlockedZoneTabContent::Setup(const Shared<ZoneGroupDefinition>& newZoneGroup) {
    // A move to another land counts as turning the page, while opening the same land again does
    // not. The old foes are still in page here, since ChangeDifficulty replaces them further down.
    if (zoneGroup != newZoneGroup) MarkAsSeenAllEnemiesInThePage();
    zoneGroup = newZoneGroup;
    difficultyButtons =
        BestiaryAdventureZoneDifficultySelectionButton::ShowAll(*zoneGroup, *difficultySelectionContainer);
    for (auto& button : difficultyButtons)
        button->tabButton->OnClick.Add(
            this, [this, zone = button->BestiaryZoneDifficulty] { OnZoneDifficultyTabButtonTappedHandler(zone); });
    auto saved = SavedZoneNames();
    auto* last = saved.Find(zoneGroup->zoneGroupName);
    // Without a saved name, or with one that fits no zone, nothing matches and the land's first
    // zone is taken. A land therefore needs at least one zone.
    auto zone = std::ranges::find_if(zoneGroup->zones, [last](auto& each) { return last && each->zoneName == *last; });
    ChangeDifficulty(zone == zoneGroup->zones.end() ? zoneGroup->zones.front() : *zone);
}

void BestiaryAdventureUnlockedZoneTabContent::OnZoneDifficultyTabButtonTappedHandler(
    const Shared<ZoneDefinition>& zone) {
    // First the old page, then the change: afterwards page would already hold the foes of the new
    // time.
    MarkAsSeenAllEnemiesInThePage();
    if (zone != currentBestiaryZoneDifficulty) ChangeDifficulty(zone);
}

void BestiaryAdventureUnlockedZoneTabContent::ChangeDifficulty(const Shared<ZoneDefinition>& zone) {
    currentBestiaryZoneDifficulty = zone;
    // The whole map is read, one entry changed and all of it written back, so the choices made for
    // other lands survive.
    auto saved = SavedZoneNames();
    saved[zoneGroup->zoneGroupName] = zone->zoneName;
    Preferences::SetText(SAVED_CURRENT_SELECTED_ZONE_DIFFICULTY_DEFINITION_KEY, ToSaveText(saved));
    UpdateStats();
    PopulateNPCCollection();
    npcCollection->Refill(); // from the top
    for (auto& button : difficultyButtons) button->ChangeSelectionView(button->BestiaryZoneDifficulty == zone);
}

void BestiaryAdventureUnlockedZoneTabContent::UpdateStats() {
    LocalizedLabel::Show(*zoneNameLabel, currentBestiaryZoneDifficulty->zoneTitle);
    auto& groups = Discoveries::Book().BestiaryAdventureZonesGameState.AllBestiaryZoneGameStateDataByZoneGroupNameMap;
    auto* group = groups.Find(zoneGroup->zoneGroupName);
    // Either level may be missing when nothing was recorded yet; the labels then say 0.
    auto* zone =
        group ? group->AllBestiaryZoneGameStateDataByZoneMap.Find(currentBestiaryZoneDifficulty->zoneName) : nullptr;
    LocalizedLabel::Show(*zoneRunsLabel, {"Bestiary", "book_runs", {zone ? zone->Runs : 0}});
    LocalizedLabel::Show(*zoneWinsLabel, {"Bestiary", "book_wins", {zone ? zone->Wins : 0}});
}

void BestiaryAdventureUnlockedZoneTabContent::PopulateNPCCollection() {
    if (!currentBestiaryZoneDifficulty || !IsActive()) return; // the page of a foe may lie over another view
    page = BestiaryManager::Instance()->EnemiesOf(zoneGroup->zoneGroupName, currentBestiaryZoneDifficulty->zoneName);
    std::erase_if(page, [](auto& enemy) { return !enemy->showInBestiary; });
    // Being stable, this keeps the order within both groups: of A, B, C, D with B and D known, the
    // result is B, D, A, C.
    std::ranges::stable_partition(page, [](auto& enemy) { return Discoveries::Knows(*enemy); });
    npcCollection->Show(page, [this](Object& row, const Shared<EnemyAIBase>& enemy) {
        // The row keeps the foe's id by value, while land and time are read when it is tapped.
        row.Need<BestiaryGridItem>().Setup(enemy, [this, id = enemy->enemyID] {
            CityBus().Dispatch(OnBestiaryOpenNPCExtraInfoRequestEvent{
                {}, id, zoneGroup->zoneGroupName, currentBestiaryZoneDifficulty});
        });
    });
}

// Who was new on a page that the player turns isn't any more, if there are stories of him to be told.
void BestiaryAdventureUnlockedZoneTabContent::MarkAsSeenAllEnemiesInThePage() {
    // On the very first Setup no page was shown yet, so there is nothing to mark or save.
    if (!currentBestiaryZoneDifficulty) return;
    for (auto& enemy : page) {
        if (!Discoveries::Knows(*enemy)) continue;
        // The state is used without a test for null, which relies on a known foe having one.
        auto& state = *Discoveries::Of(*enemy);
        auto& stories = state.LoreQuestStatesByQuestID;
        bool allSeen =
            std::all_of(stories.begin(), stories.end(), [](auto& story) { return story.second.HasSeenByTheUser; });
        // An unseen sheet with all stories seen is left alone, and so is one without stories, as
        // all_of is true for an empty list. Such a foe stays new until its own page is opened.
        // With two stories, one of them unseen, the sheet and both stories are marked.
        if (!state.HasSeenEnemySheet && allSeen) continue;
        state.HasSeenEnemySheet = true;
        for (auto& [id, story] : stories) story.HasSeenByTheUser = true;
    }
    // Saved once after the loop, not for each foe.
    Game().saveManager->SaveGameState();
}
