/*
 * Finds the tower of the champion who is climbing, works out its height and zone, starts it anew,
 * and draws the curses on offer. Most questions go through SelectedTowerState, which matches the
 * current player state with the account's towers by champion id; on other runs the answers fall
 * back to 0 or the easiest zone. Both curse lists take their numbers from one seeded stream, so
 * the count and order of draws are part of what a seed yields. SetDifficulty and
 * AddAResetToTheCurrentTower save what they change.
 */
#include "zones/tower_manager.h"

#include "core/account.h"
#include "core/asset_data_manager.h"
#include "core/current_run.h"
#include "core/save_manager.h"
#include "core/seed_manager.h"
#include "engine/log.h"
#include "perks/modifiers/modifier.h"
#include "zones/zone_definition.h"

REFLECTION(WeightedTowerNode, void, towerNodeType, weight)
REFLECTION(TowerModifierReward, void, rarity, goldReward)
REFLECTION_TYPE(TowerMapDefinition, Definition, chestPopUp, restPopup, cursedRestPopup, shopPopup, modifierFloor)
REFLECTION_TYPE(TowerManager, Component, towerModifierRewards, allTowerZonesByDifficulty, allFloorTowerMapDefinitions,
                nodesWeightList, totalNodesPerFloor)

namespace {

using Modifiers = std::vector<Shared<Modifier>>;

SeededRandom& CurseStream() { return SeedManager::TileStream(&SeedSubSystem::ModifiersSeededSystem); }

// Of the tower's difficulty; the harder ones stand further down.
Rarity GetFloorModifierRarity(SeededRandom& random) {
    auto zone = Game().CurrentZoneDefinition();
    // Without a zone or lists the answer is COMMON, and no number is taken from the stream.
    if (!zone || zone->allRarityModifiers.empty()) return Rarity::COMMON;
    return zone->allRarityModifiers.back().Get(&random)->rarity;
}

Shared<Modifier> OfType(const Modifiers& modifiers, ModifierType type) {
    auto found =
        std::find_if(modifiers.begin(), modifiers.end(), [&](auto& each) { return each->modifierType == type; });
    return found == modifiers.end() ? nullptr : *found;
}

// Keeps the order of AllModifiersByID. The seeded draws work on this list, so another order gives
// other curses for the same seed.
Modifiers AllOf(Rarity rarity) {
    Modifiers all;
    for (auto& [id, modifier] : AssetDataManager::Instance()->AllModifiersByID())
        if (modifier->rarity == rarity) all.push_back(modifier);
    return all;
}

} // namespace

void TowerManager::Awake() {
    if (!ClaimInstance(this)) GetObject().Destroy();
}

TowerState* TowerManager::TowerOf(const PlayerStateData& champion) {
    for (auto& tower : Account().AllTowerStates)
        if (tower.Champion && tower.Champion->id == champion.id) return &tower;
    return nullptr;
}

TowerState* TowerManager::SelectedTowerState() {
    auto* game = GameManager::Instance();
    if (!game || !game->CurrentPlayerState() || !game->CurrentPlayerState()->isChampion) return nullptr;
    return TowerOf(*game->CurrentPlayerState());
}

int TowerManager::Resets() {
    auto* tower = SelectedTowerState();
    return tower ? tower->TotalResets : 0;
}

int TowerManager::Height() {
    auto* tower = SelectedTowerState();
    // A reset counts as all floors: with 10 floor definitions, 2 resets and floor 3 the height is
    // 2 * 10 + 3 = 23.
    return tower ? tower->TotalResets * int(Instance()->allFloorTowerMapDefinitions.size()) + tower->CurrentFloor : 0;
}

const TowerZoneDefinition& TowerManager::CurrentTowerZone() const {
    auto* tower = SelectedTowerState();
    int hardest = int(allTowerZonesByDifficulty.size()) - 1;
    // A level beyond the list picks the hardest zone, as 5 does with three zones (index 2). The
    // list must hold at least one zone.
    return *allTowerZonesByDifficulty.at(size_t(tower ? std::clamp(tower->TowerDifficultyLevel, 0, hardest) : 0));
}

