// An item of the game: weapon, shield, book, consumable, pet ... Definitions are shared and never change;
// whoever holds an item works on its own Clone, whose currentStats follow the holder's situation.
#pragma once

#include <map>

#include "core/common_types.h"
#include "engine/draw/texture.h"
#include "engine/event.h"
#include "engine/text/texts.h"
#include "items/item_action.h"

class CharacterStats;
class Condition;
class ItemPassive;
enum class StatusType;

struct ItemStats {
    std::vector<ItemAction> actions;
    std::vector<std::shared_ptr<ItemPassive>> Passives;
    int Uses = 0; // of a consumable, in all

    bool isConsumable() const { return Uses > 0; }

    REFLECTED(ItemStats)
};

class ItemScriptable : public Definition {
public:
    REFLECTED_TYPE(ItemScriptable)

    // Also the names of the places at a hero's hands.
    enum class Category {
        None,
        Sword,
        Spear,
        Heavy,
        Dagger,
        Bow,
        Wand,
        Shield,
        Throwable,
        SpellBook,
        Dual,
        Ride,
        Edible,
        Charge,
        Count
    };

    static const std::map<StatusType, float> statusPoints; // what a status is worth to automatic turns

    int ItemID = -1;
    Event<> OnItemDepleted; // the card that shows it listens

    SpriteRef sprite;
    Color spriteTint;         // icons are white
    TemplateRef itemTemplate; // its card
    vec2 size{1};             // columns and rows
    bool ShowsInBestiary = false;
    std::vector<Shared<ItemScriptable>> familyItems; // known to the bestiary together with this one
    // A slot for each entry. All copies share the list of their definition: never write to it.
    std::shared_ptr<std::vector<EnergyType>> cost = std::make_shared<std::vector<EnergyType>>();
    std::string Name; // key in the table Items; the asset's own name unless told otherwise
    LocalizedText ExtraDescription;
    int UsesPerTurn = 0; // 0: no limit
    int currentTurnUses = 0;
    float energyInfluenceMultiplier = 0; // how much the hero's energies strengthen it; follows from the cost
    float extraEnergyInfluenceMultiplier = 0;
    ItemStats baseStats;
    ItemStats currentStats; // empty until the first UpdateStats
    TemplateRef model;      // the ItemToSpawn that a fighter holds; things of a category are held as they are drawn
    Shared<ItemScriptable> Upgrade; // to be cloned by whoever takes it
    Rarity rarity = Rarity::COMMON;
    std::vector<Shared<Condition>> requirements; // before it is offered
    float RedEffectiveness = 0, BlueEffectiveness = 0, GreenEffectiveness = 0, WhiteEffectiveness = 0;
    Category category = Category::None;
    float Points = 0; // weight in the choice of targets

    void AfterRead();

    bool isConsumable() const { return baseStats.isConsumable(); }

    std::shared_ptr<ItemScriptable> Clone() const;

    // All that it is worth for somebody; without stats, what is written in its definition.
    void WorkOutFor(const CharacterStats* holder, bool canUseShrineUpgrade = true);
    // The two steps of that: currentStats anew from the authored ones, and what the energies add, once.
    virtual void UpdateStats(const CharacterStats* currentPlayerStats = nullptr);
    void ModifyItemByEnergies(const std::vector<EnergyType>& energyDeckStored, bool canUseShrineUpgrade);

    // Makes the action stronger or weaker after the player's gesture; multiplayer is its result, 0 to 1.
    virtual void ApplyChallenge(ItemAction& action, float multiplayer) const;

    int baseGoldCost() const;
    int goldCost() const;
    float OffenceScore() const;
    float DefenseScore() const;
    bool CanBeShown() const;
    std::string LocalizedName() const { return Texts::Get("Items", Name); }
};
void ReadCustom(const Json& json, std::shared_ptr<std::vector<EnergyType>>& cost, JsonForm form);
void WriteCustom(const std::shared_ptr<std::vector<EnergyType>>& cost, std::string& out, JsonForm form);

using ItemCategory = ItemScriptable::Category;
REFLECT_ENUM(ItemCategory, None, Sword, Spear, Heavy, Dagger, Bow, Wand, Shield, Throwable, SpellBook, Dual, Ride,
             Edible, Charge, Count)
