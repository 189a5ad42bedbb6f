/*
 * Supplies what an ally or pet brings to a battle from its authored levels: the stats and
 * inventory of a level, and for some pets extra health from the account's armory upgrades.
 * ApplyUpgrades changes the stats handed to it, so it belongs on a copy made for the battle.
 */
#include "battle/combatants/pet_scriptable.h"

#include "classes/class_scriptable.h"
#include "core/account.h"
#include "core/condition.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"

REFLECTION(AllyLevelDefinition, void, stats, inventory)
REFLECTION_TYPE(AllyScriptable, Definition, localizedName, allyLevelDefinitions, allyClass, deravName, id)
REFLECTION(PetScriptable, AllyScriptable, unlockPetEvent, stepsToUnlock, petItemHurt, petItem, localizedDescription,
           icon, isUnlockedByDefault, showsInBestiary, healingTime)
REFLECTION_TYPE(BatPetScriptable, PetScriptable)
REFLECTION_TYPE(CatPetScriptable, PetScriptable)
REFLECTION_TYPE(DogPetScriptable, PetScriptable)
REFLECTION_TYPE(FireballPetScriptable, PetScriptable)
REFLECTION_TYPE(FrogPetScriptable, PetScriptable)
REFLECTION_TYPE(PigPetScriptable, PetScriptable)
REFLECTION_TYPE(PorcupinePetScriptable, PetScriptable)
REFLECTION_TYPE(SnowballPetScriptable, PetScriptable)

std::shared_ptr<ItemData> AllyLevelDefinition::Inventory() const {
    // Builds a new ItemData on each call, so allies of the same level do not share one.
    return ItemData::CreateInstance(inventory->inventoryGridsize, inventory->itemData, {}, inventory->OrderSlots);
}

const AllyLevelDefinition& AllyScriptable::LevelDefinition(int index) const {
    // Out of three levels, index 5 gives the last and -1 the first. With no levels the index
    // becomes 0 and at() throws.
    return allyLevelDefinitions.at(size_t(std::clamp(index, 0, std::max(0, int(allyLevelDefinitions.size()) - 1))));
}

// Raises maximum and current health alike, so a pet at 20 of 20 with 5 extra stands at 25 of 25. A
// second call on the same stats adds it again.
static void AddHealth(CharacterStats& stats, int extraHP) {
    stats.BaseMaxHp += float(extraHP);
    stats.CurrentHP += float(extraHP);
}
void BatPetScriptable::ApplyUpgrades(CharacterStats& characterStats) const {
    AddHealth(characterStats, Account().ArmoryUpgrades.PetsArmoryUpgrades.BatArmoryUpgrades.ExtraHP);
}
void CatPetScriptable::ApplyUpgrades(CharacterStats& characterStats) const {
    AddHealth(characterStats, Account().ArmoryUpgrades.PetsArmoryUpgrades.CatArmoryUpgrades.ExtraHP);
}
void DogPetScriptable::ApplyUpgrades(CharacterStats& characterStats) const {
    AddHealth(characterStats, Account().ArmoryUpgrades.PetsArmoryUpgrades.DogArmoryUpgrades.ExtraHP);
}
