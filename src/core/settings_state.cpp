/*
 * Keeps the switch as an integer in Preferences; any value but 1 reads as off.
 */
#include "core/settings_state.h"

#include "engine/storage/preferences.h"

bool SettingsState::BatterySaverActive() { return Preferences::GetInt("BatterySaverActive") == 1; }
void SettingsState::SetBatterySaverActive(bool active) { Preferences::SetInt("BatterySaverActive", active); }
