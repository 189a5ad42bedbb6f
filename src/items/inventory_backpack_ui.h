// The player's own cards in the arena's shop, with what can be done with them there.
#pragma once

#include "items/inventory_tabs.h"

class CardPlace;

class InventoryBackpackUI : public InventoryTabs {
public:
    REFLECTED_TYPE(InventoryBackpackUI)

    Ref<CardPlace> trash, itemUpgrade;
    Ref<Button> itemOrderButton;
};
