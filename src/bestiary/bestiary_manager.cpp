/*
 * Links the game's definitions with the player's book of discoveries. SanitizeBestiaryState first
 * indexes the foes, classes, drops and zones and makes the stories, then gives the saved book an
 * entry for everything it can show. From Awake on, listeners write what happens in play into that
 * book: first meetings, kills and claimed stories. They look entries up and never add them, so
 * what has no entry is ignored, and the book has to be filled before play can leave a trace in it.
 */
#include "bestiary/bestiary_manager.h"

#include "battle/combatants/enemy_ai_base.h"
#include "bestiary/discoveries.h"
#include "classes/class_scriptable.h"
#include "core/asset_data_manager.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"
#include "perks/powerups/perk.h"
#include "zones/zone_manager.h"

REFLECTION_TYPE(BestiaryManager, Component)

namespace {

// Keeps the order of first appearance, and compares by pointer.
void AddOnce(BestiaryManager::Enemies& enemies, const Shared<EnemyAIBase>& enemy) {
    if (std::ranges::find(enemies, enemy) == enemies.end()) enemies.push_back(enemy);
}

void AddEnemiesOf(const ZoneDefinition& zone, BestiaryManager::Enemies& enemies) {
    for (auto& level : zone.mapDefinitions) {
        for (auto& tile : level->encounterTiles.list) AddOnce(enemies, tile->enemy);
        // A second walk over the same tiles, so that all foes of a level's tiles stand before the
        // allies they bring along.
        for (auto& tile : level->encounterTiles.list)
            for (auto& ally : tile->enemy->alliesDefinition.list) AddOnce(enemies, ally->enemy);
    }
    for (auto& enemy : zone.ExtraEnemiesForBestiary) AddOnce(enemies, enemy);
}

// Looks up without adding a key, as operator[] would. The empty value is static, so the returned
// reference stays valid when nothing is found.
template <class Map, class Key> const auto& FindOrNone(const Map& map, const Key& key) {
    static const typename Map::mapped_type none;
    auto found = map.find(key);
    return found == map.end() ? none : found->second;
}

} // namespace

void BestiaryManager::Awake() {
    // Without the claim no listeners are added; two managers listening at once would count each
    // kill twice.
    if (!ClaimInstance(this)) return;
    Discover();
}

// All definitions stand when the first account is there.
void BestiaryManager::Index() {
    // Makes repeated calls harmless: a second pass would give each foe and class another two
    // stories.
    if (!enemies.empty()) return;
    for (auto& enemy : AssetDataManager::Instance()->enemyDefinitions) {
        if (!enemy->showInBestiary) continue;
        enemies.push_back(enemy);
        AddStories<EnemyLoreQuestDefinition>(enemy->enemyID, enemy->localizedEnemyName);
        // A level without a drop table counts as an empty list, and a foe that drops the same card
        // at several levels is listed once for it.
        for (auto& level : enemy->baseStatsPerLevel)
            for (auto& drop : level.rewards.drops ? level.rewards.drops->drops : std::vector<EnemyDropChance>())
                if (drop.item) AddOnce(droppedBy[drop.item->ItemID], enemy);
    }
    for (auto& [id, heroClass] : Game().DeravClasses()) {
        if (!heroClass->ShowsInBestiary) continue;
        classes.push_back(heroClass);
        AddStories<ClassLoreQuestDefinition>(std::string(NameOf(id)), heroClass->localizedClassName);
    }
    for (auto& group : ZoneManager::Instance()->allZones)
        for (auto& zone : group->zones) {
            // Each zone goes into two indexes: one merges all zones of a group, the other keeps
            // the zone apart under the pair of both names.
            AddEnemiesOf(*zone, byGroup[group->zoneGroupName]);
            AddEnemiesOf(*zone, byZone[{group->zoneGroupName, zone->zoneName}]);
        }
}

