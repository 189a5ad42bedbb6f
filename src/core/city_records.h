// Saved records of the city's buildings: armory, pet house, tavern.
#pragma once

#include "engine/reflect.h"

// Stores what the account has bought, unlocked and done in the city, as plain counters, flags and
// lists that start at zero, false or empty. Armory purchases are totals in named fields, with
// those for pets in a nested record. Quest progress is spread over three lists joined by
// QuestName, so a quest may stand in one list and be absent from the others; GameQuestsState
// offers access by name across them.
struct DogArmoryUpgrades {
    int ExtraHP = 0;
    REFLECTED(DogArmoryUpgrades)
};
struct CatArmoryUpgrades {
    int ExtraHP = 0;
    REFLECTED(CatArmoryUpgrades)
};
struct BatArmoryUpgrades {
    int ExtraHP = 0;
    REFLECTED(BatArmoryUpgrades)
};
// The members share their names with their types, so the types are written with a leading :: to
// keep both usable.
struct PetsArmoryUpgrades {
    ::DogArmoryUpgrades DogArmoryUpgrades;
    ::CatArmoryUpgrades CatArmoryUpgrades;
    ::BatArmoryUpgrades BatArmoryUpgrades;
    REFLECTED(PetsArmoryUpgrades)
};

// What was bought in the armory, summed by class.
struct ArmoryUpgrades {
    std::vector<int> BuyedUpgrades;
    ::PetsArmoryUpgrades PetsArmoryUpgrades;
    int ExtraSummon = 0;
    int WeaponTierWarriorLevel = 0;
    // Classes have named fields here instead of entries in a map, so a new class needs its own
    // members and code that picks them.
    int WarriorExtraHP = 0, WarriorExtraEnergies = 0, WarriorSkillUpgrade = 0;
    int ThiefExtraHP = 0, ThiefExtraEnergies = 0, ThiefSkillUpgrade = 0;
    int SorcrerExtraHP = 0, SorcererExtraEnergies = 0, SorcererSkillUpgrade = 0;
    int AlchemistExtraHP = 0, AlchemistExtraEnergies = 0, AlchemistSkillUpgrade = 0;
    int BerserkerExtraHP = 0, BerserkerExtraEnergies = 0, BerserkerSkillUpgrade = 0;
    int BardExtraHP = 0, BardExtraEnergies = 0, BardSkillUpgrade = 0;
    int WeaponTierThiefLevel = 0, WeaponTierSorcererLevel = 0, WeaponTierAlchemistLevel = 0;
    int WeaponTierBerserkerLevel = 0, WeaponTierBardLevel = 0, WeaponTierPaladinLevel = 0;
    int PaladinExtraHP = 0, PaladinExtraEnergies = 0, PaladinSkillUpgrade = 0;
    int WeaponTierNecromancerLevel = 0;
    int NecromancerExtraHP = 0, NecromancerExtraEnergies = 0, NecromancerSkillUpgrade = 0;

    REFLECTED(ArmoryUpgrades)
};

struct PetsState {
    std::vector<std::string> AllUnlockedPetsIDs;
    std::vector<std::string> PetsSeenIDs;
    // The struct doesn't check that this ID is among AllUnlockedPetsIDs; whoever sets it has to
    // see to that.
    std::string SelectedPetID;

    REFLECTED(PetsState)
};

struct SeenQuestState {
    std::string QuestName;
    // An entry with false reads the same as no entry at all, so finding a quest in the list
    // doesn't mean it was seen.
    bool Seen = false;
    REFLECTED(SeenQuestState)
};
struct ClaimedQuestState {
    std::string QuestName;
    bool Claimed = false;
    REFLECTED(ClaimedQuestState)
};
struct ProgressQuestState {
    std::string QuestName;
    int Progress = 0;
    REFLECTED(ProgressQuestState)
};
struct GameQuestsState {
    std::vector<SeenQuestState> SeenQuests;
    std::vector<ClaimedQuestState> ClaimedQuests;
    std::vector<ProgressQuestState> ProgressQuests;
    bool Migrated = false;

    // By the name of the quest; one that was never written is unseen, unclaimed and has no progress.
    bool HasBeenSeenQuest(std::string_view questName) const;
    bool HasBeenClaimedQuest(std::string_view questName) const;
    int GetQuestProgress(std::string_view questName) const;
    // The flag is a parameter, so a quest can also be put back to unseen, and likewise to
    // unclaimed below.
    void SetAsSeen(const std::string& questName, bool seen);
    void SetAsClaimed(const std::string& questName, bool claimed);
    void SetQuestProgress(const std::string& questName, int progress);

    REFLECTED(GameQuestsState)
};
