// What lies in one inventory grid: items, what each of them remembers, and the order in which automatic
// battles prefer them.
#pragma once

#include "core/item_records.h"
#include "engine/definition.h"
#include "engine/event.h"

class ItemData {
public:
    ivec2 inventoryGridsize{0}; // columns and rows
    std::vector<ItemSerializableData> itemData;
    // One for each item, in the order of the items. Cards work on them, so copies of a grid share them.
    std::vector<std::shared_ptr<PersistantItemData>> allPersistantItemData;
    std::vector<ivec2> OrderSlots;
    Event<> OnChanged; // an item has come or gone
    static constexpr size_t unlisted = 1;

    REFLECTED(ItemData)

    // Makes its own copies of the items. One without a state gets a fresh one and surplus states are dropped,
    // and so are items that the game doesn't know or whose place is taken.
    void Init(ivec2 gridSize, const std::vector<ItemSerializableData>& items,
              const std::vector<std::shared_ptr<PersistantItemData>>& persistentData = {},
              std::vector<ivec2> orderSlots = {});
    static std::shared_ptr<ItemData>
    CreateInstance(ivec2 gridSize, const std::vector<ItemSerializableData>& items,
                   const std::vector<std::shared_ptr<PersistantItemData>>& persistentData = {},
                   std::vector<ivec2> orderSlots = {});

    void OverrideState(const ItemData& other); // shares its items and their states

    // The saved form, and back.
    static std::vector<std::shared_ptr<PersistantItemData>> ToShared(const std::vector<PersistantItemData>& states);
    std::vector<PersistantItemData> CopyOfStates() const;

    void AddItem(ItemSerializableData item, std::shared_ptr<PersistantItemData> state = nullptr); // none: a fresh one
    // Takes the item at that place out and answers what it remembered; none when there is no item.
    std::shared_ptr<PersistantItemData> RemoveItem(vec2 slot);
    std::shared_ptr<PersistantItemData> FindState(vec2 slot) const;
    WholeCard CardAt(vec2 slot) const; // throws when there is none

    // For an item. A hero fills his bags by columns, a seller his shelves by rows.
    enum class Search { ByRows, ByColumns };
    std::optional<vec2> FirstFreePlace(vec2 size, Search search = Search::ByRows) const;
    bool Equals(const std::vector<int>& itemIDs) const; // as many items, and each of them listed
};

// What new heroes of one class and weapon tier may start with.
class StartingInventories : public Definition {
public:
    REFLECTED_TYPE(StartingInventories)

    std::vector<Shared<ItemData>> inventories; // in data files just their items
};
void ReadCustom(const Json& json, Shared<ItemData>& inventory, JsonForm form);
void WriteCustom(const Shared<ItemData>& inventory, std::string& out, JsonForm form);
