#include "classes/class_scriptable.h"
#include "core/current_run.h"
#include "core/live_scene.h"
#include "devtools/run_starter.h"
#include "engine/object.h"
#include "items/inventory_backpack_ui.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"
#include "items/map_inventory.h"

namespace {

// The hero's cards on a table of their own. Without a run in progress a new warrior brings a few.
class CardTable : public Component, public LiveScene {
public:
    REFLECT(CardTable, Component, items)

    using LiveScene::LiveScene;

protected:
    void Start() override { StartTask(LayOut()); }
    virtual void Show() = 0;

private:
    Task<> LayOut() {
        auto& game = Game();
        while (!game.Initialized()) co_await NextFrame();
        if (auto run = game.CurrentPlayerState()) game.SetupState(run);
        else BringHero(game);
        Show();
    }

    void BringHero(GameManager& game) {
        auto hero = NewHeroOnMap("WARRIOR", "1");
        game.SetupState(hero);
        for (auto& item : items) Hero().AddItem(*item, false, false);
        game.SavePlayerState();
    }

    std::vector<Shared<ItemScriptable>> items;
};

// As on the run map:  ./play --scene Items
class ItemsScene : public CardTable {
    REFLECT_TYPE(ItemsScene, CardTable)

public:
    ItemsScene() : CardTable(Kind::Map) {}

private:
    void Show() override { Object::Instantiate<MapInventory>("Items/MapInventory", &GetObject())->OpenInventory(); }
};

// As in the arena's shop, with gold to spend:  ./play --scene ArenaItems
class ArenaItemsScene : public CardTable {
    REFLECT_TYPE(ArenaItemsScene, CardTable, gold)

public:
    ArenaItemsScene() : CardTable(Kind::Arena) {}

private:
    void Show() override {
        Hero().Gold = gold;
        Hero().record->SetKind(RunKind::Arena);
        Object::Instantiate<InventoryBackpackUI>("Items/ArenaItems", &GetObject())->ShowItems(Hero());
    }

    float gold = 0;
};

} // namespace