void TowerManager::SetDifficulty(const PlayerStateData& champion, const ZoneDefinition& zone) {
    auto* tower = TowerOf(champion);
    if (!tower) return;
    auto& zones = allTowerZonesByDifficulty;
    // Compares addresses, so the zone must be the very asset from the list; a Clone of it counts
    // as unknown and sets level 0.
    auto found = std::find_if(zones.begin(), zones.end(), [&](auto& each) { return each.get() == &zone; });
    if (found == zones.end()) Log::Error(zone.path + " is no tower; the easiest one is climbed");
    tower->TowerDifficultyLevel = found == zones.end() ? 0 : int(found - zones.begin());
    Game().saveManager->SaveGameState();
}

void TowerManager::AddAResetToTheCurrentTower() {
    auto* tower = SelectedTowerState();
    if (!tower) return;
    tower->Initialized = false;
    // Champion is set here, because TowerOf passes over towers without one.
    tower->Champion->lastPopupOpened.reset();
    tower->Champion->mapLevel = 0;
    tower->AcknowledgedNodifiersFloors.clear();
    tower->CurrentFloor = 0;
    tower->VisitedNodes.clear();
    tower->TotalResets++;
    Game().saveManager->SaveGameState();
}

std::vector<int> TowerManager::GetCurrentFloorModifiers(const std::vector<ModifierType>& exceptList) const {
    auto& carried = Hero().AllModifiers;
    auto& random = CurseStream();
    constexpr int ofTheFirstOffer = 20; // numbers, at most: those in place of it come after them
    for (int used = 0; !exceptList.empty() && used < ofTheFirstOffer; used++) random.Next();
    Modifiers offered, drawn;
    // Each round rolls a rarity anew and either adds one curse or rules out its pick. The loop
    // stops early, with one curse or none, when the rolled rarity has no candidate left.
    while (offered.size() < 2) {
        auto candidates = AllOf(GetFloorModifierRarity(random));
        std::erase_if(candidates, [&](auto& each) {
            return std::find(exceptList.begin(), exceptList.end(), each->modifierType) != exceptList.end() ||
                   std::find(drawn.begin(), drawn.end(), each) != drawn.end() || OfType(offered, each->modifierType);
        });
        if (candidates.empty()) break;
        auto picked = GetRandom(random, candidates);
        // Noted before it may be replaced: a pick that leads to nothing is then no candidate in
        // the next round, which is what lets the loop end.
        drawn.push_back(picked);

        if (auto owned = OfType(carried, picked->modifierType)) {
            // If the hero has the type at its strongest, picked turns null, and the first
            // candidate of a type not carried steps in without another draw.
            picked = owned->Stronger();
            // At its strongest another one comes instead.
            for (auto& each : candidates)
                if (!picked && !OfType(carried, each->modifierType)) picked = each;
        }
        if (!picked) continue;
        drawn.push_back(picked);
        offered.push_back(picked);
    }
    std::vector<int> ids;
    for (auto& modifier : offered) ids.push_back(modifier->ID);
    return ids;
}

std::vector<int> TowerManager::GetAllNotOwnedModifiers(Rarity rarity) const {
    auto& random = CurseStream();
    std::vector<std::pair<float, Shared<Modifier>>> shuffled;
    // Carried types use up a number as well and are dropped only after sorting, so what the hero
    // carries doesn't change the order of the rest. Keys 0.7, 0.2, 0.5 for ids 1, 2, 3 give 2, 3,
    // 1; with the type of 3 carried, 2, 1.
    for (auto& modifier : AllOf(rarity)) shuffled.emplace_back(float(random.NextDouble()), modifier);
    // Looks at the key alone. Comparing whole pairs would settle ties by pointer, which differs
    // from one start of the game to the next.
    std::stable_sort(shuffled.begin(), shuffled.end(), [](auto& a, auto& b) { return a.first < b.first; });
    std::vector<int> ids;
    for (auto& [key, modifier] : shuffled)
        if (!OfType(Hero().AllModifiers, modifier->modifierType)) ids.push_back(modifier->ID);
    return ids;
}

// The first entry for the rarity counts; a rarity without an entry is worth nothing.
float TowerManager::GetModifierGoldReward(const Modifier& modifier) const {
    for (auto& reward : towerModifierRewards)
        if (reward.rarity == modifier.rarity) return reward.goldReward;
    return 0;
}
