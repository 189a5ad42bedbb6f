// A pet: tamed on the run map, unlocked for good by winning that run, taken along as an item.
#pragma once

#include "battle/combatants/ally_scriptable.h"
#include "engine/draw/texture.h"

class ItemScriptable;
class Condition;

class PetScriptable : public AllyScriptable {
public:
    REFLECTED(PetScriptable)

    Shared<Definition> unlockPetEvent; // the map event in which it is tamed
    std::vector<Shared<Condition>> stepsToUnlock;
    Shared<ItemScriptable> petItemHurt; // the wounded pet, carried until the run is won
    Shared<ItemScriptable> petItem;     // brings it into runs
    LocalizedText localizedDescription;
    SpriteRef icon;
    bool isUnlockedByDefault = false; // comes with the pet house
    bool showsInBestiary = false;
    int healingTime = 0;

    virtual void ApplyUpgrades(CharacterStats& characterStats) const = 0; // bought in the armory
};

class BatPetScriptable : public PetScriptable {
public:
    REFLECTED_TYPE(BatPetScriptable)
    void ApplyUpgrades(CharacterStats& characterStats) const override;
};
class CatPetScriptable : public PetScriptable {
public:
    REFLECTED_TYPE(CatPetScriptable)
    void ApplyUpgrades(CharacterStats& characterStats) const override;
};
class DogPetScriptable : public PetScriptable {
public:
    REFLECTED_TYPE(DogPetScriptable)
    void ApplyUpgrades(CharacterStats& characterStats) const override;
};

// The armory has nothing for these.
class FireballPetScriptable : public PetScriptable {
public:
    REFLECTED_TYPE(FireballPetScriptable)
    void ApplyUpgrades(CharacterStats&) const override {}
};
class FrogPetScriptable : public PetScriptable {
public:
    REFLECTED_TYPE(FrogPetScriptable)
    void ApplyUpgrades(CharacterStats&) const override {}
};
class PigPetScriptable : public PetScriptable {
public:
    REFLECTED_TYPE(PigPetScriptable)
    void ApplyUpgrades(CharacterStats&) const override {}
};
class PorcupinePetScriptable : public PetScriptable {
public:
    REFLECTED_TYPE(PorcupinePetScriptable)
    void ApplyUpgrades(CharacterStats&) const override {}
};
class SnowballPetScriptable : public PetScriptable {
public:
    REFLECTED_TYPE(SnowballPetScriptable)
    void ApplyUpgrades(CharacterStats&) const override {}
};
