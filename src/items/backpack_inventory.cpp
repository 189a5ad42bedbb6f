/*
 * Shows the content of an ItemData as cards on a grid and keeps three things in step: the cards,
 * the marks on the cells and the data's records. Setup works on an ItemData newly made for it,
 * while Share follows one that others may change too. A card held over the grid passes through
 * Hover, and on release through Drop and TryAddItem; both ask PlaceBelow and CanAddItemAtPos, so
 * it lands where it was painted. currentItems has an entry for each covered cell, so a large card
 * stands there several times.
 */
#include "items/backpack_inventory.h"

#include "battle/combatants/character.h"
#include "engine/input.h"
#include "engine/ui/layout.h"
#include "items/hero_cards.h"
#include "items/inventory_slot.h"
#include "items/item_data.h"
#include "items/item_passive.h"
#include "items/item_scriptable.h"
#include "items/item_view.h"

REFLECTION_TYPE(BackpackInventory, CardPlace, grid, ForcedItemsDisallowDeposit, takesOffers, gridSizeX, gridSizeY)

void BackpackInventory::RefreshSize() {
    if (!grid) return;
    grid->cellSize = {Item::SIZE_X, Item::SIZE_Y};
    grid->spacing = vec2(SPACING_SIZE);
}

// Doesn't follow the content passed in: later changes to that don't show up here. Host, stats and
// flags are set before the cards are made, because MakeCard and FinishCard read them.
void BackpackInventory::Setup(const ItemData& content, Character* host, std::shared_ptr<const CharacterStats> hostStats,
                              bool newCanUseShrineUpgrade, bool isShop) {
    Empty(ItemData::CreateInstance(content.inventoryGridsize, content.itemData, content.allPersistantItemData,
                                   content.OrderSlots));
    IsShop = isShop;
    canUseShrineUpgrade = newCanUseShrineUpgrade;
    Host = host;
    HostStats = std::move(hostStats);
    // Walks a copy, since AddItem adds a record to data when it finds no state for a slot, which
    // could upset a loop over the list itself.
    for (auto& item : std::vector(data->itemData)) CreateItem(item.itemInfo, item.slot);
    RefreshInventorySlotsAlpha();
}

void BackpackInventory::Share(std::shared_ptr<ItemData> content, std::shared_ptr<const CharacterStats> hostStats) {
    // Sharing the same content again keeps the cards and only brings stats and content up to date.
    // The content must not be null, as Empty reads its size.
    if (content != data) {
        Empty(content);
        data->OnChanged.Add(this, &BackpackInventory::FollowContent);
    }
    canUseShrineUpgrade = true;
    // Comes before FollowContent, so that cards made there already use the new stats.
    UpdateItemStats(std::move(hostStats));
    FollowContent();
}

// Clears the view and takes over new content without making its cards. The old content loses its
// cards here but keeps its records, since other views may show it.
void BackpackInventory::Empty(std::shared_ptr<ItemData> content) {
    if (data) data->OnChanged.RemoveAllOf(this);
    // Has to happen before the grid size changes: the cells to unmark are found by the old width.
    for (auto* card : Items()) TakeOffCells(*card, true);
    data = std::move(content);
    gridSizeX = data->inventoryGridsize.x;
    gridSizeY = data->inventoryGridsize.y;

    RefreshSize(); // it may not have woken yet
    if (grid) inventorySlots = GetObject().GetAllInChildren<InventorySlot>(true);
    for (auto* slot : inventorySlots) slot->ocupate = false;
}

// A card is known by its state: an equal item on the same cell is another card.
void BackpackInventory::FollowContent() {
    // Cards that no longer match go first, so their cells count as empty when the next loop looks
    // for records without a card. The data is left alone in both.
    for (auto* card : Items())
        if (data->FindState(card->slotPosition).get() != &card->persistanData()) TakeOffCells(*card, true);
    for (auto& item : std::vector(data->itemData))
        if (!ItemAt(item.slot)) OnItemShown.Raise(CreateItem(item.itemInfo->Clone(), item.slot));
    RefreshInventorySlotsAlpha();
}

