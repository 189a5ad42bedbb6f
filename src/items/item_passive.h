// What an item does while it merely lies in a fighter's grid: a pet or a captured soul joins the battle.
#pragma once

#include "core/item_records.h"
#include "engine/definition.h"
#include "engine/ref.h"
#include "engine/text/texts.h"

class Character;
class CharacterStats;
class Item;
class Material;
class Perk;
class PetScriptable;

class ItemPassive : public Polymorphic, public Referable, public std::enable_shared_from_this<ItemPassive> {
public:
    REFLECTED_TYPE(ItemPassive)

    Ref<::Item> Item; // the card that it belongs to
    LocalizedText localizedDescription;

    virtual void Setup(::Item& item);
    virtual void OnBattleStart() {}
    virtual std::string GetLocalizedDescription() const { return localizedDescription.Text(); }
    virtual std::shared_ptr<ItemPassive> GetClone() const { return std::make_shared<ItemPassive>(); }
};

// A passive that brings an ally; its row in the preview has a button that tells about the ally.
class ISummonableAllyPassive {
public:
    virtual ~ISummonableAllyPassive() = default;
    virtual void OnInfoTapped() = 0;
};

// A soul that the necronomicon has captured fights beside the one who carries it.
class ItemSummonCapturedEnemyPassive : public ItemPassive, public ISummonableAllyPassive {
public:
    REFLECTED_TYPE(ItemSummonCapturedEnemyPassive)

    NecronomiconCapturedSoulData CapturedSoulData;
    Shared<Perk> CaptureSoulPerk;
    Shared<Material> captureSoulMaterial;

    void Setup(::Item& item) override;
    void OnBattleStart() override;
    std::string GetLocalizedDescription() const override;
    std::shared_ptr<ItemPassive> GetClone() const override;
    void OnInfoTapped() override;

private:
    bool removed = false;

    void OnBeforeBattleEnd();
    void OnAllyDied(Character& ally);
    void RemoveItem();
};

struct PetItemData {
    bool IsDead = false;

    REFLECTED(PetItemData)
};

// The pet that the item stands for follows its owner into battle.
class ItemSummonPetPassive : public ItemPassive, public ISummonableAllyPassive {
public:
    REFLECTED_TYPE(ItemSummonPetPassive)

    ::PetItemData PetItemData;
    Shared<PetScriptable> petScriptable;

    void Setup(::Item& item) override;
    void OnBattleStart() override;
    std::string GetLocalizedDescription() const override;
    std::shared_ptr<ItemPassive> GetClone() const override;
    void OnInfoTapped() override;

private:
    void OnPetDied(Character& pet);
};

// Only a line of text.
class ItemSummonDoesNothing : public ItemPassive {
public:
    REFLECTED_TYPE(ItemSummonDoesNothing)

    std::shared_ptr<ItemPassive> GetClone() const override;
};

void ReadCustom(const Json& json, std::shared_ptr<ItemPassive>& passive, JsonForm form);
void WriteCustom(const std::shared_ptr<ItemPassive>& passive, std::string& out, JsonForm form);
