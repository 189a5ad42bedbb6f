/*
 * Loads the definitions from their folders into lists and indexes them by id, once at the start
 * and again at each reload. Awake sets this up and BuildMaps derives the maps from the lists, so
 * the maps are only as fresh as its last call. The lookups then read these maps and lists, while
 * the necronomicon's item also depends on the state of the run.
 */
#include "core/asset_data_manager.h"

#include <charconv>

#include "battle/combatants/ally_scriptable.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/pet_scriptable.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "core/player_state.h"
#include "core/random_extensions.h"
#include "engine/app.h"
#include "engine/json.h"
#include "engine/log.h"
#include "engine/templates.h"
#include "events/map_event_asset.h"
#include "items/item_scriptable.h"
#include "perks/modifiers/modifier.h"
#include "perks/powerups/perk.h"
#include "zones/tower_manager.h"

REFLECTION_TYPE(AssetDataManager, Component, ChestItems, AscendedChestItems, AllAscendedItems, commonItemScriptable,
                uncommonItemScriptable, uncommonVariationItemScriptable, rareItemScriptable, legendaryItemScriptable)

namespace {

template <class Key, class T, class IdOf>
void Index(std::map<Key, Shared<T>>& map, const std::vector<Shared<T>>& all, IdOf idOf) {
    // Emptied first, so that a definition removed before a reload doesn't linger. Since emplace
    // never overwrites, the first of two with one id stays and the second is only logged.
    map.clear();
    for (auto& definition : all) {
        auto [entry, added] = map.emplace(idOf(*definition), definition);
        if (!added) Log::Error(definition->path + " is left out: it has the id of " + entry->second->path);
    }
}

// The zone is the folder below "MapEvents".
std::vector<SerializableListMapEventByZone> EventsByZone(const std::string& folder) {
    std::vector<SerializableListMapEventByZone> zones;
    for (auto& event : Definitions::Folder<MapEventAsset>(folder)) {
        // Skips the folder and its slash. For "MapEvents/Forest/Well" start is 10 and the zone is
        // "Forest". With no further slash find gives npos, and substr takes all the rest, so
        // "MapEvents/Forest" gives "Forest" too.
        auto start = folder.size() + 1;
        auto zone = event->path.substr(start, event->path.find('/', start) - start);
        auto entry = std::find_if(zones.begin(), zones.end(), [&](auto& each) { return each.zone == zone; });
        // insert may move the whole vector, so the entry is taken from its result.
        if (entry == zones.end()) entry = zones.insert(entry, {zone, {}});
        entry->mapEventAssets.push_back(event);
    }
    return zones;
}

int NumberOrZero(const std::string& text) {
    int number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text has to be a number that fits an int: "12" gives 12, but "12a", an empty text
    // or too many digits give 0.
    return error == std::errc() && end == text.data() + text.size() ? number : 0;
}

// Where the run stands; in the arena, who was caught. A riddle is the same at every try.
int PlaceInRun(const PlayerState& state, const EnemyAIBase& enemy) {
    auto kind = state.Rules().kind;
    if (kind == RunKind::Challenge) return 0;
    if (kind == RunKind::Arena) {
        // Unsigned, so that long ids wrap round instead of overflowing. The id "ab" gives 97 * 31
        // + 98 = 3105.
        uint32_t hash = 0;
        for (unsigned char letter : enemy.enemyID) hash = hash * 31 + letter;
        return int(hash);
    }
    // A selected tower goes before the map: its floor alone is the place.
    if (auto* tower = TowerManager::SelectedTowerState()) return tower->CurrentFloor;
    auto& hero = Game().CurrentPlayerState(); // a battle's copy doesn't know its place
    return hero ? hero->playerTileIndex + hero->mapLevel : 0;
}

} // namespace

void AssetDataManager::Awake() {
    // A registry that can't claim the single instance loads nothing and registers no reload.
    if (!ClaimInstance(this)) return;
    App::NowAndOnReload(this, [this] {
        enemyDefinitions = Definitions::Folder<EnemyAIBase>(ENEMY_FOLDER);
        MapEventsByZone = EventsByZone(MAP_EVENTS_FOLDER);
        AllPerks = Definitions::Folder<Perk>(PERKS_FOLDER);
        AllModifiers = Definitions::Folder<Modifier>(MODIFIERS_FOLDER);
        AllPets = Definitions::Folder<PetScriptable>(PETS_FOLDER);
        allAllies = Definitions::Folder<AllyScriptable>(ALLIES_FOLDER);
        townhallUpgradeScriptables = Definitions::Folder<TownHallUpgradeScriptable>(TOWN_HALL_FOLDER);
        BuildMaps();
    });
    // The fields set in the scene are read again on reloads only. If the registry isn't found,
    // they keep their values.
    App::OnReload.Add(this, [this] {
        auto* registry = Templates::Find("Registry");
        if (registry) ReadFields(Type(), this, registry->at("AssetDataManager"), JsonForm::Data);
    });
}