// The card has to be added before it is finished, because AddItem sees to it that the data holds a
// state for the slot, and FinishCard looks that state up.
Item* BackpackInventory::CreateItem(std::shared_ptr<ItemScriptable> item, vec2 slot) {
    auto* card = MakeCard(std::move(item), slot, true);
    AddItem(slot, *card);
    FinishCard(*card);
    return card;
}

// Only makes the card. It covers no cell and stands in no list until AddItem is called.
Item* BackpackInventory::MakeCard(std::shared_ptr<ItemScriptable> item, vec2 slot, bool grabbeable) {
    auto* card = Item::Make(*item, &GetObject(), bool(grid));
    card->SetupItem(std::move(item), Host.Get(), HostStats, this, slot, grabbeable);
    return card;
}

void BackpackInventory::FinishCard(Item& card) {
    if (auto state = data->FindState(card.slotPosition)) card.SetupPersistanData(state);
    for (auto& passive : card.itemInfo->baseStats.Passives) passive->Setup(card);
    // Comes last, after the card has its state and its passives are set up, so that the result can
    // take both into account.
    card.WorkOutFor(HostStats, canUseShrineUpgrade);
}

void BackpackInventory::UpdateItemStats(std::shared_ptr<const CharacterStats> stats) {
    HostStats = std::move(stats);
    for (auto* item : Items()) item->WorkOutFor(HostStats, canUseShrineUpgrade);
}

// Puts the card down without asking whether the place is free; callers check with CanAddItemAtPos
// first. Position and inventory are set at the top since GetSlots works out the covered cells from
// them.
void BackpackInventory::AddItem(vec2 slot, Item& item) {
    item.slotPosition = slot;
    item.inventory = this;
    item.GetObject().SetParent(&GetObject());
    item.OnDropItem.Add(this, &BackpackInventory::OnCardDropped);
    Place(item, slot);
    for (vec2 cell : GetSlots(item).slot) {
        // One entry for each cell: a card of two by two cells makes four.
        currentItems.push_back({cell, &item});
        MarkCovered(cell, true);
    }
    // A card made from the data finds its record there already. A card moved here doesn't, and
    // gets one below.
    if (data->FindState(slot)) return;
    // The record that it brings may belong to another grid's content as well.
    auto state = item.Whole().MakeState();
    // The card takes the new state before the data does. Should data->AddItem raise OnChanged,
    // FollowContent compares these states and would otherwise destroy the card as a stranger.
    item.SetupPersistanData(state);
    ItemSerializableData record{.slot = slot, .id = item.itemInfo->ItemID, .itemInfo = item.itemInfo->Clone()};
    record.itemInfo->WorkOutFor(HostStats.get(), canUseShrineUpgrade);
    data->AddItem(std::move(record), state);
}

// Any cell that the card covers will do as the slot; an empty one changes nothing. With
// destroyItem false the card lives on, to be placed elsewhere.
void BackpackInventory::RemoveItem(vec2 slot, bool destroyItem) {
    auto* item = ItemAt(slot);
    if (!item) return;
    // Off the cells before the record goes: if the data raised OnChanged first, FollowContent
    // would find a card without its record and destroy it, even one that is only being moved.
    TakeOffCells(*item, destroyItem);
    data->RemoveItem(item->slotPosition);
    OnItemRemoved.Raise(item);
    RefreshInventorySlotsAlpha();
}

