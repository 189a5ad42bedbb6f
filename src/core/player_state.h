// The run being played: the hero with perks, curses, items and energies as objects. It is made
// from a saved record, changed by gameplay, and written back by the SaveManager. The run map's
// belongs to the GameManager; a battle and the arena's shop play on copies of their own.
#pragma once

#include "core/player_state_data.h"
#include "engine/event.h"

class BattleModifier;
class ClassScriptable;
class EnergyScriptable;
class MapModifier;
class Modifier;
class Perk;
class PowerUp;
class SkillActivationProgress;
struct ArenaPlayerStateData;
struct ResourceRequirement;

class PlayerState : public Referable {
public:
    static constexpr ivec2 inventorySize{3, 2}, backpackSize{3, 3};

    std::string id;
    std::string playerClass; // name of the PlayerClass
    CharacterStats baseStats;
    float Gold = 0;
    int EXP = 0; // towards the next level
    bool CameFromBattle = false;
    int AbsorbLvl = 0;
    float AbsorbEXP = 0;
    std::string SavedEventData;
    bool IsDailyRun = false;
    bool IsCustomRun = false;
    std::string TotalRunTime;
    std::vector<NecronomiconCapturedSoulData> PendingNecronomiconTrappedSouls;
    std::vector<PendingEnemyDropChanceSerializable> PendingBattlePotentialRewards;
    int PendingEventCustomPerkID = 0;
    bool PendingLevelUpSelection = false;
    int PendingLevelUpSelectionCount = 0;
    int PendingPerkSmithsHammerUpgradePopupCount = 0;
    bool PendingPickItemReward = false;
    bool HasTakenDamage = false;
    bool HasTakenAnyCampfire = false;
    bool HasResurrectedGuardianAngelPerk = false;
    int EventTilesEncountered = 0;
    SerializableDictionary<std::string, std::string> EventsMetadata;
    std::string GameSeed;
    std::optional<::ShopData> ShopData; // of the current map
    AutoBattleSkillData AutoClassSkillData;
    ::PlayerDeravSkinSelection PlayerDeravSkinSelection;
    SerializableDictionary<std::string, int> FilledShops; // zone name + map level: tile of the shop
    std::vector<int> PendingLevelUpPerkOptions, PendingLevelUpEnergyOptions;
    std::vector<int> PendingPickItemRewardOptions;
    std::vector<int> PendingBattleRewardsPickItemOptions;
    bool HasReRolledPerksOnLevelUp = false;
    bool HasRerolledEnergiesOnLevelUp = false;
    bool HasRerolledPickPerks = false;
    std::vector<int> PendingPickPerkOptions;
    std::shared_ptr<ItemData> currentInventory, currentBackpack; // always there
    std::shared_ptr<SkillActivationProgress> skillProgress;      // always there
    bool hasResurrected = false;
    bool isChampion = false;
    bool isArena = false;
    bool isChallenge = false;
    std::vector<Shared<Modifier>> AllModifiers;
    std::vector<Shared<EnergyScriptable>> EnergyDeck; // what baseStats.EnergyDeckStored means to this class
    int mapTileIndex = 0;
    bool hasKey = false;
    std::string DefeatedReason;

    PlayerState();
    ~PlayerState();

    Shared<ClassScriptable> currentClassData() const; // none for a class that doesn't exist

    bool HasPendingLevelUpSelection() const { return PendingLevelUpSelection || PendingLevelUpSelectionCount > 0; }
    std::vector<Shared<BattleModifier>> BattleModifiers() const;
    std::vector<Shared<MapModifier>> MapModifiers() const;
    Shared<MapModifier> FloorDamageModifier() const; // the first one that hurts on every floor, or none
    bool HasUnknownModifier() const;
    std::vector<Shared<PowerUp>> allPowerUps() const; // perk by perk

    // Of somebody of that class who is new at the game, as enemies and allies with a class are.
    static std::shared_ptr<PlayerState> NewHero(const ClassScriptable& heroClass);
    void LoadState(const PlayerStateData& state);
    void LoadState(const ArenaPlayerStateData& state);
    void OverrideState(const PlayerState& newState); // takes over what a battle has made of this hero
    static std::shared_ptr<PlayerState> CloneFrom(const PlayerState& state);

    // The first free place, column by column. Without one the slot keeps its value.
    static bool CheckIfCanAddItem(const ItemScriptable& item, const ItemData& inventory, vec2& slot);
    // Into the first free place, the inventory before the backpack. Not saved yet.
    bool AddItem(const ItemScriptable& item, bool showReward, bool showNoSpacePopup,
                 const std::string& persistantMetadata = "");
    void AddItem(const ItemScriptable& item, vec2 slot, bool mainInventory); // wherever it is told
    void RemoveItem(vec2 slot, bool mainInventory);
    // Take over a rearranged grid and save.
    void ModificateInventory(std::shared_ptr<ItemData> data, bool fromArena);
    void ModificateBackpack(std::shared_ptr<ItemData> data, bool fromArena);

    // These save.
    void AddPerk(const Shared<Perk>& perk, bool showReward);
    void AddModifier(int modID);
    void RemoveModifier(int modID);
    void ReplaceModifiers(std::vector<Shared<Modifier>> modifiers);
    // Extra gold only comes on top of gold.
    void AddResources(const std::vector<ResourceRequirement>& resourcesRequirement, float goldCount,
                      float extraGoldCount, bool showRewardPopup);

    // What curses hand out for the length of a battle.
    std::vector<Shared<Perk>> GetPlayerPerksModifiers() const;
    std::vector<Shared<Perk>> GetEnemyPerksModifiers() const;

    void AddEnergyToDeckState(EnergyType energyType, bool InitEnergyDeck);
    void InitEnergyDeck(); // after the stored energies have changed; the items feel them too

private:
    using ItemStates = std::vector<std::shared_ptr<PersistantItemData>>;

    PlayerState(const PlayerState&) = default;
    PlayerState& operator=(const PlayerState&) = default;

    // Makes grids, energies and what curses add, once all else is set. The states are those of the inventory's
    // items, then of the backpack's.
    void Init(const std::vector<ItemSerializableData>& inventory, const std::vector<ItemSerializableData>& backpack,
              const ItemStates& itemStates, const std::vector<ivec2>& orderSlots);
    void RefreshItem(const ItemSerializableData& item, bool mainInventory) const;
    void WriteBack(bool toArena) const;
};
