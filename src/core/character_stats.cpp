/*
 * Works out a combatant's effective stats from base values and the power-ups of two perk lists,
 * temporal perks ahead of held ones. Maximum HP, energy draw and ally count are not cached, so a
 * new perk shows at the next read, whereas CurrentHP and the stored energy decks are changed once,
 * when perks are added. The copies for zones and items start from Clone, raise the base values and
 * fill CurrentHP last, once MaxHP is final.
 */
#include "core/character_stats.h"

#include "engine/numbers.h"
#include "items/item.h"
#include "items/item_passive.h"
#include "perks/powerups/battle_power_up.h"
#include "perks/powerups/perk.h"
#include "zones/zone_definition.h"

namespace {

using Perks = std::vector<Shared<Perk>>;

// Matches by dynamic type, so asking for a base class also finds everything derived from it. A
// perk that stands in the list twice contributes its power-ups twice.
template <class T> std::vector<Shared<T>> PowerUpsOf(const Perks& perks) {
    std::vector<Shared<T>> found;
    for (auto& perk : perks)
        for (auto& powerUp : perk->allPowerUps)
            if (auto fitting = std::dynamic_pointer_cast<const T>(powerUp)) found.push_back(fitting);
    return found;
}

template <class T> std::vector<T> Joined(std::vector<T> first, const std::vector<T>& second) {
    first.insert(first.end(), second.begin(), second.end());
    return first;
}

} // namespace

std::vector<Shared<StatPowerUp>> CharacterStats::GetAllStatsPowerUps() const {
    return Joined(PowerUpsOf<StatPowerUp>(temporalPerks), PowerUpsOf<StatPowerUp>(allCurrentPerks));
}

std::vector<Shared<BattlePowerUp>> CharacterStats::GetAllBattlePowerUps() const {
    return Joined(PowerUpsOf<BattlePowerUp>(temporalPerks), PowerUpsOf<BattlePowerUp>(allCurrentPerks));
}

std::vector<Shared<MapPowerUp>> CharacterStats::GetAllMapPowerUps() const {
    auto sorted = [](const Perks& perks) {
        auto powerUps = PowerUpsOf<MapPowerUp>(perks);
        // Higher Order comes first, and the stable sort keeps perk order among equals. Each list
        // is sorted by itself, so a temporal power-up of Order 1 still precedes a held one of
        // Order 5.
        std::stable_sort(powerUps.begin(), powerUps.end(), [](auto& a, auto& b) { return a->Order > b->Order; });
        return powerUps;
    };
    return Joined(sorted(temporalPerks), sorted(allCurrentPerks));
}

// Read at every hit: no lists are made for it.
template <class Use> static void ForEachStatPowerUp(const CharacterStats& stats, Use use) {
    for (auto* perks : {&stats.temporalPerks, &stats.allCurrentPerks})
        for (auto& perk : *perks)
            for (auto& powerUp : perk->allPowerUps)
                if (powerUp->type() == PowerUpType::STATS) use(static_cast<const StatPowerUp&>(*powerUp));
}

float CharacterStats::MaxHP() const {
    float hp = BaseMaxHp;
    // Each power-up receives the result of the one before, so the order of perks can matter to the
    // total.
    ForEachStatPowerUp(*this, [&](auto& powerUp) { hp = powerUp.ApplyMaxHp(hp); });
    return hp;
}

int CharacterStats::EnergyDraw() const {
    int count = BaseEnergyDraw;
    ForEachStatPowerUp(*this, [&](auto& powerUp) { count += powerUp.ExtraEnergies; });
    return count;
}

int CharacterStats::MaxAlliesCount() const {
    int count = BaseAllyCount;
    ForEachStatPowerUp(*this, [&](auto& powerUp) { count += powerUp.ExtraAllyCount; });
    return count;
}

std::vector<Shared<PowerUp>> CharacterStats::PowerUpsOfPerks() const {
    return Joined(PowerUpsOf<PowerUp>(temporalPerks), PowerUpsOf<PowerUp>(allCurrentPerks));
}

bool CharacterStats::HasPerk(int id) const {
    return std::any_of(allCurrentPerks.begin(), allCurrentPerks.end(), [&](auto& perk) { return perk->ID == id; });
}

void CharacterStats::AddPerk(const Shared<Perk>& perk) {
    for (auto& powerUp : PowerUpsOf<StatPowerUp>({perk})) {
        CurrentHP += float(powerUp->ExtraFlatHP);
        EnergyDeckStored = Joined(EnergyDeckStored, powerUp->EnergiesToAddToPool);
    }
    allCurrentPerks.push_back(perk);
    // Comes after the perk is stored, so a handler that reads these stats already finds it among
    // the held ones.
    for (auto& powerUp : PowerUpsOf<InstantPowerUp>({perk})) powerUp->OnPowerUpAcquired();
}

void CharacterStats::AddPerk(const Perks& perks) {
    for (auto& perk : perks) AddPerk(perk);
}

// The temporal deck is rebuilt from nothing, so an empty list clears it. Unlike AddPerk, this
// leaves CurrentHP alone and sets off no instant power-ups.
void CharacterStats::AddTemporalPerks(const Perks& perks) {
    temporalPerks = perks;
    TemporalPerksDeckStored.clear();
    for (auto& powerUp : PowerUpsOf<StatPowerUp>(perks))
        TemporalPerksDeckStored = Joined(TemporalPerksDeckStored, powerUp->EnergiesToAddToPool);
}

CharacterStats CharacterStats::Clone() const {
    auto clone = *this;
    clone.AddTemporalPerks({});
    return clone;
}

CharacterStats CharacterStats::CloneApplyZoneDefinition(const ZoneDefinition& zoneDefinition, int level) const {
    auto clone = Clone();
    clone.Level = level;
    // The step is rounded once and then multiplied. With a MaxHP of 50, 0.1 per level and 4 flat
    // HP, the step is 5, and level 3 adds 5 * 2 + 4 = 14 to the base. Level 1 adds just the flat
    // part.
    int step = Round(clone.MaxHP() * zoneDefinition.extraHPPercentPerLevel);
    clone.BaseMaxHp += float(step * (level - 1) + zoneDefinition.extraFlatHP);
    clone.CurrentHP = clone.MaxHP();
    clone.BaseEnergyDraw = std::max(1, BaseEnergyDraw + zoneDefinition.enemyExtraEnergies);
    return clone;
}

CharacterStats CharacterStats::CloneAndApplyStatsFromItem(const ItemPassive* itemPassive) const {
    auto clone = Clone();
    // Without an item or host stats the plain clone is returned, its CurrentHP not refilled.
    if (!itemPassive || !itemPassive->Item || !itemPassive->Item->HostStats) return clone;
    auto& host = *itemPassive->Item->HostStats;
    clone.BaseMaxHp += float(Round(clone.MaxHP() * host.AlliesExtraHealthPercentage));
    clone.BaseEnergyDraw += host.AlliesExtraEnergiesDrawCount;
    if (auto* captured = dynamic_cast<const ItemSummonCapturedEnemyPassive*>(itemPassive))
        clone.BaseMaxHp += float(Round(clone.MaxHP() * captured->CapturedSoulData.extraHPMultiplier));
    clone.CurrentHP = clone.MaxHP();
    return clone;
}
