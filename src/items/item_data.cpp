/*
 * Keeps a grid's contents as two parallel lists, items and their remembered states, matched by
 * slot. AddItem and RemoveItem change both lists together, and Init builds a whole replacement
 * through AddItem before taking it over. States are held by shared pointer, so a change made
 * through one grid shows in another that shares them; ToShared and CopyOfStates make separate ones
 * instead. The JSON functions at the end carry the items alone.
 */
#include "items/item_data.h"

#include "engine/json.h"
#include "engine/log.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"

REFLECTION(ItemData, void, inventoryGridsize, itemData, allPersistantItemData, OrderSlots)
REFLECTION_TYPE(StartingInventories, Definition, inventories)

ItemSerializableData ItemSerializableData::Create(vec2 slot, int id) {
    return {"", slot, id, ItemManager::GetClone(id)};
}

std::shared_ptr<PersistantItemData> WholeCard::MakeState() const {
    return std::make_shared<PersistantItemData>(
        PersistantItemData{.currentUses = currentUses, .metadata = metadata, .isStartingCard = isStartingCard});
}

std::shared_ptr<ItemScriptable> WholeCard::MakeItem() const { return ItemManager::GetClone(id); }

// The use count isn't handed on, so the upgraded card starts with the default one. An id that
// yields no item throws as well.
WholeCard WholeCard::Upgraded() const {
    auto item = MakeItem();
    if (!item || !item->Upgrade) throw std::logic_error("item " + std::to_string(id) + " has no upgrade");
    return {.id = item->Upgrade->ItemID, .metadata = metadata, .isStartingCard = isStartingCard};
}

// Compares the exact slot, the corner from which an item extends, not the other cells it covers.
// The requires branch lets one test serve both lists: pointers to states and plain items.
static auto At(vec2 slot) {
    return [slot](auto& record) {
        if constexpr (requires { record->slot; }) return record->slot == slot;
        else return record.slot == slot;
    };
}

void ItemData::Init(ivec2 gridSize, const std::vector<ItemSerializableData>& items,
                    const std::vector<std::shared_ptr<PersistantItemData>>& persistentData,
                    std::vector<ivec2> orderSlots) {
    // The arguments may be this grid's own lists.
    ItemData fresh;
    for (auto& item : items) {
        // Each accepted item has left a state in fresh under its slot, so a state found here means
        // the slot is taken. Of two items with the same slot the first stays.
        if (fresh.FindState(item.slot)) {
            Log::Warning("item " + std::to_string(item.id) + " left out: another one lies in its place");
            continue;
        }
        auto clone = item.Clone();
        if (!clone.itemInfo) {
            Log::Error("unknown item " + std::to_string(item.id) + " left out");
            continue;
        }
        auto state = std::find_if(persistentData.begin(), persistentData.end(), At(item.slot));
        // The state is shared with the given list, not copied. A null makes AddItem create one.
        fresh.AddItem(std::move(clone), state == persistentData.end() ? nullptr : *state);
    }
    // Only the lists move over, so the listeners on this grid's OnChanged stay. They are called
    // once at the end, because the AddItem calls above raised the event of fresh.
    itemData = std::move(fresh.itemData);
    allPersistantItemData = std::move(fresh.allPersistantItemData);
    inventoryGridsize = gridSize;
    OrderSlots = std::move(orderSlots);
    OnChanged.Raise();
}

void ItemData::OverrideState(const ItemData& other) {
    inventoryGridsize = other.inventoryGridsize;
    itemData = other.itemData;
    allPersistantItemData = other.allPersistantItemData;
    OrderSlots = other.OrderSlots;
    OnChanged.Raise();
}

std::shared_ptr<ItemData>
ItemData::CreateInstance(ivec2 gridSize, const std::vector<ItemSerializableData>& items,
                         const std::vector<std::shared_ptr<PersistantItemData>>& persistentData,
                         std::vector<ivec2> orderSlots) {
    auto made = std::make_shared<ItemData>();
    made->Init(gridSize, items, persistentData, std::move(orderSlots));
    return made;
}

std::vector<std::shared_ptr<PersistantItemData>> ItemData::ToShared(const std::vector<PersistantItemData>& states) {
    std::vector<std::shared_ptr<PersistantItemData>> shared;
    for (auto& state : states) shared.push_back(std::make_shared<PersistantItemData>(state));
    return shared;
}

