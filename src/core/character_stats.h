// The stat block of a combatant: hero, enemy or ally. Saved inside hero records.
#pragma once

#include "core/common_types.h"
#include "engine/definition.h"

class BattlePowerUp;
class ItemPassive;
class MapPowerUp;
class Perk;
class PowerUp;
class StatPowerUp;
class StatusEffect;
class ZoneDefinition;

class CharacterStats {
public:
    int Level = 0;
    float BaseMaxHp = 0; // before perks
    float AlliesExtraHealthPercentage = 0;
    int AlliesExtraEnergiesDrawCount = 0;
    int AlliesExtraLevel = 0;
    float CurrentHP = 0;
    float CurrentShield = 0;
    int BaseEnergyDraw = 0;
    int BaseAllyCount = 0;
    int SkillLevel = 0;
    std::vector<EnergyType> TemporalPerksDeckStored;
    std::vector<EnergyType> EnergyDeckStored;
    int FuryBar = 0;
    std::vector<Element> strongElements;
    std::vector<Element> weakElements;

    // Never saved: perks come back from the ids beside the block, the others end with the battle.
    std::vector<std::shared_ptr<StatusEffect>> statusEffects; // oldest first
    std::vector<Shared<Perk>> allCurrentPerks;                // in the order acquired; one may stand there twice
    std::vector<Shared<Perk>> temporalPerks;                  // of curses, for this run or battle
    static constexpr size_t unlisted = 3;

    REFLECTED(CharacterStats)

    // With perks; worked out at every read, temporal perks first.
    float MaxHP() const;
    int EnergyDraw() const;
    int MaxAlliesCount() const;

    static constexpr int guardianAngelPerk = 370580, greedyPerk = 639816; // records ask for them, too

    // A held perk; those of curses don't count.
    bool HasPerk(int id) const;
    bool HasUnlimitedConsumablesPerk() const { return HasPerk(170070); }
    bool HasScavengerPerk() const { return HasPerk(428138); }
    bool HasResilientPerk() const { return HasPerk(424580); }
    bool HasSundererPerk() const { return HasPerk(209510); }
    bool HasGuardianAngelPerk() const { return HasPerk(guardianAngelPerk); }
    bool HasGreedyPerk() const { return HasPerk(greedyPerk); }
    bool HasArmoredPerk() const { return HasPerk(348066); }
    bool HasAegisBloomPerk() const { return HasPerk(489226); }
    bool IsGuest() const { return HasPerk(2008); }        // a foe that was invited
    std::vector<Shared<PowerUp>> PowerUpsOfPerks() const; // perk by perk, temporal ones first

    std::vector<Shared<StatPowerUp>> GetAllStatsPowerUps() const;
    std::vector<Shared<BattlePowerUp>> GetAllBattlePowerUps() const;
    std::vector<Shared<MapPowerUp>> GetAllMapPowerUps() const;

    void AddPerk(const Shared<Perk>& perk);
    void AddPerk(const std::vector<Shared<Perk>>& perks);
    void AddTemporalPerks(const std::vector<Shared<Perk>>& perks); // in place of the former ones

    CharacterStats Clone() const; // without temporal perks
    CharacterStats CloneApplyZoneDefinition(const ZoneDefinition& zoneDefinition, int level) const;
    CharacterStats CloneAndApplyStatsFromItem(const ItemPassive* itemPassive) const;
};