// Touches the view only, never the data. The card keeps its inventory and slotPosition, so until
// it is added elsewhere GetSlots still gives the cells it came from.
void BackpackInventory::TakeOffCells(Item& card, bool destroy) {
    // A card in the player's hand is let go before it is destroyed.
    if (destroy && card.grabbed) card.LetGo();
    for (vec2 cell : GetSlots(card).slot) MarkCovered(cell, false);
    std::erase_if(currentItems, [&](auto& entry) { return entry.second == &card; });
    card.OnDropItem.Remove(this, &BackpackInventory::OnCardDropped);
    if (destroy) card.GetObject().Destroy();
}

// A grid's cells stand in its upper left corner.
void BackpackInventory::Place(Item& card, vec2 slot) {
    auto* rect = grid ? card.GetObject().GetRect() : nullptr;
    if (!rect) return;
    // With cells of 100 and gaps of 10, slot (2, 1) has its corner at (220, 110). A card of 100 by
    // 100 gets its middle at (270, 160), set as (270, -160) because rows count downwards and the
    // screen's y upwards.
    vec2 corner = slot * (grid->cellSize + grid->spacing);
    vec2 middle = corner + card.Size() / 2.f;
    rect->SetLocalScale(1);
    rect->SetAnchors({0, 1}, {0, 1});
    rect->SetAnchoredPosition({middle.x, -middle.y});
}

// Not where cards are only shown, and not from a second view of the hero's own ones.
bool BackpackInventory::Takes(const Item& card) const {
    if (IsShop || ForcedItemsDisallowDeposit || (card.InShop() && !takesOffers)) return false;
    auto* view = GetObject().GetInParents<HeroCards>();
    // Null for a card without an inventory or from outside any HeroCards; such a card isn't
    // refused on this ground.
    auto* from = card.inventory ? card.inventory->GetObject().GetInParents<HeroCards>() : nullptr;
    return !view || !from || view == from;
}

void BackpackInventory::Hover(Item* card) {
    if (!card) return ClearProyection();
    // It is as large in the hand as it would lie here.
    auto sizeOf = [](Object& object) { return glm::length(vec3(object.GetTransform().Matrix()[0])); };
    // The first column's length is an object's scale in the world. In a grid at 0.5, a card whose
    // parent is at 1 gets 0.5.
    card->GetTransform().SetLocalScale(sizeOf(GetObject()) / sizeOf(*card->GetObject().Parent()));

    vec2 place = PlaceBelow(*card);
    // A place that can be had by a swap is painted as placeable too, just as Drop would accept it.
    PaintSlot(*card, place, CanAddItemAtPos(*card, place, true) ? SlotState::Placeable : SlotState::Ocupate);
}

void BackpackInventory::Drop(Item& card) {
    if (TryAddItem(card, PlaceBelow(card))) return;
    // What is on offer goes as beside the cells: a place is found for it, or the hero is asked to make room.
    if (auto* beside = GetObject().GetInParents<PickSlot>(); beside && beside->Takes(card)) beside->Drop(card);
}

// Finds the slot for the card's upper left cell from the pointer. It is kept within the grid, so a
// card held past the edge means the nearest place inside.
vec2 BackpackInventory::PlaceBelow(const Item& card) const {
    // held is how far from its middle the card was gripped; without it the card would jump to the
    // pointer.
    vec2 middle(GetTransform().ToLocal(vec3(Input::PointerPosition(), 0)) - card.held);
    Rect area = GetObject().GetRect()->LocalRect();
    vec2 corner = vec2(middle.x - area.min.x, area.max.y - middle.y) - card.Size() / 2.f;
    // The last slot where the card still fits: (4, 3) for a card of two by one in a grid of six by
    // four.
    ivec2 last = ivec2(gridSizeX, gridSizeY) - ivec2(card.itemInfo->size);
    auto nearest = [&](vec2 lean) {
        return vec2(glm::clamp(ivec2(glm::round(corner / (grid->cellSize + grid->spacing) + lean)), ivec2(0), last));
    };
    // Halfway between two places a free one is meant: a wide card is often held in its middle and dropped on a cell.
    constexpr float halfway = 0.1f;
    // Only near halfway do the leans differ: 1.45 rounds to 2 with +0.1 and to 1 with -0.1, while
    // 1.3 gives 1 both ways. Places right and below are tried first, and swaps don't count here.
    // If no place is free, plain rounding decides, and the caller sees whether a swap is possible.
    for (vec2 lean : {vec2(1, 1), vec2(-1, 1), vec2(1, -1), vec2(-1, -1)})
        if (vec2 place = nearest(lean * halfway); CanAddItemAtPos(card, place, false)) return place;
    return nearest(vec2(0));
}

