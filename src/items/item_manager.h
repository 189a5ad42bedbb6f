// Every item of the game by its number.
#pragma once

#include <map>

#include "engine/definition.h"

class ItemScriptable;

class ItemManager {
public:
    static const std::map<int, Shared<ItemScriptable>>& AllItemsByID();

    // A copy to work with; of a retired item the one that took its place. None when the game doesn't know it.
    static std::shared_ptr<ItemScriptable> GetClone(int id);
};

// Items that were retired after a release, and what took their places. Saves keep the old number.
struct ItemMigrationData {
    int oldID = 0, newID = 0;

    REFLECTED(ItemMigrationData)
};
class ItemMigrationDatabase : public Definition {
public:
    REFLECTED_TYPE(ItemMigrationDatabase)

    std::vector<ItemMigrationData> itemMigrationDataList;

    std::optional<int> HasBeenMigrated(int oldID) const; // the new number, or none
};
