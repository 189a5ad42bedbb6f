// The lessons of the run map: where to go, how cards are moved, what the key is for.
#include "core/current_run.h"
#include "core/player_state.h"
#include "engine/templates.h"
#include "engine/ui/button.h"
#include "items/absorb_slot.h"
#include "items/backpack_inventory.h"
#include "items/item_data.h"
#include "items/map_inventory.h"
#include "map/generated_map.h"
#include "map/map.h"
#include "map/map_tile.h"
#include "map/map_tile_view.h"
#include "map/map_ui.h"
#include "map/npc_map_character_view.h"
#include "tutorials/tutorial_flows.h"
#include "tutorials/tutorial_manager.h"
#include "tutorials/tutorial_popup.h"
#include "tutorials/tutorial_steps.h"

using enum TutorialType;

namespace {

TutorialManager& Lessons() { return *TutorialManager::Instance(); }

bool IsStillToDo(const MapTile* tile) {
    if (dynamic_cast<const KeyMapTile*>(tile)) return !Hero().hasKey;
    return tile->type != MapTileType::NONE || dynamic_cast<const DoorMapTile*>(tile);
}

// An arrow over the next thing on the way.
Task<> PointTheWay(const Map& map, TemplateRef arrow) {
    const MapTile* pointedAt = nullptr;
    Ref<Object> shown;
    while (Game().playerState) { // none any more while a lesson is left that was only looked at again
        auto& tiles = map.currentMap->AllMapTiles();
        auto next = std::ranges::find_if(tiles, IsStillToDo);
        if (next != tiles.end() && *next != pointedAt && (*next)->view) {
            if (shown) shown->Destroy();
            auto& place = (*next)->view->GetObject();
            shown = arrow.Instantiate(&place);
            if (auto* foe = place.GetInChildren<NPCMapCharacterView>()) // a boss is taller
                shown->GetTransform().SetLocalScale(foe->GetTransform().LocalScale());
            pointedAt = *next;
        }
        co_await Seconds(0.3f);
    }
}

void Lock(const BackpackInventory& grid, bool locked) {
    for (auto* card : grid.Items()) {
        card->SetGrabbeable(!locked);
        card->CanSwapItems = !locked;
    }
}

// Nothing but moving the card out of the backpack can be done meanwhile. Answers whether it was moved.
Task<bool> TeachToEquip(MapInventory& cards) {
    TutorialSteps::Hidden close(&cards.closeButton->GetObject());
    Ref<TutorialPopup> lesson = Lessons().ShowTutorial(Map_Inventory_Step_2);
    while (lesson && !lesson->IsClosing()) {
        Lock(*cards.mainInventory, true); // in each frame: the grid may make its cards anew
        co_await NextFrame();
    }
    Lock(*cards.mainInventory, false);
    co_return TutorialSteps::IsEquipped(*Lessons().GetTutorialData(Map_Inventory_Step_2)->tutorialActions.at(0));
}

// Whoever waves it away is taught again on the next visit to the map.
Task<> TeachToMoveCards(MapInventory& cards) {
    co_await Lessons().Show(Map_Inventory_Step_1);
    co_await Until([&] { return cards.IsOpen; });
    {
        TutorialSteps::Hidden swallow(&cards.discardButton->GetObject());
        bool isEquipped = co_await TeachToEquip(cards);
        if (!isEquipped) co_return;
        co_await Lessons().Show(Map_Inventory_Step_4);
        co_await Until([&] { return !cards.IsOpen; });
        co_await Lessons().Show(Map_Inventory_Step_3);
    }
    co_await Lessons().Show(Map_Key_Step_1);
    for (auto step : {Map_Inventory_Step_1, Map_Inventory_Step_2, Map_Inventory_Step_3, Map_Inventory_Step_4,
                      Map_Key_Step_1, Map_BackPackBlock_Step_1})
        Lessons().CompleteTutorial(step);
}

} // namespace

Task<> TutorialFlows::OnMap(Map& map, const TemplateRef& arrow) {
    bool teachesCards = !Lessons().IsDue(Map_Start_Step_1) && Lessons().IsDue(Map_Inventory_Step_1);
    if (Game().IsPlayingTutorial() && map.mapUI) {
        map.StartTask(PointTheWay(map, arrow));
        bool knowsBackpack = TutorialManager::HasCompletedTutorial(Map_BackPackBlock_Step_1);
        map.mapUI->ShowBackpackButton(teachesCards || knowsBackpack);
    }
    co_await Seconds(0.8f);                                              // the cover has left
    co_await Until([&] { return map.MapIsReady() && !map.BlockInput; }); // nor is the hero on his way already
    if (Lessons().ShowTutorial(Map_Start_Step_1)) Lessons().CompleteTutorial(Map_Start_Step_1);
    else if (teachesCards) co_await TeachToMoveCards(*MapInventory::Instance());
    else if (Lessons().ShowTutorial(Map_Door_Step_1))
        map.OnOpenDoor.Add(&Lessons(), [] { Lessons().CompleteTutorial(Map_Door_Step_1); });
}
