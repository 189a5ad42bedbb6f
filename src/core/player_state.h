// The run being played: its record, and perks, curses, items and energies as objects. What a record can hold
// lives in the record alone, under the names that gameplay uses. The GameManager has the one of the run;
// a battle plays on a copy of its own.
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

// How a fallen hero gets up again: each way is open once in a run.
enum class Rising { BySpareDrop, ByWish };

class PlayerState : public Referable {
public:
    static constexpr ivec2 inventorySize{3, 2}, backpackSize{3, 3};

    const HeroRecord record; // always there

    std::string& id = record->id;
    std::string& playerClass = record->Class;
    CharacterStats& baseStats = record->currentStats;
    float& Gold = record->Gold;
    int& EXP = record->EXP; // towards the next level
    int& AbsorbLvl = record->AbsorbLevel;
    float& AbsorbEXP = record->AbsorbEXP;
    AutoBattleSkillData& AutoClassSkillData = record->AutoClassSkillData;
    ::PlayerDeravSkinSelection& PlayerDeravSkinSelection = record->playerDeravSkinSelection;

    bool& isChampion = record->isChampion;
    bool& isArena = record->isArena;
    bool& isChallenge = record->isChallenge;
    bool& IsDailyRun = record->IsDailyRun;
    bool& IsCustomRun = record->IsCustomRun;
    std::string& GameSeed = record->GameSeed;
    std::string& TotalRunTime = record->TotalRunTime;
    std::string& DefeatedReason = record->DefeatedReason;
    bool& hasResurrected = record->hasResurrected;
    bool& HasResurrectedGuardianAngelPerk = record->HasResurrectedGuardianAngelPerk;
    bool& HasTakenDamage = record->HasTakenDamage;
    bool& HasTakenAnyCampfire = record->HasTakenAnyCampfire;

    bool& CameFromBattle = record->CameFromBattle;
    bool& hasKey = record->hasKey;
    std::string& SavedEventData = record->SavedEventData;
    SerializableDictionary<std::string, std::string>& EventsMetadata = record->EventsMetadata;
    int& EventTilesEncountered = record->EventTilesEncountered;
    std::optional<::ShopData>& ShopData = record->ShopData; // of the current map
    SerializableDictionary<std::string, int>& FilledShops = record->FilledShops;

    bool& PendingLevelUpSelection = record->pendingLevelUpSelection;
    int& PendingLevelUpSelectionCount = record->pendingLevelUpSelectionCount;
    std::vector<int>& PendingLevelUpPerkOptions = record->pendingLevelUpPerkOptions;
    std::vector<int>& PendingLevelUpEnergyOptions = record->pendingLevelUpEnergyOptions;
    bool& HasReRolledPerksOnLevelUp = record->hasReRolledPerksOnLevelUp;
    bool& HasRerolledEnergiesOnLevelUp = record->hasRerolledEnergiesOnLevelUp;
    std::vector<int>& PendingPickPerkOptions = record->PendingPickPerkOptions;
    bool& HasRerolledPickPerks = record->HasRerolledPickPerks;
    int& PendingPerkSmithsHammerUpgradePopupCount = record->pendingPerkSmithsHammerUpgradePopupCount;
    int& PendingEventCustomPerkID = record->pendingEventCustomPerkID;
    bool& PendingPickItemReward = record->pendingItemRewardPick;
    std::vector<int>& PendingPickItemRewardOptions = record->pendingItemRewardItemIDs;
    std::vector<int>& PendingBattleRewardsPickItemOptions = record->pendingBattleItemRewardItemIDs;
    std::vector<PendingEnemyDropChanceSerializable>& PendingBattlePotentialRewards =
        record->PendingBattlePotentialRewards;
    std::vector<NecronomiconCapturedSoulData>& PendingNecronomiconTrappedSouls =
        record->PendingNecronomiconTrappedSouls;