void AssetDataManager::BuildMaps() {
    // Stable, so upgrades of equal priority keep the order in which the folder gave them.
    std::stable_sort(townhallUpgradeScriptables.begin(), townhallUpgradeScriptables.end(),
                     [](auto& a, auto& b) { return a->purchasePriority < b->purchasePriority; });
    Index(enemyDefinitionMap, enemyDefinitions, [](auto& enemy) { return enemy.enemyID; });
    Index(perksByID, AllPerks, [](auto& perk) { return perk.ID; });
    Index(modifiersByID, AllModifiers, [](auto& modifier) { return modifier.ID; });
    Index(petsByID, AllPets, [](auto& pet) { return pet.id; });
    // A pet without an item is filed under -1.
    Index(petsByItemID, AllPets, [](auto& pet) { return pet.petItem ? pet.petItem->ItemID : -1; });
    Index(alliesByID, allAllies, [](auto& ally) { return ally.id; });
}

Shared<EnemyAIBase> AssetDataManager::GetEnemy(const std::string& enemyID) const {
    auto found = enemyDefinitionMap.find(enemyID);
    return found == enemyDefinitionMap.end() ? nullptr : found->second;
}

// The first match in the order of the zones wins. The caller gets a clone, so playing the event
// leaves the shared definition as it was.
std::shared_ptr<MapEventAsset> AssetDataManager::GetMapEvent(std::string_view eventName) const {
    for (auto& zone : MapEventsByZone)
        for (auto& event : zone.mapEventAssets)
            if (event->eventData.eventName == eventName) return event->GetClone();
    return nullptr;
}
std::shared_ptr<MapEventAsset> AssetDataManager::GetMapEvent(float eventId) const {
    for (auto& zone : MapEventsByZone)
        for (auto& event : zone.mapEventAssets)
            if (event->eventData.eventID == eventId) return event->GetClone();
    return nullptr;
}

// The pointer leads into MapEventsByZone, which a reload replaces, so it must not be kept.
const std::vector<Shared<MapEventAsset>>* AssetDataManager::GetMapEventListFromZone(std::string_view zone) const {
    for (auto& entry : MapEventsByZone)
        if (entry.zone == zone) return &entry.mapEventAssets;
    return nullptr;
}

std::vector<Shared<ItemScriptable>> AssetDataManager::GetItemScriptableRandomList(std::string_view rewardType,
                                                                                  bool ignoreRequirement) const {
    auto type = FromName<RewardListType>(rewardType);
    // A copy, so the filter below doesn't thin out the registry's own list. An unknown rewardType
    // falls back to ChestItems and is filtered even when ignoreRequirement is set.
    auto items = type == RewardListType::AscendedChest ? AscendedChestItems : ChestItems;
    if (!type || !ignoreRequirement) std::erase_if(items, [](auto& item) { return !item->CanBeShown(); });
    return items;
}

// Only common enemies leave a choice; each other kind has one fixed item, handed out as a clone.
std::shared_ptr<ItemScriptable> AssetDataManager::GetNecronomiconItemByEnemy(const EnemyAIBase& enemy) const {
    switch (enemy.enemyType) {
    case EnemyType::Common: {
        auto* state = Game().RealCurrentPlayerState(); // none: a rival in the arena's league has caught it
        // Place and seed are added as unsigned numbers, because the arena's hash can be large
        // enough to overflow an int. Place 14 with the GameSeed "1000" gives 1014; a GameSeed that
        // isn't a number counts as 0, and without a state the seed is 0.
        auto seed = state ? uint32_t(PlaceInRun(*state, enemy)) + uint32_t(NumberOrZero(state->GameSeed)) : 0;
        SeededRandom random{int(seed)};
        // The uncommon item fills two of the three places, its variation one.
        return GetRandomScriptable(
            random, std::vector{uncommonItemScriptable, uncommonItemScriptable, uncommonVariationItemScriptable});
    }
    case EnemyType::Companion: return commonItemScriptable->Clone();
    case EnemyType::Elite: return rareItemScriptable->Clone();
    case EnemyType::Boss: return legendaryItemScriptable->Clone();
    }
    // Reached only by an enemyType outside the four cases.
    throw std::logic_error("Should not happen");
}
