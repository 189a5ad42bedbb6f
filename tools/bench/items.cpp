// What the hero's cards cost: in the panel that shows them, and in battles that nobody sees.
#include "benchmark.h"
#include "core/character_stats.h"
#include "engine/app.h"
#include "engine/scenes.h"
#include "engine/ui/canvas.h"
#include "items/backpack_inventory.h"
#include "items/item_data.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"

namespace {

// As many cards of one cell as there are cells.
ItemData Full(int columns, int rows) {
    ItemData data;
    data.inventoryGridsize = {columns, rows};
    auto item = ItemManager::AllItemsByID().begin();
    for (int i = 0; i < columns * rows; i++, ++item) {
        while (item->second->size != vec2(1) || item->second->cost->empty()) ++item;
        data.AddItem(ItemSerializableData::Create({i % columns, i / columns}, item->first), nullptr);
    }
    return data;
}

double RefreshTime(const char* mainGrid, const char* backpackGrid) {
    RunningGame game;
    auto* sheet = Object::CreateRect("Sheet");
    sheet->Add<Canvas>();
    auto make = [&](const char* path) {
        if (path) return Object::Instantiate(path, sheet)->Get<BackpackInventory>();
        return &Object::Create("Grid", sheet)->Add<BackpackInventory>();
    };
    auto *items = make(mainGrid), *backpack = make(backpackGrid);
    auto itemData = Full(3, 2), backpackData = Full(3, 3);
    auto stats = std::make_shared<const CharacterStats>();
    // Cards show what is on them at the end of a frame: that counts as well, but not what any frame costs.
    std::vector<double> times, idle;
    for (int i = 0; i < 100; i++) {
        double start = Now();
        items->Setup(itemData, nullptr, stats, true);
        backpack->Setup(backpackData, nullptr, stats, true);
        App::RunFrame();
        double middle = Now();
        App::RunFrame();
        idle.push_back(Now() - middle);
        times.push_back(middle - start);
    }
    return Middle(times) - Middle(idle);
}

Benchmark panel("refresh a full backpack and item grid", "ms", AtMost(1),
                [] { return RefreshTime("Items/Grid3x2", "Items/Grid3x3"); });
Benchmark rules("the same without pictures", "ms", AtMost(0.1), [] { return RefreshTime(nullptr, nullptr); });

} // namespace