std::vector<PersistantItemData> ItemData::CopyOfStates() const {
    std::vector<PersistantItemData> copies;
    for (auto& state : allPersistantItemData) copies.push_back(*state);
    return copies;
}

// Takes the slot as given, without testing for free room or the grid's bounds. A state that is
// passed in gets the item's slot, because lookups go by it.
void ItemData::AddItem(ItemSerializableData item, std::shared_ptr<PersistantItemData> state) {
    if (!state) state = std::make_shared<PersistantItemData>();
    state->slot = item.slot;
    itemData.push_back(std::move(item));
    allPersistantItemData.push_back(std::move(state));
    OnChanged.Raise();
}

std::shared_ptr<PersistantItemData> ItemData::RemoveItem(vec2 slot) {
    auto item = std::find_if(itemData.begin(), itemData.end(), At(slot));
    if (item == itemData.end()) return nullptr;
    itemData.erase(item);
    // This local pointer keeps the state alive for the caller after the list lets go of it.
    auto removed = FindState(slot);
    std::erase(allPersistantItemData, removed);
    OnChanged.Raise();
    return removed;
}

std::shared_ptr<PersistantItemData> ItemData::FindState(vec2 slot) const {
    auto state = std::find_if(allPersistantItemData.begin(), allPersistantItemData.end(), At(slot));
    return state == allPersistantItemData.end() ? nullptr : *state;
}

WholeCard ItemData::CardAt(vec2 slot) const {
    auto item = std::find_if(itemData.begin(), itemData.end(), At(slot));
    if (item == itemData.end()) throw std::logic_error("no card lies there");
    // Relies on the two lists being in step: FindState must not answer null for an item that
    // exists.
    return WholeCard::Of(item->id, *FindState(slot));
}

std::optional<vec2> ItemData::FirstFreePlace(vec2 size, Search search) const {
    auto isFree = [&](vec2 place) {
        return std::none_of(itemData.begin(), itemData.end(), [&](auto& other) {
            // Two rectangles overlap when each starts before the other ends, on both axes.
            // Touching edges don't count: an item of size 2x1 at (0, 0) leaves (2, 0) free, since
            // 2 < 2 is false.
            return glm::all(glm::lessThan(place, other.slot + other.itemInfo->size)) &&
                   glm::all(glm::lessThan(other.slot, place + size));
        });
    };
    // The last place at which the size still fits. It is negative on an axis where the size
    // exceeds the grid, so the loops find nothing.
    vec2 room = vec2(inventoryGridsize) - size;
    int inner = search == Search::ByRows ? 0 : 1;
    // The inner axis runs fastest: x for rows, y for columns. In a 3x2 grid with a 2x1 item at (0,
    // 0), another 2x1 item by rows fails at (0, 0) and (1, 0), then gets (0, 1).
    for (vec2 place(0); place[1 - inner] <= room[1 - inner]; place[1 - inner]++)
        for (place[inner] = 0; place[inner] <= room[inner]; place[inner]++)
            if (isFree(place)) return place;
    return std::nullopt;
}

// Order doesn't matter and repeats aren't matched up: items 5, 5 equal the list 5, 7.
bool ItemData::Equals(const std::vector<int>& itemIDs) const {
    return itemData.size() == itemIDs.size() && std::all_of(itemData.begin(), itemData.end(), [&](auto& item) {
               return std::find(itemIDs.begin(), itemIDs.end(), item.id) != itemIDs.end();
           });
}

void ReadCustom(const Json& json, Shared<ItemData>& inventory, JsonForm form) {
    if (reflection::IsNull(json)) {
        inventory = nullptr;
        return;
    }
    std::vector<ItemSerializableData> items;
    ReadValue(json, items, form);
    auto read = std::make_shared<ItemData>();
    // The data has no grid size, so every inventory read here gets this one. AddItem gives each
    // item a fresh state.
    read->inventoryGridsize = {3, 2};
    for (auto& item : items) read->AddItem(item);
    inventory = read;
}
// Size, states and preferred order aren't written, so they don't survive a round trip.
void WriteCustom(const Shared<ItemData>& inventory, std::string& out, JsonForm form) {
    out += inventory ? WriteValue(inventory->itemData, form) : "null";
}