// Two for everybody: a short one, and a long one after it.
template <class Owner> void BestiaryManager::AddStories(const std::string& ownerId, const LocalizedText& ownerName) {
    constexpr bool ofEnemy = std::is_same_v<Owner, EnemyLoreQuestDefinition>;
    const std::string id = ofEnemy ? "Lore_Quest_Of_Enemy: " : "Lore_Quest_Of_Class: ", kind = ofEnemy ? "kill" : "win";
    // Makes the owner's list on first use. Its size before the push at the end is the index of the
    // story being built, so 0 is the short one and 1 the long one.
    auto& stories = (ofEnemy ? enemyStories : classStories)[ownerId];
    // A foe pays 100 for 10 kills and 500 for 50; a class pays 500 for 10 wins and 1000 for 50.
    for (auto [target, gold] : {std::pair{10, ofEnemy ? 100 : 500}, {50, ofEnemy ? 500 : 1000}}) {
        auto story = std::make_shared<Owner>();
        story->OwnerID = ownerId;
        // The saved state of the story is kept under this text, for a foe "wolf"
        // "Lore_Quest_Of_Enemy: wolf Index: 0". Another wording or order would no longer find the
        // claims already saved.
        story->questID = id + ownerId + " Index: " + std::to_string(stories.size());
        story->targetProgress = target;
        story->title = {"Quests", "story_" + kind + "_title"};
        const char* count = stories.empty() ? "_desc" : "_more_desc"; // it begins when the first one is claimed
        story->description = {"Quests", "story_" + kind + count, {target, ownerName}};
        story->questIcon = SpriteRef(ofEnemy ? "sticker:open-book" : "sticker:laurels");
        if constexpr (ofEnemy) {
            auto tracker = std::make_unique<QuestKillMonsterTracker>();
            tracker->monstersToKill = {ownerId};
            story->questTracker = std::move(tracker);
        } else {
            auto tracker = std::make_unique<QuestAnyClearZoneTracker>();
            tracker->classesToTrack = {ownerId};
            story->questTracker = std::move(tracker);
        }
        auto reward = std::make_unique<QuestCoinsReward>();
        reward->description = {"Quests", "reward_gold"};
        reward->goldToAdd = gold;
        story->questReward = std::move(reward);
        // The long story requires the short one; the first has no requirement.
        if (!stories.empty()) story->questRequirements = {stories[0]->questID};
        stories.push_back(std::move(story));
    }
}

const BestiaryManager::Enemies& BestiaryManager::EnemiesOf(const std::string& zoneGroupName) const {
    return FindOrNone(byGroup, zoneGroupName);
}
const BestiaryManager::Enemies& BestiaryManager::EnemiesOf(const std::string& zoneGroupName,
                                                           const std::string& zoneName) const {
    return FindOrNone(byZone, std::pair{zoneGroupName, zoneName});
}
const BestiaryManager::Enemies& BestiaryManager::EnemiesThatDrop(const ItemScriptable& item) const {
    return FindOrNone(droppedBy, item.ItemID);
}
const LoreQuests& BestiaryManager::StoriesOf(const EnemyAIBase& enemy) const {
    return FindOrNone(enemyStories, enemy.enemyID);
}
const LoreQuests& BestiaryManager::StoriesOf(const ClassScriptable& heroClass) const {
    return FindOrNone(classStories, std::string(NameOf(heroClass.Class)));
}

// In the zone manager's order, and empty for a foe that no zone lists. Foes are matched by enemyID
// here, not by pointer.
std::vector<std::string> BestiaryManager::ZoneGroupsOf(const EnemyAIBase& enemy) const {
    std::vector<std::string> names;
    for (auto& group : ZoneManager::Instance()->allZones)
        if (std::ranges::any_of(EnemiesOf(group->zoneGroupName),
                                [&](auto& member) { return member->enemyID == enemy.enemyID; }))
            names.push_back(group->zoneGroupName);
    return names;
}

// Brings the saved book in line with the definitions. Missing entries are added, those already
// there keep their values, and foes that are no longer shown are removed, so it can run again on
// the same book.
void BestiaryManager::SanitizeBestiaryState() {
    Index();
    auto& book = Discoveries::Book();
    auto addStories = [](LoreQuestStates& states, const LoreQuests& stories) {
        for (auto& story : stories) {
            // The bare index is there for its effect: it adds an empty state when there is none.
            // Claim uses Find, so a story without a state could not be marked as claimed.
            states[story->questID];
            story->Activate();
        }
    };
    for (auto& heroClass : classes)
        addStories(book.BestiaryClassesGameState.ClassStatesByClassType[std::string(NameOf(heroClass->Class))]
                       .LoreQuestStatesByQuestID,
                   StoriesOf(*heroClass));

    auto& known = book.BestiaryAdventureZonesGameState.EnemiesDatabaseByEnemyIDMap;
    for (auto& enemy : enemies) addStories(known[enemy->enemyID].LoreQuestStatesByQuestID, StoriesOf(*enemy));
    // The names are gathered first and removed afterwards, because removing while walking the map
    // could invalidate the iteration.
    std::vector<std::string> gone;
    // Index gives stories to each foe it shows, so an id without stories is one that the book no
    // longer shows.
    for (auto& [id, state] : known)
        if (!enemyStories.contains(id)) gone.push_back(id);
    for (auto& id : gone) known.Remove(id);

    auto& groups = book.BestiaryAdventureZonesGameState.AllBestiaryZoneGameStateDataByZoneGroupNameMap;
    for (auto& group : ZoneManager::Instance()->allZones)
        for (auto& zone : group->zones)
            groups[group->zoneGroupName].AllBestiaryZoneGameStateDataByZoneMap[zone->zoneName];
    for (auto& perk : AssetDataManager::Instance()->AllPerks)
        if (perk->ShowsInBestiary && !perk->Hidden)
            book.BestiaryPerksGameState.PerksStateByPerkID[std::to_string(perk->ID)];
    for (auto& [id, item] : ItemManager::AllItemsByID())
        if (item->ShowsInBestiary) book.BestiaryItemsGameState.ItemsStateByItemID[std::to_string(id)];
}

