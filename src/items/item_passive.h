// What an item does while it merely lies in a fighter's grid: a pet or a captured soul joins the battle.
#pragma once

#include "core/item_records.h"
#include "engine/definition.h"
#include "engine/ref.h"
#include "engine/text/texts.h"

class Character;
class CharacterStats;
class ClassScriptable;
class EnemyAIBase;
class Item;
class ItemData;
class Material;
class Perk;
class PetScriptable;
class ZoneDefinition;

class ItemPassive : public Polymorphic, public Referable, public std::enable_shared_from_this<ItemPassive> {
public:
    REFLECTED(ItemPassive)

    Ref<::Item> Item; // the card that it belongs to
    LocalizedText localizedDescription;

    virtual void Setup(::Item& item); // for a new card: reads what the item remembers
    virtual void OnBattleStart() {}
    virtual std::string GetLocalizedDescription() const { return localizedDescription.Text(); }

    std::shared_ptr<ItemPassive> GetClone() const;
};

// A passive that brings an ally; its row in the preview has a button that tells about the ally.
class ISummonableAllyPassive {
public:
    virtual ~ISummonableAllyPassive() = default;
    virtual void OnInfoTapped() = 0;
};

// Calls an ally when a battle starts, as far as its owner may field one more. The item goes when the ally dies.
class ItemSummonAllyPassive : public ItemPassive, public ISummonableAllyPassive {
public:
    REFLECTED(ItemSummonAllyPassive)

    void OnBattleStart() override;
    void OnInfoTapped() override;

protected:
    struct Ally {
        std::string id, name;
        LocalizedText localizedName;
        Shared<ClassScriptable> allyClass;
        std::shared_ptr<CharacterStats> stats;
        std::shared_ptr<ItemData> inventory;
        int level = 0;
    };
    virtual std::optional<Ally> GetAlly() const = 0; // none: nobody comes
    virtual void BeforeSummon(CharacterStats&) const {}
    virtual void OnSummoned(Character& ally);
    virtual void RemoveItem();
    const CharacterStats* HolderStats() const; // or none

private:
    void OnAllyDied(Character* ally);
};

class ItemSummonCapturedEnemyPassive : public ItemSummonAllyPassive {
public:
    REFLECTED_TYPE(ItemSummonCapturedEnemyPassive)

    NecronomiconCapturedSoulData CapturedSoulData;
    Shared<Perk> CaptureSoulPerk;
    Shared<Material> captureSoulMaterial; // that the summoned soul wears

    void Setup(::Item& item) override;
    std::string GetLocalizedDescription() const override;
    void Dress(Character& ally) const; // as a captured soul

protected:
    std::optional<Ally> GetAlly() const override;
    void BeforeSummon(CharacterStats& stats) const override;
    void OnSummoned(Character& ally) override;
    void RemoveItem() override;

private:
    bool removed = false; // in this battle

    void OnBeforeBattleEnd();
};

// What a pet's item remembers.
struct PetItemData {
    bool IsDead = false;

    REFLECTED(PetItemData)
};

class ItemSummonPetPassive : public ItemSummonAllyPassive {
public:
    REFLECTED_TYPE(ItemSummonPetPassive)

    ::PetItemData PetItemData;

    void Setup(::Item& item) override;
    void OnBattleStart() override;
    std::string GetLocalizedDescription() const override;
    Shared<PetScriptable> Pet() const; // or none

protected:
    std::optional<Ally> GetAlly() const override;
    void RemoveItem() override;
};

// Only a line of text.
class ItemSummonDoesNothing : public ItemPassive {
public:
    REFLECTED_TYPE(ItemSummonDoesNothing)
};

void ReadCustom(const Json& json, std::shared_ptr<ItemPassive>& passive, JsonForm form);
void WriteCustom(const std::shared_ptr<ItemPassive>& passive, std::string& out, JsonForm form);
