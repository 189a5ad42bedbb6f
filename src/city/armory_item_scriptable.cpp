/*
 * Writes the effect of armory upgrades into an ArmoryUpgrades record and tells whether they are
 * bought or still locked. Each kind adds its own bonus first and then calls the base ApplyUpgrade,
 * which notes the id. Being bought is read from the account's record through those ids, and being
 * locked follows from the requirements. ApplyUpgrade checks neither price, lock nor ownership, so
 * its caller must do that before.
 */
#include "city/armory_item_scriptable.h"

#include "battle/combatants/pet_scriptable.h"
#include "city/pets_manager.h"
#include "classes/class_upgrades.h"
#include "core/account.h"

REFLECTION_TYPE(ArmoryItemScriptable, Definition, armoryUpgradeType, requirementUpgrades, Icon, IconColor, Title,
                Description, Cost, upgradeID)
REFLECTION(ArmoryClassUpgrade, ArmoryItemScriptable, extraHP, extraEnergy, extraSkillLevel)

static bool IsBoughtIn(const ArmoryUpgrades& record, int id) {
    return std::find(record.BuyedUpgrades.begin(), record.BuyedUpgrades.end(), id) != record.BuyedUpgrades.end();
}
static const ArmoryUpgrades& Bought() { return Account().ArmoryUpgrades; }

// There is no check for duplicates: applying an upgrade twice adds its id twice, and the overrides
// add their bonus twice as well.
void ArmoryItemScriptable::ApplyUpgrade(ArmoryUpgrades& record) const { record.BuyedUpgrades.push_back(upgradeID); }
// Asks the account's record. An upgrade applied to some other record doesn't count as bought here.
bool ArmoryItemScriptable::IsBought() const { return IsBoughtIn(Bought(), upgradeID); }
LocalizedText ArmoryItemScriptable::WhyLocked() const {
    // Without requirements this is true, so the first upgrades of a page are free from the start.
    // Only direct requirements are asked, not those behind them.
    bool isNext = std::ranges::all_of(requirementUpgrades, [](auto& upgrade) { return upgrade->IsBought(); });
    return isNext ? LocalizedText() : LocalizedText{"City", "armory_locked"};
}

PlayerClass ArmoryItemScriptable::Class() const {
    // WARRIOR finds the class of the same name. A type whose name no class has ends as NONE.
    return FromName<PlayerClass>(NameOf(armoryUpgradeType)).value_or(PlayerClass::NONE);
}

void ArmoryClassUpgrade::ApplyUpgrade(ArmoryUpgrades& record) const {
    // The entry holds pointers to members of the record, so this one method serves all classes.
    // Class() must have an entry, as the result is dereferenced at once.
    auto& fields = *ClassUpgrades::Of(Class());
    // Bonuses add up over the upgrades of a class: 5 and then 10 extra HP make 15.
    record.*fields.extraHP += extraHP;
    record.*fields.extraEnergies += extraEnergy;
    record.*fields.skillLevel += extraSkillLevel;
    ArmoryItemScriptable::ApplyUpgrade(record);
}

namespace {

// This kind and the seven after it add no behaviour. Which class profits is decided by
// armoryUpgradeType in the data, not by the kind, so the two have to agree.
struct ArmoryWarriorUpgrade : ArmoryClassUpgrade {
    REFLECT_TYPE(ArmoryWarriorUpgrade, ArmoryClassUpgrade)
};
struct ArmoryThiefUpgrade : ArmoryClassUpgrade {
    REFLECT_TYPE(ArmoryThiefUpgrade, ArmoryClassUpgrade)
};
struct ArmorySorcererUpgrade : ArmoryClassUpgrade {
    REFLECT_TYPE(ArmorySorcererUpgrade, ArmoryClassUpgrade)
};
struct ArmoryAlchemistUpgrade : ArmoryClassUpgrade {
    REFLECT_TYPE(ArmoryAlchemistUpgrade, ArmoryClassUpgrade)
};
struct ArmoryBerserkerUpgrade : ArmoryClassUpgrade {
    REFLECT_TYPE(ArmoryBerserkerUpgrade, ArmoryClassUpgrade)
};
struct ArmoryBardUpgrade : ArmoryClassUpgrade {
    REFLECT_TYPE(ArmoryBardUpgrade, ArmoryClassUpgrade)
};
struct ArmoryPaladinUpgrade : ArmoryClassUpgrade {
    REFLECT_TYPE(ArmoryPaladinUpgrade, ArmoryClassUpgrade)
};
struct ArmoryNecromancerUpgrade : ArmoryClassUpgrade {
    REFLECT_TYPE(ArmoryNecromancerUpgrade, ArmoryClassUpgrade)
};

// Better cards at the start of a run.
class ArmoryItemsUpgrade : public ArmoryItemScriptable {
    REFLECT_TYPE(ArmoryItemsUpgrade, ArmoryItemScriptable, warriorInventory, thiefInventory, sorcererInventory,
                 alchemistInventory, berserkerInventory, bardInventory, paladinInventory, necromancerInventory)

