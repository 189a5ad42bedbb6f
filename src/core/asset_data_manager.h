// The registry of definitions that the game finds by id: enemies, map events, perks, curses, pets,
// allies, chests and what the town hall sells. All of them are shared and constant.
#pragma once

#include "engine/definition.h"
#include "engine/scenes.h"

class AllyScriptable;
class EnemyAIBase;
class ItemScriptable;
class MapEventAsset;
class Modifier;
class Perk;
class PetScriptable;
class TownHallUpgradeScriptable;

struct SerializableListMapEventByZone {
    std::string zone;
    std::vector<Shared<MapEventAsset>> mapEventAssets;
};

enum class RewardListType { NormalChest, AscendedChest };
REFLECT_ENUM(RewardListType, NormalChest, AscendedChest)

class AssetDataManager : public Component, public Single<AssetDataManager> {
public:
    REFLECTED_TYPE(AssetDataManager)

    static constexpr const char* ENEMY_FOLDER = "Enemies";
    static constexpr const char* MAP_EVENTS_FOLDER = "MapEvents"; // with a folder or file for each zone
    static constexpr const char* PERKS_FOLDER = "Perks";
    static constexpr const char* MODIFIERS_FOLDER = "Modifiers";
    static constexpr const char* PETS_FOLDER = "Pets";
    static constexpr const char* ALLIES_FOLDER = "Allies";
    static constexpr const char* TOWN_HALL_FOLDER = "TownHallUpgrades";

    // What the registry holds: all that stands in the folders.
    std::vector<Shared<EnemyAIBase>> enemyDefinitions;
    std::vector<SerializableListMapEventByZone> MapEventsByZone;
    std::vector<Shared<Perk>> AllPerks;
    std::vector<Shared<Modifier>> AllModifiers;
    std::vector<Shared<PetScriptable>> AllPets;
    std::vector<Shared<AllyScriptable>> allAllies;                             // without the pets
    std::vector<Shared<TownHallUpgradeScriptable>> townhallUpgradeScriptables; // by purchasePriority

    // Set where the registry stands in its scene.
    std::vector<Shared<ItemScriptable>> ChestItems, AscendedChestItems;
    std::vector<Shared<ItemScriptable>> AllAscendedItems; // of the event that gives an item made to order
    // Made of souls that the necronomicon has captured, by the kind of the enemy.
    Shared<ItemScriptable> commonItemScriptable, uncommonItemScriptable, uncommonVariationItemScriptable,
        rareItemScriptable, legendaryItemScriptable;

    template <class Key, class T> using ById = std::map<Key, Shared<T>>;
    const ById<int, Perk>& AllPerksByID() const { return perksByID; }
    const ById<int, Modifier>& AllModifiersByID() const { return modifiersByID; }
    const ById<std::string, PetScriptable>& AllPetsByID() const { return petsByID; }
    const ById<int, PetScriptable>& AllPetsByItemID() const { return petsByItemID; }
    const ById<std::string, AllyScriptable>& AllAllyByID() const { return alliesByID; }

    Shared<EnemyAIBase> GetEnemy(const std::string& enemyID) const;               // or none, as all of these
    std::shared_ptr<MapEventAsset> GetMapEvent(std::string_view eventName) const; // a copy to play
    std::shared_ptr<MapEventAsset> GetMapEvent(float eventId) const;
    const std::vector<Shared<MapEventAsset>>* GetMapEventListFromZone(std::string_view zone) const;

    // The items of a RewardListType that may be offered now.
    std::vector<Shared<ItemScriptable>> GetItemScriptableRandomList(std::string_view rewardType,
                                                                    bool ignoreRequirement) const;
    // The item that a captured soul becomes: the same one whenever the same place of the same run asks.
    std::shared_ptr<ItemScriptable> GetNecronomiconItemByEnemy(const EnemyAIBase& enemy) const;

    // From the lists. Of two with one id the first stays: saves must go on with all the others.
    void BuildMaps();

protected:
    void Awake() override;

private:
    ById<std::string, EnemyAIBase> enemyDefinitionMap;
    ById<int, Perk> perksByID;
    ById<int, Modifier> modifiersByID;
    ById<std::string, PetScriptable> petsByID;
    ById<int, PetScriptable> petsByItemID;
    ById<std::string, AllyScriptable> alliesByID;
};
