// The player's own items in the arena's shop: two grids on two tabs, and where cards are sold or made better.
#pragma once

#include "items/inventory_tabs.h"

class ArenaItemUpgrade;
class ArenaTrash;
class Button;
class Item;
struct OnItemGrabbedEvent;
struct OnItemReleasedEvent;

class InventoryBackpackUI : public InventoryTabs {
public:
    REFLECTED_TYPE(InventoryBackpackUI)

    Event<> OnAnyItemGrabbed, OnAnyItemReleased, OnAnyItemAbsorbed, OnAnyItemUpgraded;

    Ref<ArenaTrash> trash;
    Ref<ArenaItemUpgrade> itemUpgrade;
    Ref<Button> itemOrderButton; // of the shop's screen

    void Setup(PlayerState& playerState);
    bool GrabbingItem() const { return bool(grabbedItem); }

protected:
    void Start() override;
    bool IsCardHeld() const override { return grabbedItem && !blockInventoryChange; }

private:
    void OnItemGrabbed(const OnItemGrabbedEvent& event);
    void OnItemReleased(const OnItemReleasedEvent& event);
    void OnItemPreviewOpen(Item* item);
    void AskToSell(Item& item);
    void AskToUpgrade(Item& item);
    void OnTrashConfirmed(Item* item, bool confirmed);
    void UpgradeItem(Item* item, bool confirmed);
    void Forget(); // the card that was held

    Ref<Item> grabbedItem;
    bool blockInventoryChange = false;
};
