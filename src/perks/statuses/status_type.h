// The kinds of status effects. Their numbers are part of saves and data files.
#pragma once

#include "engine/reflect.h"

// Numbers the kinds of status effects and makes their names known to reflection. Each number is
// written out, so adding a kind or moving a line shifts no other. A new kind takes a number that
// is still free, from 30 on, and is also listed in the reflection below.
enum class StatusType {
    Burn = 0,
    Poison = 1,
    Stun = 2,
    Freeze = 3,
    Dodge = 4,
    HealRegen = 5,
    Weaken = 6,
    Slow = 7,
    Thorn = 8,
    Petrify = 9,
    AntiPoison = 10,
    Bleeding = 11,
    Guarded = 12,
    Guarding = 13,
    AntiStun = 14,
    MegaBurn = 15,
    MamothDefenceStance = 16,
    MamothAttackStance = 17,
    Camouflage = 18,
    Fatigue = 19,
    Haste = 20,
    BardSongOfValor = 21,
    BardHealingMelody = 22,
    BardSerenadeOfPeace = 23,
    BardSymphonyOfTheElements = 24,
    BardHarmonyOfProtection = 25,
    BardVampireBallad = 26,
    BardFrenziedRhythm = 27,
    PaladinBlessing = 28,
    Strength = 29
};
// The names matter too: the perk weights match a trait of items to its status by equal text, so a
// kind that is renamed only here would no longer be found there.
REFLECT_ENUM(StatusType, Burn, Poison, Stun, Freeze, Dodge, HealRegen, Weaken, Slow, Thorn, Petrify, AntiPoison,
             Bleeding, Guarded, Guarding, AntiStun, MegaBurn, MamothDefenceStance, MamothAttackStance, Camouflage,
             Fatigue, Haste, BardSongOfValor, BardHealingMelody, BardSerenadeOfPeace, BardSymphonyOfTheElements,
             BardHarmonyOfProtection, BardVampireBallad, BardFrenziedRhythm, PaladinBlessing, Strength)