// ---- What play tells the book. Whoever isn't shown in it is passed over.

namespace {

// Does nothing without an entry, and nothing for what is already known, so the date stays that of
// the first meeting.
template <class States, class Key> void Acknowledge(States& states, const Key& key, Date time) {
    auto* state = states.Find(key);
    if (!state || state->IsKnown) return;
    state->IsKnown = true;
    state->FirstAcknowledgedDateTimeJSON = WriteValue(DateText(time));
}

// Both the owner and the story need an entry; if either is missing, nothing is written.
template <class Owners> void Claim(Owners& owners, const std::string& ownerId, const std::string& questId, Date time) {
    auto* owner = owners.Find(ownerId);
    auto* story = owner ? owner->LoreQuestStatesByQuestID.Find(questId) : nullptr;
    if (!story) return;
    story->WasClaimed = true;
    story->ClaimedTimeDateJSON = WriteValue(DateText(time));
}

} // namespace

// What a hero sets out or goes on with is known, wherever he has it from.
void BestiaryManager::OnRunStarted(const OnRunStartedEvent& event) {
    auto& hero = *event.PlayerStateData;
    auto& moments = *QuestEvents::Instance();
    for (int perk : hero.CurrentPerks) moments.OnPerkAcknowledged.Raise(perk, Calendar::Now());
    // Covers what is worn and what is in the backpack. The cards go through the same event as any
    // other find, and one that is already known changes nothing.
    for (auto* grid : {&hero.Inventory, &hero.backPack})
        for (auto& card : *grid) moments.OnItemAcknowledged.Raise(card.id, Calendar::Now());
}

// The handlers ask for the book when they run instead of keeping a reference, so they write into
// the one that is current at that moment.
void BestiaryManager::Discover() {
    auto& moments = *QuestEvents::Instance();
    moments.OnMonsterAcknowledged.Add(this, [](const std::string& id, Date time) {
        Acknowledge(Discoveries::Book().BestiaryAdventureZonesGameState.EnemiesDatabaseByEnemyIDMap, id, time);
    });
    moments.OnItemAcknowledged.Add(this, [](int id, Date time) {
        // The book is keyed by text, so the number is converted in the same way as when
        // SanitizeBestiaryState made the entries; perks do the same.
        Acknowledge(Discoveries::Book().BestiaryItemsGameState.ItemsStateByItemID, std::to_string(id), time);
    });
    moments.OnPerkAcknowledged.Add(this, [](int id, Date time) {
        Acknowledge(Discoveries::Book().BestiaryPerksGameState.PerksStateByPerkID, std::to_string(id), time);
    });
    Game().persistentEventSystem.AddEventListener(this, &BestiaryManager::OnRunStarted);
    // Counts whether or not the foe is known yet; it just needs an entry.
    moments.OnMosterKilled.Add(this, [](const std::string& id) {
        auto* enemy = Discoveries::Book().BestiaryAdventureZonesGameState.EnemiesDatabaseByEnemyIDMap.Find(id);
        if (enemy) enemy->KillCount++;
    });
    moments.OnEnemyLoreQuestClaimed.Add(this, [](const std::string& owner, const std::string& quest, Date time) {
        Claim(Discoveries::Book().BestiaryAdventureZonesGameState.EnemiesDatabaseByEnemyIDMap, owner, quest, time);
    });
    moments.OnClassLoreQuestClaimed.Add(this, [](const std::string& owner, const std::string& quest, Date time) {
        Claim(Discoveries::Book().BestiaryClassesGameState.ClassStatesByClassType, owner, quest, time);
    });
}
