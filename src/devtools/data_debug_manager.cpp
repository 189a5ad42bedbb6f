/*
 * Groups the gathered runs by zone and lets the drop-down choose which group is shown. ShowZone
 * hands the group to the run list, its first run to the map panel and its totals to the
 * statistics. A click on a row travels from the row through the run panel to the manager, which
 * gives that run's maps to the map panel. Each Setup replaces what its panel showed before.
 */
#include "devtools/data_debug_manager.h"

#include "core/asset_data_manager.h"
#include "core/character_stats.h"
#include "engine/numbers.h"
#include "engine/ui/drop_down.h"
#include "items/backpack_inventory.h"
#include "items/item_data.h"
#include "perks/powerups/perk.h"
#include "perks/powerups/perk_view.h"
#include "zones/zone_manager.h"

REFLECTION_TYPE(DataDebugWinStats, Component, totalRuns, winRate)
REFLECTION_TYPE(DataDebugRunView, Component, button, label)
REFLECTION_TYPE(DataDebugRunPanel, Component, runView, runContainer)
REFLECTION_TYPE(DataDebugPerkPanel, Component, perkView, perkContainer)
REFLECTION_TYPE(DataDebugEnemyData, Component, enemyNameLabel, enemyDamageNameLabel)
REFLECTION_TYPE(DataDebugEnemyPanel, Component, enemyDataTemplate, enemyDataContainer)
REFLECTION_TYPE(DataDebugMapPanel, Component, nextMap, prevMap, inventory, enemyPanel, perkPanel, MapLabel, PlayerHP,
                PlayerLvl)
REFLECTION_TYPE(DataDebugManager, Component, statsPanel, mapPanel, runPanel, dropDown)

void DataDebugManager::Start() {
    // Without a gatherer RunData stays empty, and ShowZone then hides the three panels for
    // whichever zone is chosen.
    if (auto* gatherer = RunGathererManager::Instance())
        for (auto& run : gatherer->allRuns) RunData[run.zone].push_back(run);
    for (auto& group : ZoneManager::Instance()->allZones)
        for (auto& zone : group->zones) dropDown->AddOption(zone->zoneName);
    dropDown->OnChanged.Add(this, &DataDebugManager::ShowZone);
    runPanel->OnRunDataChanged.Add(this, [this](const GathererRunData& run) { mapPanel->Setup(run.maps); });
    ShowZone(0);
}

void DataDebugManager::ShowZone(int index) {
    auto found = RunData.find(dropDown->Options().at(size_t(index)).text);
    bool hasRuns = found != RunData.end();
    // The casts give the three panels one common type, which the braced list needs.
    for (Component* panel : {(Component*)statsPanel.Get(), (Component*)mapPanel.Get(), (Component*)runPanel.Get()})
        panel->GetObject().SetActive(hasRuns);
    if (!hasRuns) return;
    auto& runs = found->second;
    runPanel->Setup(runs);
    // A zone gets its entry only when Start pushes a run into it, so the list is never empty here:
    // front() is valid and the rate below never divides by 0.
    mapPanel->Setup(runs.front().maps);
    auto wins = float(std::ranges::count(runs, true, &GathererRunData::won));
    // Three wins in four runs give a rate of 0.75.
    statsPanel->Setup(float(runs.size()), wins / float(runs.size()));
}

void DataDebugWinStats::Setup(float runCount, float rate) {
    totalRuns->text = NumberText(runCount);
    winRate->text = NumberText(rate * 100, 0) + "%";
}

void DataDebugRunPanel::Setup(const std::vector<GathererRunData>& gathererRun) {
    // Old rows go first, or the runs of the zone before would stay above the new ones.
    runContainer->DestroyChildren();
    for (auto& run : gathererRun) {
        auto* row = runView.Instantiate<DataDebugRunView>(runContainer.Get());
        row->Setup(run);
        row->OnViewRun.Add(this, [this](const GathererRunData& chosen) { OnRunDataChanged.Raise(chosen); });
    }
}

void DataDebugRunView::Setup(const GathererRunData& runData) {
    data = runData;
    button->OnClick.Add(this, [this] { OnViewRun.Raise(data); });
    label->text = data.won ? "Won" : "Lost";
}

void DataDebugPerkPanel::Setup(const std::vector<int>& perkIds) {
    perkContainer->DestroyChildren();
    auto& known = AssetDataManager::Instance()->AllPerks;
    for (int id : perkIds) {
        // An ID that is unknown or belongs to a hidden perk is passed over, so fewer views than
        // IDs may appear.
        auto perk = std::ranges::find_if(known, [id](auto& each) { return !each->Hidden && each->ID == id; });
        if (perk != known.end()) perkView.Instantiate<PerkView>(perkContainer.Get())->Setup(*perk);
    }
}

void DataDebugEnemyPanel::Setup(const std::vector<GathererEnemyDamage>& battles) {
    enemyDataContainer->DestroyChildren();
    for (auto& battle : battles)
        enemyDataTemplate.Instantiate<DataDebugEnemyData>(enemyDataContainer.Get())
            ->Setup(battle.enemyName, NumberText(battle.damage));
}

void DataDebugEnemyData::Setup(const std::string& name, const std::string& damage) {
    enemyNameLabel->text = name;
    enemyDamageNameLabel->text = damage;
}

void DataDebugMapPanel::Awake() {
    nextMap->OnClick.Add(this, &DataDebugMapPanel::NextMap);
    prevMap->OnClick.Add(this, &DataDebugMapPanel::PrevMap);
}

void DataDebugMapPanel::Setup(std::vector<GathererMapData> maps) {
    // Taken by value and moved in, so paging does not depend on the run list staying alive.
    allMaps = std::move(maps);
    currentIndex = 0;
    UpdateView();
}

void DataDebugMapPanel::Move(int step) {
    // With three maps the index stays within 0 to 2, and stepping past an end just redraws the
    // same map. The outer max keeps the upper bound at 0 when there are no maps, as clamp must not
    // get a bound below its lower one.
    currentIndex = std::clamp(currentIndex + step, 0, std::max(int(allMaps.size()) - 1, 0));
    UpdateView();
}

void DataDebugMapPanel::UpdateView() {
    // Returns before the list is indexed; a later Setup with maps shows the panel again.
    if (allMaps.empty()) return GetObject().SetActive(false);
    GetObject().SetActive(true);
    auto& map = allMaps[size_t(currentIndex)];
    MapLabel->text = "Map Level " + std::to_string(currentIndex);
    enemyPanel->Setup(map.enemyDamages);
    perkPanel->Setup(map.perks);
    PlayerLvl->text = std::to_string(map.playerLevel);
    PlayerHP->text = NumberText(map.playerHP) + " / " + NumberText(map.playerMaxHP);

    auto fakeStats = std::make_shared<CharacterStats>();
    // These stats are made only for this view and carry nothing from the run but its deck.
    fakeStats->EnergyDeckStored = map.currentDeck;
    std::vector<ItemSerializableData> items;
    // inventoryIDs, itemSlotX and itemSlotY run in parallel: entry i of all three describes one
    // item, so they must be equally long.
    for (size_t i = 0; i < map.inventoryIDs.size(); i++)
        items.push_back(ItemSerializableData::Create({map.itemSlotX[i], map.itemSlotY[i]}, map.inventoryIDs[i]));
    inventory->Setup(*ItemData::CreateInstance({3, 2}, items), nullptr, fakeStats, false);
    // The bag is only to be looked at, so nothing in it may be dragged.
    inventory->SetItemsGrabbeable(false);
}
