// What a perk does. There are five kinds: some take part in battles (battle_power_up.h), the others
// change the hero's stats, the run map, or act once.
#pragma once

#include "core/common_types.h"
#include "engine/definition.h"
#include "engine/draw/texture.h"
#include "engine/text/texts.h"

class MapTile;
class OptionPopup;

enum class PowerUpType { BATTLE = 0, ITEM = 1, STATS = 2, MAP = 3, INSTANT = 4 };
REFLECT_ENUM(PowerUpType, BATTLE, ITEM, STATS, MAP, INSTANT)

class PowerUp : public Definition {
public:
    REFLECTED(PowerUp)

    LocalizedText description;
    SpriteRef icon;

    virtual PowerUpType type() const = 0;
    virtual std::string Description() const;
    virtual std::string GetQuantifiedDescription(int count) const; // of so many alike

protected:
    virtual TextArguments DescriptionArguments() const { return {}; } // the numbers in description
};

// Fixed changes, folded in whenever stats are read. The order of percentages matters.
class StatPowerUp : public PowerUp {
public:
    REFLECTED_TYPE(StatPowerUp)

    int ExtraFlatHP = 0;      // also heals once, when the perk is taken
    float ExtraPercentHP = 0; // 0.1 is a tenth more
    int ExtraEnergies = 0;    // drawn each turn
    int ExtraAllyCount = 0;
    std::vector<EnergyType> EnergiesToAddToPool; // once, when the perk is taken

    PowerUpType type() const override { return PowerUpType::STATS; }
    std::string Description() const override { return GetQuantifiedDescription(1); }
    std::string GetQuantifiedDescription(int count) const override;

    float ApplyMaxHp(float CurrentMaxHp) const;
};

// Acts on the run map and its rewards.
class MapPowerUp : public PowerUp {
public:
    REFLECTED(MapPowerUp)

    int Order = 0; // the highest first

    PowerUpType type() const override { return PowerUpType::MAP; }
    virtual void OnMapEventOptionSetup(OptionPopup&, MapTile&) const {} // a tile's dialog opened
};

class GreedyPowerUp : public MapPowerUp {
public:
    REFLECTED_TYPE(GreedyPowerUp)

    float encounterGoldMultiplier = 1.5f, eventsGoldMultiplier = 1.5f;

    float EncounterGoldMultiplier() const { return encounterGoldMultiplier; }
    float EventsGoldMultiplier() const { return eventsGoldMultiplier; }
};

// Acts once, when its perk is taken.
class InstantPowerUp : public PowerUp {
public:
    REFLECTED(InstantPowerUp)

    PowerUpType type() const override { return PowerUpType::INSTANT; }
    virtual void OnPowerUpAcquired() const {}
};