// Moves a card here from another grid, from this one or from none, and swaps it with the one in
// its way if need be. Everything is checked before the first change, so false means that nothing
// has moved.
bool BackpackInventory::TryAddItem(Item& itemToAdd, vec2 slotToAdd) {
    auto* from = itemToAdd.inventory.Get();
    Item* displaced = nullptr;
    vec2 place;
    if (!CanAddItemAtPos(itemToAdd, slotToAdd, true, displaced, place)) return false;

    // Both cards leave before either is put down. They may take over each other's cells, and
    // AddItem would mistake a record still lying at the slot for the card's own.
    if (from) from->RemoveItem(itemToAdd.slotPosition, false);
    if (displaced) {
        RemoveItem(displaced->slotPosition, false);
        // from can't be null here: CanAddItemAtPos names a displaced card only if the one to add
        // has an inventory.
        from->AddItem(place, *displaced);
    }
    AddItem(slotToAdd, itemToAdd);
    RefreshInventorySlotsAlpha();
    if (displaced) from->RefreshInventorySlotsAlpha();
    // Raised for the card that was dropped, not for the one that had to make way.
    OnItemAdded.Raise(&itemToAdd);
    return true;
}

// ---- places

Item* BackpackInventory::ItemAt(vec2 cell) const {
    for (auto& [slot, item] : currentItems)
        if (slot == cell || item->Covers(cell)) return item;
    return nullptr;
}

// Each card once, in the order of adding. The list is a copy, so a caller may take cards off the
// cells while walking through it.
std::vector<Item*> BackpackInventory::Items() const {
    std::vector<Item*> items;
    for (auto& [slot, item] : currentItems)
        if (std::find(items.begin(), items.end(), item) == items.end()) items.push_back(item);
    return items;
}

std::vector<Item*> BackpackInventory::ItemsByRow() const {
    auto items = Items();
    std::stable_sort(items.begin(), items.end(), [](auto* a, auto* b) {
        // Rows first, then columns: (3, 0) comes before (0, 1).
        return std::pair(a->slotPosition.y, a->slotPosition.x) < std::pair(b->slotPosition.y, b->slotPosition.x);
    });
    return items;
}

// Names a card once however many of the cells it covers. CanAddItemAtPos relies on this when it
// counts the cards in the way.
std::vector<Item*> BackpackInventory::GetItemsInSlot(const std::vector<vec2>& cells) const {
    std::vector<Item*> found;
    for (vec2 cell : cells) {
        auto* item = ItemAt(cell);
        if (item && std::find(found.begin(), found.end(), item) == found.end()) found.push_back(item);
    }
    return found;
}

// The cells that the card would cover at futureSlot, inside the grid or not: one with local cells
// (0, 0) and (1, 0) covers (2, 1) and (3, 1) at (2, 1).
ItemSlot BackpackInventory::GetSlots(const Item& itemToAdd, vec2 futureSlot) const {
    ItemSlot slots{itemToAdd.localSlotsPositions, this};
    for (vec2& cell : slots.slot) cell += futureSlot;
    return slots;
}

// The cells where the card lies now, in whatever inventory that is; none if it has no inventory.
ItemSlot BackpackInventory::GetSlots(const Item& itemToAdd) {
    auto* inventory = itemToAdd.inventory.Get();
    return inventory ? inventory->GetSlots(itemToAdd, itemToAdd.slotPosition) : ItemSlot{};
}

