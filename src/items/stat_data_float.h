// One number of an action: its damage, its shield or its heal.
#pragma once

#include "engine/reflect.h"

struct StatDataFloat {
    StatDataFloat(float baseValue = 0) : BaseValue(baseValue), CurrentValue(baseValue) {}

    float BaseValue;    // as authored
    float CurrentValue; // after challenges, effects and power-ups

    // How much the hero's energies strengthen it, by colour: the exact share and the whole points it gives.
    float RedEnergyStatEffectiveness = 0, BlueEnergyStatEffectiveness = 0;
    float GreenEnergyStatEffectiveness = 0, WhiteEnergyStatEffectiveness = 0;
    int RedEnergyStatIncrease = 0, BlueEnergyStatIncrease = 0, GreenEnergyStatIncrease = 0, WhiteEnergyStatIncrease = 0;

    int StatIncrease() const {
        return RedEnergyStatIncrease + BlueEnergyStatIncrease + GreenEnergyStatIncrease + WhiteEnergyStatIncrease;
    }
    float Value() const { return CurrentValue + float(StatIncrease()); }
    float BaseValueStatIncrease() const { return BaseValue + float(StatIncrease()); }

    void Nullify();
};

// Data files give the authored value alone.
void ReadCustom(const Json& json, StatDataFloat& stat, JsonForm form);
void WriteCustom(const StatDataFloat& stat, std::string& out, JsonForm form);
