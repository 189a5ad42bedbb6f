// What must be so in the run before a map event appears. Data files name these kinds.
#include "battle/combatants/pet_scriptable.h"
#include "classes/class_scriptable.h"
#include "core/asset_data_manager.h"
#include "core/condition.h"
#include "core/current_run.h"
#include "core/game_state.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "perks/modifiers/modifier.h"
#include "perks/weighting/perk_offer.h"
#include "zones/tower_manager.h"

namespace {

// A run begins without gold: what has a price comes later.
class AfterFirstMap : public Condition {
    // Counting starts at 0, so this fails on the first map and holds from the second on, where
    // mapLevel is 1.
    REFLECT_TYPE(AfterFirstMap, Condition)
    bool Holds() const override { return Record().mapLevel > 0; }
};

AssetDataManager& Registry() { return *AssetDataManager::Instance(); }

// Kinds of curses that the hero hasn't got yet.
class MapEventCanGetNewNotRepeatedModifiersRequirement : public Condition {
    REFLECT_TYPE(MapEventCanGetNewNotRepeatedModifiersRequirement, Condition, newNotRepeatingModifiersCount)
    bool Holds() const override {
        // A set, since the registry may hold one kind at several rarities and a kind is to count
        // once. Erasing a kind that has already gone does nothing, so a curse held twice does no
        // harm. With kinds A, A, B and C registered and A held, B and C remain: a required count
        // of 2 holds, 3 doesn't.
        std::set<ModifierType> types;
        for (auto& modifier : Registry().AllModifiers) types.insert(modifier->modifierType);
        for (auto& held : Hero().AllModifiers) types.erase(held->modifierType);
        return int(types.size()) >= newNotRepeatingModifiersCount;
    }

    int newNotRepeatingModifiersCount = 0;
};

// Counts the held curses one by one, so two of the same kind make 2, unlike the check above, which
// goes by kinds.
class MapEventHasEnoughModifiersRequirement : public Condition {
    REFLECT_TYPE(MapEventHasEnoughModifiersRequirement, Condition, modifiersRequired)
    bool Holds() const override { return int(Hero().AllModifiers.size()) >= modifiersRequired; }

    int modifiersRequired = 0;
};

// Curses that can still grow.
class MapEventHasEnoughNotMaxLevelModifiersRequirement : public Condition {
    REFLECT_TYPE(MapEventHasEnoughNotMaxLevelModifiersRequirement, Condition, notMaxRarityModifiersRequired)
    bool Holds() const override {
        // A held curse can grow if the registry has the same kind at a higher rarity. With two
        // rarities registered, one held at the lower counts and one held at the higher doesn't.
        auto canGrow = [](const Shared<Modifier>& held) {
            auto& all = Registry().AllModifiers;
            return std::any_of(all.begin(), all.end(), [&](auto& other) {
                return other->modifierType == held->modifierType && other->rarity > held->rarity;
            });
        };
        auto& held = Hero().AllModifiers;
        return std::count_if(held.begin(), held.end(), canGrow) >= notMaxRarityModifiersRequired;
    }

    int notMaxRarityModifiersRequired = 0;
};

// Looks into the inventory alone, not the backpack, and counts cards rather than kinds: two copies
// of an upgradeable item make 2.
class MapEventHasEnoughUpgradeableItemsRequirement : public Condition {
    REFLECT_TYPE(MapEventHasEnoughUpgradeableItemsRequirement, Condition, upgradeableItemsRequired)
    bool Holds() const override {
        auto& items = Hero().currentInventory->itemData;
        return std::count_if(items.begin(), items.end(), [](auto& item) { return !!item.itemInfo->Upgrade; }) >=
               upgradeableItemsRequired;
    }

    int upgradeableItemsRequired = 0;
};

class MapEventHasLessThanMaxHPRequirement : public Condition {
    REFLECT_TYPE(MapEventHasLessThanMaxHPRequirement, Condition)
    bool Holds() const override {
        // Where everybody meets the same, nobody is asked how he feels.
        return Hero().Rules().sameForEverybody || Hero().baseStats.CurrentHP < Hero().baseStats.MaxHP();
    }
};

// Without a selected tower this fails, even where minTowerLevelRequirement is 0.
class MapEventMinTowerLevelRequirement : public Condition {
    REFLECT_TYPE(MapEventMinTowerLevelRequirement, Condition, minTowerLevelRequirement)
    bool Holds() const override {
        auto* tower = TowerManager::SelectedTowerState();
        return tower && tower->CurrentFloor >= minTowerLevelRequirement;
    }

    int minTowerLevelRequirement = 0;
};

// Holds as soon as a single perk of the hero's class is left to get. TwistedGiftEventPopup draws
// from the same list and refuses an empty one, so the two have to keep asking alike.
class MapEventNotEnoughPerksRequirement : public Condition {
    REFLECT_TYPE(MapEventNotEnoughPerksRequirement, Condition)
    bool Holds() const override {
        return !PerkOffer::NotOwned(Hero(), Hero().currentClassData()->allPosiblePerks).empty();
    }
};

// One hurt animal at a time.
class MapEventOnlyOnePetRequirement : public Condition {
    REFLECT_TYPE(MapEventOnlyOnePetRequirement, Condition)
    bool Holds() const override {
        // A pet may have no hurt item, hence the null test before its ItemID is read.
        auto isHurtPet = [](auto& item) {
            auto& pets = Registry().AllPets;
            return std::any_of(pets.begin(), pets.end(),
                               [&](auto& pet) { return pet->petItemHurt && pet->petItemHurt->ItemID == item.id; });
        };
        auto &items = Hero().currentInventory->itemData, &backpack = Hero().currentBackpack->itemData;
        // One hurt pet in either the inventory or the backpack is enough to make this fail.
        return std::none_of(items.begin(), items.end(), isHurtPet) &&
               std::none_of(backpack.begin(), backpack.end(), isHurtPet);
    }
};

} // namespace
