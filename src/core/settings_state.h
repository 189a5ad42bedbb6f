// What the player has set for this device, beside the settings of sound and language.
#pragma once

struct SettingsState {
    static bool BatterySaverActive();
    static void SetBatterySaverActive(bool active); // GameManager::UpdateTargetFrameRate makes it count
};