    // What a record holds as ids and lists.
    const std::shared_ptr<ItemData> currentInventory, currentBackpack; // the grids on the screen show these very ones
    std::shared_ptr<SkillActivationProgress> skillProgress;            // always there
    std::vector<Shared<Modifier>> AllModifiers;
    std::vector<Shared<EnergyScriptable>> EnergyDeck; // what baseStats.EnergyDeckStored means to this class

    PlayerState();
    explicit PlayerState(HeroRecord played); // changes the record itself
    ~PlayerState();

    void WriteObjects() const; // into the record, which knows the rest
    const RunRules& Rules() const { return record->Rules(); }
    bool MayRise() const { return Rules().mayRise && !hasResurrected; } // then the player is asked
    bool HasSpareDrop() const;                                          // a perk: nobody has to ask
    void Rise(Rising by); // that way is spent; whoever lets him rise says with how much life

    Shared<ClassScriptable> currentClassData() const; // none for a class that doesn't exist

    int ExperienceToLevelUp() const; // from the present level; 0 where there are no levels
    bool GainExperience(int earned); // and a level at most, the rest counts for the next one; answers whether he did
    void TakeDamage(float damage, const std::string& reason);     // on his way; the reason is told when he falls by it
    LocalizedText WarnOf(float damage, LocalizedText cost) const; // the same words, and that he would fall by it
    bool HasPendingLevelUpSelection() const { return record->HasPendingLevelUpSelection(); }
    std::vector<Shared<BattleModifier>> BattleModifiers() const;
    std::vector<Shared<MapModifier>> MapModifiers() const;
    Shared<MapModifier> FloorDamageModifier() const; // the first one that hurts on every floor, or none
    bool HasUnknownModifier() const;
    std::vector<Shared<PowerUp>> allPowerUps() const; // perk by perk

    // Of somebody of that class who is new at the game, as enemies and allies with a class are.
    static std::shared_ptr<PlayerState> NewHero(const ClassScriptable& heroClass);
    void LoadState(const PlayerStateData& state); // a copy of it
    void LoadState(const ArenaPlayerStateData& state);
    template <class Record> static std::shared_ptr<PlayerState> CopyOf(const Record& record) {
        auto hero = std::make_shared<PlayerState>();
        hero->LoadState(record);
        return hero;
    }
    void OverrideState(const PlayerState& newState); // takes over what a battle has made of this hero
    static std::shared_ptr<PlayerState> CloneFrom(const PlayerState& state);

    // The first free place, column by column. Without one the slot keeps its value.
    static bool CheckIfCanAddItem(const ItemScriptable& item, const ItemData& inventory, vec2& slot);

    // Cards are given, taken and made better by these, whole. Every grid shows it at once; the caller saves.
    //
    // Into the first free place, the inventory before the backpack; answers whether there was one. With
    // showNoSpacePopup a card without room waits in the record, and the player is asked: in a battle after the victory.
    bool AddItem(const WholeCard& card, bool showReward, bool showNoSpacePopup);
    bool AddItem(const ItemScriptable& item, bool showReward, bool showNoSpacePopup,
                 const std::string& persistantMetadata = "");           // a new card
    void AddItem(const WholeCard& card, vec2 slot, bool mainInventory); // wherever it is told
    void AddItem(const ItemScriptable& item, vec2 slot, bool mainInventory);
    // These two throw when the hero has no card there.
    WholeCard RemoveItem(vec2 slot, bool mainInventory);
    enum class UpgradeGoes { ToSameCells, ToFirstFreePlace };
    void UpgradeItem(const ItemData& grid, vec2 slot, UpgradeGoes where);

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

    void MakeObjects(); // of what the record says
    // Makes grids, energies and what curses add, once all else is set. The states are those of the inventory's
    // items, then of the backpack's.
    void Init(const std::vector<ItemSerializableData>& inventory, const std::vector<ItemSerializableData>& backpack,
              const ItemStates& itemStates, const std::vector<ivec2>& orderSlots);
    void RefreshItem(const ItemSerializableData& item, bool mainInventory) const;
    void WriteBack() const;
};
