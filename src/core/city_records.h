// Saved records of the city's buildings: armory, pet house, tavern.
#pragma once

#include "engine/reflect.h"

struct DogArmoryUpgrades {
    int ExtraHP = 0;
    REFLECT(DogArmoryUpgrades, void, ExtraHP)
};
struct CatArmoryUpgrades {
    int ExtraHP = 0;
    REFLECT(CatArmoryUpgrades, void, ExtraHP)
};
struct BatArmoryUpgrades {
    int ExtraHP = 0;
    REFLECT(BatArmoryUpgrades, void, ExtraHP)
};
struct PetsArmoryUpgrades {
    ::DogArmoryUpgrades DogArmoryUpgrades;
    ::CatArmoryUpgrades CatArmoryUpgrades;
    ::BatArmoryUpgrades BatArmoryUpgrades;
    REFLECT(PetsArmoryUpgrades, void, DogArmoryUpgrades, CatArmoryUpgrades, BatArmoryUpgrades)
};

// What was bought in the armory, summed by class.
struct ArmoryUpgrades {
    std::vector<int> BuyedUpgrades;
    ::PetsArmoryUpgrades PetsArmoryUpgrades;
    int ExtraSummon = 0;
    int WeaponTierWarriorLevel = 0;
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

    REFLECT(ArmoryUpgrades, void, BuyedUpgrades, PetsArmoryUpgrades, ExtraSummon, WeaponTierWarriorLevel, WarriorExtraHP,
            WarriorExtraEnergies, WarriorSkillUpgrade, ThiefExtraHP, ThiefExtraEnergies, ThiefSkillUpgrade,
            SorcrerExtraHP, SorcererExtraEnergies, SorcererSkillUpgrade, AlchemistExtraHP, AlchemistExtraEnergies,
            AlchemistSkillUpgrade, BerserkerExtraHP, BerserkerExtraEnergies, BerserkerSkillUpgrade, BardExtraHP,
            BardExtraEnergies, BardSkillUpgrade, WeaponTierThiefLevel, WeaponTierSorcererLevel, WeaponTierAlchemistLevel,
            WeaponTierBerserkerLevel, WeaponTierBardLevel, WeaponTierPaladinLevel, PaladinExtraHP, PaladinExtraEnergies,
            PaladinSkillUpgrade, WeaponTierNecromancerLevel, NecromancerExtraHP, NecromancerExtraEnergies,
            NecromancerSkillUpgrade)
};

struct PetsState {
    std::vector<std::string> AllUnlockedPetsIDs;
    std::vector<std::string> PetsSeenIDs;
    std::string SelectedPetID;

    REFLECT(PetsState, void, AllUnlockedPetsIDs, PetsSeenIDs, SelectedPetID)
};

struct SeenQuestState {
    std::string QuestName;
    bool Seen = false;
    REFLECT(SeenQuestState, void, QuestName, Seen)
};
struct ClaimedQuestState {
    std::string QuestName;
    bool Claimed = false;
    REFLECT(ClaimedQuestState, void, QuestName, Claimed)
};
struct ProgressQuestState {
    std::string QuestName;
    int Progress = 0;
    REFLECT(ProgressQuestState, void, QuestName, Progress)
};
struct GameQuestsState {
    std::vector<SeenQuestState> SeenQuests;
    std::vector<ClaimedQuestState> ClaimedQuests;
    std::vector<ProgressQuestState> ProgressQuests;
    bool Migrated = false;

    REFLECT(GameQuestsState, void, SeenQuests, ClaimedQuests, ProgressQuests, Migrated)
};
