#include "city/pet_scriptable.h"
#include "city/pets_manager.h"
#include "classes/class_scriptable.h"
#include "core/account.h"
#include "core/asset_data_manager.h"
#include "core/condition.h"
#include "events/map_event_asset.h"
#include "gifts/gift_popup.h"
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
REFLECTION_TYPE(PetsManager, Component)

std::shared_ptr<ItemData> AllyLevelDefinition::Inventory() const {
    return ItemData::CreateInstance(inventory->inventoryGridsize, inventory->itemData, {}, inventory->OrderSlots);
}

const AllyLevelDefinition& AllyScriptable::LevelDefinition(int index) const {
    return allyLevelDefinitions.at(size_t(std::clamp(index, 0, std::max(0, int(allyLevelDefinitions.size()) - 1))));
}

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

static void ShowFreedPets(const std::vector<std::string>& ids) {
    GiftPopup::Gifts gifts;
    for (auto& id : ids) gifts.push_back({"pets", id});
    GiftPopup::Show(gifts);
}

void PetsManager::Awake() {
    if (ClaimInstance(this)) Game().features.petsUnlocked.Add(this, ShowFreedPets);
}

bool PetsManager::IsPetUnlocked(const PetScriptable& petScriptable) const {
    if (!Account().TownHallUpgrades.isPetHouseUnlocked()) return false;
    auto& unlocked = Account().PetsState.AllUnlockedPetsIDs;
    return petScriptable.isUnlockedByDefault ||
           std::find(unlocked.begin(), unlocked.end(), petScriptable.id) != unlocked.end();
}

bool PetsManager::IsNew(const std::string& petID) const {
    auto& state = Account().PetsState;
    auto isIn = [&](auto& ids) { return std::find(ids.begin(), ids.end(), petID) != ids.end(); };
    return isIn(state.AllUnlockedPetsIDs) && !isIn(state.PetsSeenIDs);
}

bool PetsManager::HasNew() const {
    auto& tamed = Account().PetsState.AllUnlockedPetsIDs;
    return std::any_of(tamed.begin(), tamed.end(), [this](auto& id) { return IsNew(id); });
}

bool PetsManager::IsPetInvalid(const std::string& selectedPetID) const {
    auto& pets = AssetDataManager::Instance()->AllPetsByID();
    auto pet = pets.find(selectedPetID);
    return pet == pets.end() || !IsPetUnlocked(*pet->second);
}

void PetsManager::SanitizePetsState() {
    auto& state = Account().PetsState;
    auto& pets = AssetDataManager::Instance()->AllPetsByID();
    std::erase_if(state.AllUnlockedPetsIDs, [&](auto& id) { return !pets.contains(id); });
    if (IsPetInvalid(state.SelectedPetID)) state.SelectedPetID.clear();
}
