/*
 * Clears a stat, and reads and writes it as a bare number.
 */
#include "items/stat_data_float.h"

void StatDataFloat::Nullify() {
    CurrentValue = 0;
    RedEnergyStatIncrease = BlueEnergyStatIncrease = GreenEnergyStatIncrease = WhiteEnergyStatIncrease = 0;
}

void ReadCustom(const Json& json, StatDataFloat& stat, JsonForm form) {
    float baseValue = 0;
    ReadValue(json, baseValue, form);
    // Builds a fresh stat: CurrentValue starts at the number read, and all increases at 0.
    stat = baseValue;
}
void WriteCustom(const StatDataFloat& stat, std::string& out, JsonForm) { WriteNumber(stat.BaseValue, out); }
