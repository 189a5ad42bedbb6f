/*
 * Hides its object at start when the upgrade is already unlocked.
 */
#include "overworld/show_town_hall_upgrade.h"

#include "city/town_hall_upgrade_scriptable.h"

REFLECTION_TYPE(ShowTownHallUpgrade, Component, townhallUpgrade)

void ShowTownHallUpgrade::Start() { GetObject().SetActive(!townhallUpgrade->IsUnlocked()); }
