// Kinds of items. Some answer the gesture of a challenge, the others only say what an item is.
#pragma once

#include "items/item_scriptable.h"

class PetScriptable;

class ItemAxe : public ItemScriptable {
    REFLECTED_TYPE(ItemAxe)
};
class ItemBase : public ItemScriptable {
    REFLECTED_TYPE(ItemBase)
};
class ItemDagger : public ItemScriptable {
    REFLECTED_TYPE(ItemDagger)
};
class ItemHammer : public ItemScriptable {
    REFLECTED_TYPE(ItemHammer)
};
class ItemJump : public ItemScriptable {
    REFLECTED_TYPE(ItemJump)
};
class ItemPoisonDagger : public ItemScriptable {
    REFLECTED_TYPE(ItemPoisonDagger)
};
class ItemShortBow : public ItemScriptable {
    REFLECTED_TYPE(ItemShortBow)
};
class ItemSpear : public ItemScriptable {
    REFLECTED_TYPE(ItemSpear)
};
class ItemConsumableBomb : public ItemScriptable {
    REFLECTED_TYPE(ItemConsumableBomb)
};
class ItemConsumableLesserHealPotion : public ItemScriptable {
    REFLECTED_TYPE(ItemConsumableLesserHealPotion)
};

// A wounded pet that is carried home.
class ItemPetHurt : public ItemScriptable {
    REFLECTED_TYPE(ItemPetHurt)

    Shared<PetScriptable> PetScriptableToUnlock; // unused: the pet itself names this item
};

// Items whose action the player's gesture makes stronger or weaker.
class ItemWithChallenge : public ItemScriptable {
    REFLECTED(ItemWithChallenge)

    void ApplyChallenge(ItemAction& action, float multiplayer) const override;

protected:
    enum class Gesture { Perfect, Poor, Failed }; // anything between changes nothing
    virtual void Apply(ItemAction& action, Gesture gesture) const = 0;
};

class ItemSword : public ItemWithChallenge {
    REFLECTED_TYPE(ItemSword)

protected:
    void Apply(ItemAction& action, Gesture gesture) const override; // to the damage
};
class ItemWand : public ItemSword {
    REFLECTED_TYPE(ItemWand)
};
class ItemWhip : public ItemSword {
    REFLECTED_TYPE(ItemWhip)
};

class ItemShield : public ItemWithChallenge {
    REFLECTED_TYPE(ItemShield)

protected:
    void Apply(ItemAction& action, Gesture gesture) const override;
};

// The first debuff is a poison.
class ItemPoisonDart : public ItemWithChallenge {
    REFLECTED_TYPE(ItemPoisonDart)

protected:
    void Apply(ItemAction& action, Gesture gesture) const override;
};

// The first debuff is a burn.
class ItemTorch : public ItemWithChallenge {
    REFLECTED_TYPE(ItemTorch)

protected:
    void Apply(ItemAction& action, Gesture gesture) const override;
};
