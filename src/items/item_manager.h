// Every item of the game by its number.
#pragma once

#include "engine/definition.h"

class ItemScriptable;

class ItemManager {
public:
    static const std::map<int, Shared<ItemScriptable>>& AllItemsByID();

    // A copy to work with, of the item that took its place when the number is retired; none when the game
    // doesn't know it.
    static std::shared_ptr<ItemScriptable> GetClone(int id);
};
