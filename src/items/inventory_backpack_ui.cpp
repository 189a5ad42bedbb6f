/*
 * Registers the panel's places and its button with reflection.
 */
#include "items/inventory_backpack_ui.h"

#include "engine/ui/button.h"
#include "items/card_place.h"

REFLECTION_TYPE(InventoryBackpackUI, InventoryTabs, trash, itemUpgrade, itemOrderButton)
