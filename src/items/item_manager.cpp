/*
 * Finds items by number and hands out copies of them. The map is read from the definitions at the
 * first call, and again at the first call after a reload has emptied it. GetClone looks there
 * first and asks the migrations only when the number is unknown.
 */
#include "items/item_manager.h"

#include "engine/app.h"
#include "engine/log.h"
#include "items/item_scriptable.h"

REFLECTION(ItemMigrationData, void, oldID, newID)
REFLECTION_TYPE(ItemMigrationDatabase, Definition, itemMigrationDataList)

// Made anew when the files are read again, and before anybody else hears of that.
static struct Known : Referable {
    Known() {
        App::OnReload.Add(this, [this] { items.clear(); });
    }
    std::map<int, Shared<ItemScriptable>> items;
} known;

const std::map<int, Shared<ItemScriptable>>& ItemManager::AllItemsByID() {
    auto& items = known.items;
    if (!items.empty()) return items;
    for (auto& item : Definitions::Folder<ItemScriptable>("Items")) {
        // The first item with a number keeps it; a later one is logged and left out.
        auto [first, added] = items.emplace(item->ItemID, item);
        if (!added) Log::Error(item->path + " has the number of " + first->second->path);
    }
    return items;
}

std::shared_ptr<ItemScriptable> ItemManager::GetClone(int id) {
    auto& items = AllItemsByID();
    auto found = items.find(id);
    if (found == items.end()) {
        auto migrations = Definitions::Find<ItemMigrationDatabase>("ItemMigrationDatabase");
        // One step only: a new number that is itself missing from the map gives none.
        if (auto newID = migrations ? migrations->HasBeenMigrated(id) : std::nullopt) found = items.find(*newID);
    }
    return found == items.end() ? nullptr : found->second->Clone();
}

std::optional<int> ItemMigrationDatabase::HasBeenMigrated(int oldID) const {
    for (auto& migration : itemMigrationDataList)
        if (migration.oldID == oldID) return migration.newID;
    return std::nullopt;
}