    void ApplyUpgrade(ArmoryUpgrades& record) const override {
        for (auto& [playerClass, tiers] : TiersByClass()) {
            int& tier = record.*ClassUpgrades::Of(playerClass)->weaponTier;
            // The tier stays at 0 or 1. From 0, one more gives 1, and another one leaves it there.
            // A class whose value is 0 keeps its tier.
            tier = std::clamp(tier + tiers, 0, 1);
        }
        ArmoryItemScriptable::ApplyUpgrade(record);
    }
    std::vector<PlayerClass> ClassesWithBetterItems() const override {
        std::vector<PlayerClass> classes;
        // Goes by what this upgrade gives, not by the record: a class is listed even if its tier
        // was at 1 before.
        for (auto& [playerClass, tiers] : TiersByClass())
            if (tiers > 0) classes.push_back(playerClass);
        return classes;
    }

private:
    // Both methods above go through this table. A new class needs a field, its name in the
    // reflected list and a row here, or the upgrade passes it by.
    std::vector<std::pair<PlayerClass, int>> TiersByClass() const {
        return {{PlayerClass::WARRIOR, warriorInventory},     {PlayerClass::THIEF, thiefInventory},
                {PlayerClass::SORCERER, sorcererInventory},   {PlayerClass::ALCHEMIST, alchemistInventory},
                {PlayerClass::BERSERKER, berserkerInventory}, {PlayerClass::BARD, bardInventory},
                {PlayerClass::PALADIN, paladinInventory},     {PlayerClass::NECROMANCER, necromancerInventory}};
    }

    int warriorInventory = 0, thiefInventory = 0, sorcererInventory = 0, alchemistInventory = 0, berserkerInventory = 0,
        bardInventory = 0, paladinInventory = 0, necromancerInventory = 0;
};

class ArmoryExtraSpace : public ArmoryItemScriptable {
    REFLECT_TYPE(ArmoryExtraSpace, ArmoryItemScriptable, extraSpace)

    void ApplyUpgrade(ArmoryUpgrades& record) const override {
        record.ExtraSummon += extraSpace;
        ArmoryItemScriptable::ApplyUpgrade(record);
    }

private:
    int extraSpace = 0;
};

// Snacks for a pet, once it is there.
class PetArmoryItem : public ArmoryItemScriptable {
    REFLECT(PetArmoryItem, ArmoryItemScriptable, pet, extraHP)

    Shared<PetScriptable> Pet() const override { return pet; }
    LocalizedText WhyLocked() const override {
        // The pet's own reason comes first; the required upgrades matter only once the pet is
        // there. The pet must be set, as it is dereferenced without a check.
        auto reason = PetsManager::Instance()->WhyLocked(*pet);
        return reason ? reason : ArmoryItemScriptable::WhyLocked();
    }

    void ApplyUpgrade(ArmoryUpgrades& record) const override {
        // ExtraHPOf returns a reference into the given record, so the sum lands there. Returning a
        // copy would lose it.
        ExtraHPOf(record.PetsArmoryUpgrades) += extraHP;
        ArmoryItemScriptable::ApplyUpgrade(record);
    }

protected:
    // Picks the pet's field in the record. It must belong to the same pet as the one set in the
    // data, which nothing here compares.
    virtual int& ExtraHPOf(PetsArmoryUpgrades& pets) const = 0;

private:
    Shared<PetScriptable> pet;
    int extraHP = 0;
};
class DogArmoryItemScriptable : public PetArmoryItem {
    REFLECT_TYPE(DogArmoryItemScriptable, PetArmoryItem)
    int& ExtraHPOf(PetsArmoryUpgrades& pets) const override { return pets.DogArmoryUpgrades.ExtraHP; }
};
class CatArmoryItemScriptable : public PetArmoryItem {
    REFLECT_TYPE(CatArmoryItemScriptable, PetArmoryItem)
    int& ExtraHPOf(PetsArmoryUpgrades& pets) const override { return pets.CatArmoryUpgrades.ExtraHP; }
};
class BatArmoryItemScriptable : public PetArmoryItem {
    REFLECT_TYPE(BatArmoryItemScriptable, PetArmoryItem)
    int& ExtraHPOf(PetsArmoryUpgrades& pets) const override { return pets.BatArmoryUpgrades.ExtraHP; }
};

} // namespace