InventorySlot* BackpackInventory::GetInventorySlot(vec2 slot) const {
    if (!IsValidPosition(slot)) return nullptr;
    // The slots are stored row by row: in a grid six wide, (2, 1) is index 8. There may be fewer
    // slot objects than cells, or none without a grid, hence the check below.
    size_t index = size_t(slot.y) * size_t(gridSizeX) + size_t(slot.x);
    return index < inventorySlots.size() ? inventorySlots[index] : nullptr;
}

bool BackpackInventory::IsValidPosition(vec2 slot) const {
    return slot.x >= 0 && slot.x < float(gridSizeX) && slot.y >= 0 && slot.y < float(gridSizeY);
}

bool BackpackInventory::CanAddItemAtPos(const Item& itemToAdd, vec2 itemToAddSlot, bool checkSwap) const {
    Item* swapItem;
    vec2 swapItemSlot;
    return CanAddItemAtPos(itemToAdd, itemToAddSlot, checkSwap, swapItem, swapItemSlot);
}

// Tells whether the card may lie there. With checkSwap a single card in the way is allowed if it
// can move to where this one comes from; swapItem and swapItemSlot then say which and where, and
// swapItem stays null otherwise. UnoccupiedSlotsFromSwap are cells to be counted as free already.
bool BackpackInventory::CanAddItemAtPos(const Item& itemToAdd, vec2 itemToAddSlot, bool checkSwap, Item*& swapItem,
                                        vec2& swapItemSlot, const std::vector<vec2>& UnoccupiedSlotsFromSwap) const {
    swapItem = nullptr;
    swapItemSlot = vec2(0);
    auto own = GetSlots(itemToAdd), target = GetSlots(itemToAdd, itemToAddSlot);
    ItemSlot treatedAsFree{UnoccupiedSlotsFromSwap};
    std::vector<vec2> covered;
    for (vec2 cell : target.slot) {
        if (!IsValidPosition(cell)) return false;
        // The card's own cells don't block it, so it can be shifted by one cell over itself. That
        // holds in its own grid only: the same coordinates elsewhere are other cells.
        if ((own.inventory == this && own.Has(cell)) || treatedAsFree.Has(cell)) continue;
        if (ItemAt(cell)) covered.push_back(cell);
    }
    if (covered.empty()) return true;
    // A card without an inventory has no place to offer in exchange, so it can't swap.
    if (!checkSwap || !itemToAdd.CanSwapItems || !itemToAdd.inventory) return false;
    auto inTheWay = GetItemsInSlot(covered);
    if (inTheWay.size() != 1 || !inTheWay[0]->CanSwapItems) return false;
    if (!TryFindSwapPosition(itemToAdd, *inTheWay[0], target, swapItemSlot)) return false;
    swapItem = inTheWay[0];
    return true;
}

// The nearest place to where the card comes from that the other one fits into.
bool BackpackInventory::TryFindSwapPosition(const Item& card, const Item& other, const ItemSlot& target,
                                            vec2& place) const {
    auto& source = *card.inventory;
    auto own = GetSlots(card);
    bool sameGrid = &source == this;
    vec2 size = card.itemInfo->size, otherSize = other.itemInfo->size;
    auto fits = [&](vec2 candidate) {
        Item* none;
        vec2 nowhere;
        // Swaps are off for this question; otherwise the two methods could go on calling each
        // other. The cells that the card is leaving count as free.
        if (!source.CanAddItemAtPos(other, candidate, false, none, nowhere, own.slot)) return false;
        auto cells = source.GetSlots(other, candidate).slot;
        // Within one grid the other card must also keep clear of the cells that the first one is
        // about to take.
        if (sameGrid && std::any_of(cells.begin(), cells.end(), [&](vec2 cell) { return target.Has(cell); }))
            return false;
        place = candidate;
        return true;
    };

    for (vec2 cell : own.slot)
        if (fits(cell)) return true;
    // For cards of different size. If the other is three cells wide and this one a single cell, x
    // runs from -2 to 2 around the old place, so that the larger card may cover the vacated cell
    // from either side.
    vec2 reach = glm::abs(size - otherSize);
    for (float x = -reach.x; x <= reach.x; x++)
        for (float y = -reach.y; y <= reach.y; y++)
            if (fits(card.slotPosition + vec2(x, y))) return true;
    // As a last resort any free place in the source grid will do, searched column by column from
    // the left.
    for (int x = 0; x < source.gridSizeX; x++)
        for (int y = 0; y < source.gridSizeY; y++)
            if (!source.ItemAt({x, y}) && fits({x, y})) return true;
    return false;
}

