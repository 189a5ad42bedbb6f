// A grid of item cards of one cell or several: the base of every item grid of the game.
#pragma once

#include "items/card_place.h"
#include "items/item.h"

class GridLayout;
class InventorySlot;
class ItemData;
class ItemPassive;
enum class SlotState;

// The cells that a card covers, or would cover.
struct ItemSlot {
    std::vector<vec2> slot;
    const BackpackInventory* inventory = nullptr;

    bool Has(vec2 cell) const { return std::find(slot.begin(), slot.end(), cell) != slot.end(); }
};

// Shows an ItemData, and keeps it in step with every card that is dropped here or taken away. Cells are counted from
// the upper left one, (0, 0).
//
// A grid without cells below it has no pictures, and neither have its cards.
class BackpackInventory : public CardPlace {
public:
    REFLECTED_TYPE(BackpackInventory)

    static constexpr float SPACING_SIZE = 12; // between two cells

    Event<Item*> OnItemRemoved, OnItemAdded; // taken out; dropped into it
    Event<Item*> OnItemShown;                // made for an item of the content that it shares

    // Each covered cell with its card, oldest first. In battle a card stands under its upper left cell only.
    std::vector<std::pair<vec2, Item*>> currentItems;
    Ref<Character> Host;
    std::shared_ptr<const CharacterStats> HostStats;
    std::shared_ptr<ItemData> data;
    bool IsShop = false;
    bool ForcedItemsDisallowDeposit = false;

    // With a copy of the content: a fighter's cards, a shop's, or some that are only looked at.
    void Setup(const ItemData& content, Character* host, std::shared_ptr<const CharacterStats> hostStats,
               bool newCanUseShrineUpgrade, bool isShop = false);
    // With the content itself: what is moved here is moved there, and what changes there is shown here at once.
    void Share(std::shared_ptr<ItemData> content, std::shared_ptr<const CharacterStats> hostStats);
    virtual Item* CreateItem(std::shared_ptr<ItemScriptable> item, vec2 slot);

    bool Takes(const Item& card) const override;
    void Hover(Item* card) override;
    void Drop(Item& card) override;

    // What lies in its way may move to where it comes from. Answers false, and changes nothing, where it doesn't fit.
    virtual bool TryAddItem(Item& itemToAdd, vec2 slotToAdd);

    void AddItem(vec2 slot, Item& item);
    void RemoveItem(vec2 slot, bool destroyItem);

    Item* ItemAt(vec2 cell) const;         // none where no card lies
    std::vector<Item*> Items() const;      // each card once, oldest first
    std::vector<Item*> ItemsByRow() const; // each card once, by the row and then the column of its upper left cell

    // With checkSwap one card may be in the way, if swapItemSlot is a place for it in the grid of itemToAdd.
    bool CanAddItemAtPos(const Item& itemToAdd, vec2 itemToAddSlot, bool checkSwap, Item*& swapItem, vec2& swapItemSlot,
                         const std::vector<vec2>& UnoccupiedSlotsFromSwap = {}) const;
    bool CanAddItemAtPos(const Item& itemToAdd, vec2 itemToAddSlot, bool checkSwap) const;
    ItemSlot GetSlots(const Item& itemToAdd, vec2 futureSlot) const;
    static ItemSlot GetSlots(const Item& itemToAdd); // as it lies
    InventorySlot* GetInventorySlot(vec2 slot) const;
    std::vector<Item*> GetItemsInSlot(const std::vector<vec2>& cells) const;
    std::vector<InventorySlot*> GetOccupiableInventorySlots(const ItemSlot& slots) const;
    bool IsValidPosition(vec2 slot) const;
    int MaxX() const { return gridSizeX; }
    int MaxY() const { return gridSizeY; }

    void PaintSlot(const Item& item, vec2 slot, SlotState state);
    void PaintSelfSlots(const Item& item);
    void ClearProyection();
    void RefreshInventorySlotsAlpha();
    void RefreshSize();

    // What summons allies in battle, as many as the owner may field.
    std::vector<std::pair<ItemPassive*, Item*>> GetActiveAllyItems() const;
    void SetItemsGrabbeable(bool on);
    void SetItemsEnergyType(const std::string& classType);
    void UpdateItemStats(std::shared_ptr<const CharacterStats> stats); // the numbers on all cards

protected:
    void Awake() override { RefreshSize(); }

    Item* MakeCard(std::shared_ptr<ItemScriptable> item, vec2 slot, bool grabbeable);
    void FinishCard(Item& card); // what it remembers, its passives and its numbers
    void Place(Item& card, vec2 slot);
    void MarkCovered(vec2 cell, bool covered);

private:
    void Empty(std::shared_ptr<ItemData> content);
    void FollowContent();
    void TakeOffCells(Item& card, bool destroy);
    vec2 PlaceBelow(const Item& card) const; // the nearest to where it is held
    bool TryFindSwapPosition(const Item& card, const Item& other, const ItemSlot& target, vec2& place) const;
    void OnCardDropped(Item*) { RefreshInventorySlotsAlpha(); }

    Ref<GridLayout> grid;                       // none without pictures
    std::vector<InventorySlot*> inventorySlots; // row by row
    bool canUseShrineUpgrade = false;
    bool takesOffers = false; // what a seller offers belongs to the hero as soon as it lies here
    int gridSizeX = 3, gridSizeY = 2;
};
