#include "classes/class_scriptable.h"
#include "core/game_manager.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "core/save_manager.h"
#include "engine/object.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"
#include "items/map_inventory.h"

namespace {

// The hero's cards on a table of their own:  ./play --scene Items
// Without a run in progress a new warrior brings a few.
class ItemsScene : public Component, public LiveScene {
    REFLECT_TYPE(ItemsScene, Component, items)

public:
    ItemsScene() : LiveScene(Kind::Map) {}

protected:
    void Start() override { StartTask(LayOut()); }

private:
    Task<> LayOut() {
        auto& game = *GameManager::Instance();
        while (!game.Initialized()) co_await NextFrame();
        if (auto run = game.CurrentPlayerState()) game.SetupState(*run);
        else BringHero(game);
        Object::Instantiate("Items/MapInventory", &GetObject())->Get<MapInventory>()->OpenInventory();
    }

    void BringHero(GameManager& game) {
        auto hero = SaveManager::CreateStateData(*game.GetDeravClass(PlayerClass::WARRIOR));
        game.saveManager->InitBaseState(hero);
        game.SetupState(*hero);
        for (auto& item : items) game.playerState->AddItem(*item, false, false);
        game.SavePlayerState();
    }

    std::vector<Shared<ItemScriptable>> items;
};

} // namespace
