// Conditions of the run and the account under which a map event may appear.
#include "city/pet_scriptable.h"
#include "classes/class_scriptable.h"
#include "core/asset_data_manager.h"
#include "core/current_run.h"
#include "core/game_state.h"
#include "core/map_event_data.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "perks/modifiers/modifier.h"
#include "perks/weighting/perk_offer.h"
#include "quests/quest_manager.h"

namespace {

AssetDataManager& Registry() { return *AssetDataManager::Instance(); }

// The progress has to match exactly: with progress 2, a quest that stands at 3 no longer
// qualifies. Without a quest the check fails.
class MapEventBardProgressRequirement : public IMapEventMetaRequirement {
    REFLECT_TYPE(MapEventBardProgressRequirement, IMapEventMetaRequirement, progress, bardQuest)
    bool CanBeShown() const override { return bardQuest && bardQuest->CurrentProgress() == progress; }

    int progress = 0;
    Shared<QuestDefinition> bardQuest;
};

// Kinds of curses that the hero hasn't got yet.
class MapEventCanGetNewNotRepeatedModifiersRequirement : public IMapEventMetaRequirement {
    REFLECT_TYPE(MapEventCanGetNewNotRepeatedModifiersRequirement, IMapEventMetaRequirement,
                 newNotRepeatingModifiersCount)
    bool CanBeShown() const override {
        // A set, because the registry may hold one type in several rarities and each type should
        // count once. With types A, B and C registered and B held, 2 are left: enough for a
        // required count of 2, not for 3.
        std::set<ModifierType> types;
        for (auto& modifier : Registry().AllModifiers) types.insert(modifier->modifierType);
        for (auto& held : Hero().AllModifiers) types.erase(held->modifierType);
        return int(types.size()) >= newNotRepeatingModifiersCount;
    }

    int newNotRepeatingModifiersCount = 0;
};

// Counts entries and not kinds: two held modifiers of one type would count as two. With 0 required
// the check holds for everybody.
class MapEventHasEnoughModifiersRequirement : public IMapEventMetaRequirement {
    REFLECT_TYPE(MapEventHasEnoughModifiersRequirement, IMapEventMetaRequirement, modifiersRequired)
    bool CanBeShown() const override { return int(Hero().AllModifiers.size()) >= modifiersRequired; }

    int modifiersRequired = 0;
};

// Curses that can still grow.
class MapEventHasEnoughNotMaxLevelModifiersRequirement : public IMapEventMetaRequirement {
    REFLECT_TYPE(MapEventHasEnoughNotMaxLevelModifiersRequirement, IMapEventMetaRequirement,
                 notMaxRarityModifiersRequired)
    bool CanBeShown() const override {
        // A held modifier can grow if the registry has the same type in a higher rarity, whether
        // or not that is the next step up. If a type is registered in rarities 1 and 3, one held
        // at 1 counts and one held at 3 doesn't.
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

class MapEventHasEnoughUpgradeableItemsRequirement : public IMapEventMetaRequirement {
    REFLECT_TYPE(MapEventHasEnoughUpgradeableItemsRequirement, IMapEventMetaRequirement, upgradeableItemsRequired)
    bool CanBeShown() const override {
        // Only the inventory is searched, so an upgradeable item in the backpack doesn't help to
        // meet the number.
        auto& items = Hero().currentInventory->itemData;
        return std::count_if(items.begin(), items.end(), [](auto& item) { return !!item.itemInfo->Upgrade; }) >=
               upgradeableItemsRequired;
    }

    int upgradeableItemsRequired = 0;
};

// The comparison is strict, so a hero at exactly full health fails. The rule for a shared run is
// tested first and passes whatever the health is.
class MapEventHasLessThanMaxHPRequirement : public IMapEventMetaRequirement {
    REFLECT_TYPE(MapEventHasLessThanMaxHPRequirement, IMapEventMetaRequirement)
    bool CanBeShown() const override {
        // Where everybody meets the same, nobody is asked how he feels.
        return Hero().Rules().sameForEverybody || Hero().baseStats.CurrentHP < Hero().baseStats.MaxHP();
    }
};

class MapEventMinTowerLevelRequirement : public IMapEventMetaRequirement {
    REFLECT_TYPE(MapEventMinTowerLevelRequirement, IMapEventMetaRequirement, minTowerLevelRequirement)
    bool CanBeShown() const override {
        auto& account = *Game().CurrentGameState();
        // A negative index turns into a huge size_t, so the one comparison with size() below
        // rejects negative and too large values alike. It has to stand before the access to
        // AllTowerStates.
        auto index = size_t(account.LastTowerStateSelectedIndex);
        return Hero().isChampion && index < account.AllTowerStates.size() &&
               account.AllTowerStates[index].CurrentFloor >= minTowerLevelRequirement;
    }

    int minTowerLevelRequirement = 0;
};

// Nothing is compared with a number here: a single entry in what NotOwned returns for the perks of
// the hero's class is enough.
class MapEventNotEnoughPerksRequirement : public IMapEventMetaRequirement {
    REFLECT_TYPE(MapEventNotEnoughPerksRequirement, IMapEventMetaRequirement)
    bool CanBeShown() const override {
        return !PerkOffer::NotOwned(Hero(), Hero().currentClassData()->allPosiblePerks).empty();
    }
};

// One hurt animal at a time.
class MapEventOnlyOnePetRequirement : public IMapEventMetaRequirement {
    REFLECT_TYPE(MapEventOnlyOnePetRequirement, IMapEventMetaRequirement)
    bool CanBeShown() const override {
        // An item is recognised by its id, which must equal that of some pet's petItemHurt. Pets
        // without such an item are skipped before the pointer is followed.
        auto isHurtPet = [](auto& item) {
            auto& pets = Registry().AllPets;
            return std::any_of(pets.begin(), pets.end(),
                               [&](auto& pet) { return pet->petItemHurt && pet->petItemHurt->ItemID == item.id; });
        };
        // Both places are searched, since a hurt animal put away in the backpack has to block the
        // event just like one in the inventory.
        auto &items = Hero().currentInventory->itemData, &backpack = Hero().currentBackpack->itemData;
        return std::none_of(items.begin(), items.end(), isHurtPet) &&
               std::none_of(backpack.begin(), backpack.end(), isHurtPet);
    }
};

// Holds as long as the pet's id is missing from the account's unlocked list. If no pet is set, the
// check fails instead of following a null pointer.
class MapEventPetUnlockedRequirement : public IMapEventMetaRequirement {
    REFLECT_TYPE(MapEventPetUnlockedRequirement, IMapEventMetaRequirement, petToUnlock)
    bool CanBeShown() const override {
        auto& known = Game().CurrentGameState()->PetsState.AllUnlockedPetsIDs;
        return petToUnlock && std::find(known.begin(), known.end(), petToUnlock->id) == known.end();
    }

    Shared<PetScriptable> petToUnlock; // not tamed yet
};

} // namespace
