#include "items/inventory_backpack_ui.h"

#include "arena/arena_drop_slots.h"
#include "engine/ui/button.h"

REFLECTION_TYPE(InventoryBackpackUI, InventoryTabs, trash, itemUpgrade, itemOrderButton)
