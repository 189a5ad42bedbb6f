/*
 * Answers questions about pets from lists of ids in the account, read afresh at each call, so
 * there is no copy to keep up to date. IsPetUnlocked is the base for WhyLocked and IsPetInvalid,
 * while the marks for new pets compare two lists directly.
 */
#include "battle/combatants/pet_scriptable.h"
#include "city/pets_manager.h"
#include "core/account.h"
#include "core/asset_data_manager.h"
#include "core/condition.h"
#include "gifts/gift_popup.h"

REFLECTION_TYPE(PetsManager, Component)

void PetsManager::Awake() { ClaimInstance(this); }

void PetsManager::ShowFreed(const std::vector<std::string>& ids) {
    GiftPopup::Gifts gifts;
    for (auto& id : ids) gifts.push_back({"pets", id});
    GiftPopup::Show(gifts);
}

bool PetsManager::IsPetUnlocked(const PetScriptable& petScriptable) const {
    // Comes first, so that even a pet unlocked by default has to wait for the pet house.
    if (!Account().TownHallUpgrades.isPetHouseUnlocked()) return false;
    auto& unlocked = Account().PetsState.AllUnlockedPetsIDs;
    return petScriptable.isUnlockedByDefault ||
           std::find(unlocked.begin(), unlocked.end(), petScriptable.id) != unlocked.end();
}

LocalizedText PetsManager::WhyLocked(const PetScriptable& pet) const {
    if (IsPetUnlocked(pet)) return {};
    auto* next = Condition::FirstMissing(pet.stepsToUnlock);
    // A pet can be locked with no step missing, for instance without the pet house; then a general
    // text stands in.
    return next ? next->Description() : LocalizedText{"Popups", "locked"};
}

bool PetsManager::IsNew(const std::string& petID) const {
    auto& state = Account().PetsState;
    auto isIn = [&](auto& ids) { return std::find(ids.begin(), ids.end(), petID) != ids.end(); };
    // A pet unlocked by default that isn't in the first list is never new.
    return isIn(state.AllUnlockedPetsIDs) && !isIn(state.PetsSeenIDs);
}

bool PetsManager::HasNew() const {
    auto& tamed = Account().PetsState.AllUnlockedPetsIDs;
    return std::any_of(tamed.begin(), tamed.end(), [this](auto& id) { return IsNew(id); });
}

bool PetsManager::IsPetInvalid(const std::string& selectedPetID) const {
    auto& pets = AssetDataManager::Instance()->AllPetsByID();
    auto pet = pets.find(selectedPetID);
    // The id is looked up first, since an unknown one has no definition to ask about.
    return pet == pets.end() || !IsPetUnlocked(*pet->second);
}

void PetsManager::SanitizePetsState() {
    auto& state = Account().PetsState;
    auto& pets = AssetDataManager::Instance()->AllPetsByID();
    std::erase_if(state.AllUnlockedPetsIDs, [&](auto& id) { return !pets.contains(id); });
    // Without the pet house each pet is invalid, so the selection is cleared then too.
    if (IsPetInvalid(state.SelectedPetID)) state.SelectedPetID.clear();
}