// ---- cells

void BackpackInventory::MarkCovered(vec2 cell, bool covered) {
    auto* slot = GetInventorySlot(cell);
    if (!slot) return;
    slot->ocupate = covered;
    slot->Paint(SlotState::Normal); // no card is held over it any more
}

void BackpackInventory::RefreshInventorySlotsAlpha() {
    for (auto* slot : inventorySlots) slot->ShowIfFree();
}

// Leaves out covered cells and those beyond the grid, so PaintSlot colours only the free part of a
// place.
std::vector<InventorySlot*> BackpackInventory::GetOccupiableInventorySlots(const ItemSlot& slots) const {
    std::vector<InventorySlot*> free;
    for (vec2 cell : slots.slot)
        if (auto* slot = GetInventorySlot(cell); slot && !slot->ocupate) free.push_back(slot);
    return free;
}

void BackpackInventory::PaintSlot(const Item& item, vec2 slot, SlotState state) {
    // Clears what was painted for the previous place, so that a moving card leaves no trail.
    ClearProyection();
    for (auto* target : GetOccupiableInventorySlots(GetSlots(item, slot))) target->Paint(state);
}

// Marks where a held card came from; a card from another inventory has no cells here.
// ClearProyection wipes these marks, and PaintSlot calls it, so this has to come after either of
// them.
void BackpackInventory::PaintSelfSlots(const Item& item) {
    if (!(item.inventory == this)) return;
    for (vec2 cell : GetSlots(item).slot)
        if (auto* slot = GetInventorySlot(cell)) {
            // The cells are still marked as covered while the card is held, so they are shown
            // regardless of that.
            slot->ShowAlways();
            slot->Paint(SlotState::OldPosition);
        }
}

void BackpackInventory::ClearProyection() {
    for (auto* slot : inventorySlots) {
        slot->ShowIfFree();
        slot->Paint(SlotState::Normal);
    }
}

// ---- all cards

std::vector<std::pair<ItemPassive*, Item*>> BackpackInventory::GetActiveAllyItems() const {
    std::vector<std::pair<ItemPassive*, Item*>> active;
    // Without stats no ally may come, and the list stays empty.
    int left = HostStats ? HostStats->MaxAlliesCount() : 0;
    for (auto* item : ItemsByRow()) {
        bool summons = false;
        for (auto& passive : item->itemInfo->currentStats.Passives) {
            // The limit counts cards, not passives. With room for one, the first summoning card by
            // row adds all of its summoning passives, and the cards after it add none.
            if (left == 0 || !dynamic_cast<ISummonableAllyPassive*>(passive.get())) continue;
            active.push_back({passive.get(), item});
            summons = true;
        }
        if (summons) left--;
    }
    return active;
}

// Reaches only the cards that are here now. CreateItem makes grabbeable ones, so this has to be
// repeated after new content.
void BackpackInventory::SetItemsGrabbeable(bool on) {
    for (auto* item : Items()) item->SetGrabbeable(on);
}

void BackpackInventory::SetItemsEnergyType(const std::string& classType) {
    for (auto* item : Items()) item->SetEnergyType(classType);
}
