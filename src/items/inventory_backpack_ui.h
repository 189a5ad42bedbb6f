// The player's own items in the arena's shop: two grids on two tabs, and where cards are sold or made better.
#pragma once

#include "engine/object.h"

class ArenaItemUpgrade;
class ArenaTrash;
class BackpackInventory;
class Button;
class CharacterStats;
class Item;
class PlayerState;
struct OnItemGrabbedEvent;
struct OnItemReleasedEvent;

// On a tab. A card that is held over it for a moment opens it.
class InventoryBackpackButton : public Component {
public:
    REFLECTED_TYPE(InventoryBackpackButton)

    bool isMainInventory = false; // else the backpack's
};

class InventoryBackpackUI : public Component {
public:
    REFLECTED_TYPE(InventoryBackpackUI)

    Event<> OnAnyItemGrabbed, OnAnyItemReleased, OnAnyItemAbsorbed, OnAnyItemUpgraded;

    Ref<BackpackInventory> inventory, backpack;
    Ref<ArenaTrash> trash;
    Ref<ArenaItemUpgrade> itemUpgrade;
    Ref<Button> itemOrderButton; // of the shop's screen

    void Setup(const PlayerState& playerState);
    void ChangeInventory();
    bool GrabbingItem() const { return bool(grabbedItem); }

protected:
    void Start() override;
    void Update() override;

private:
    bool IsOwn(const Item& item) const;
    void OnItemGrabbed(const OnItemGrabbedEvent& event);
    void OnItemReleased(const OnItemReleasedEvent& event);
    void OnItemPreviewOpen(Item* item);
    void AskToSell(Item& item);
    void AskToUpgrade(Item& item);
    void OnTrashConfirmed(Item* item, bool confirmed);
    void UpgradeItem(Item* item, bool confirmed);
    void Forget(); // the card that was held
    void UpdateItems();

    Ref<Button> inventoryButton, backpackButton;
    Ref<Item> grabbedItem;
    bool blockInventoryChange = false;
    float currentTime = 0; // that a tab has been hovered over
};
