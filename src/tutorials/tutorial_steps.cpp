#include "tutorials/tutorial_steps.h"

#include "app/popup_manager.h"
#include "battle/combatants/player.h"
#include "battle/energy/energy.h"
#include "battle/energy/hand.h"
#include "battle/flow/battle_manager.h"
#include "city/city_town_hall_ui.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "core/current_run.h"
#include "core/player_state.h"
#include "engine/script/names.h"
#include "items/inventory.h"
#include "items/inventory_slot.h"
#include "items/item.h"
#include "items/item_data.h"
#include "items/item_manager.h"
#include "items/item_preview_popup.h"
#include "items/item_scriptable.h"
#include "items/map_inventory.h"
#include "map/map_tile.h"
#include "modes/tower_map_views.h"
#include "tutorials/tutorial_data.h"

namespace {

Player* HeroInBattle() {
    auto* battle = BattleManager::Instance();
    return battle ? battle->Player.Get() : nullptr;
}

Object* FindEnergy() {
    auto* hero = HeroInBattle();
    if (!hero) return nullptr;
    auto& hand = hero->hand->energies;
    auto free = std::ranges::find_if(hand, [](auto* energy) { return !energy->IsBeenUse; });
    return free == hand.end() ? nullptr : &(*free)->GetObject();
}

Object* FindCard() {
    auto* hero = HeroInBattle();
    if (!hero) return nullptr;
    auto cards = hero->inventory->ItemsByRow();
    auto open = std::ranges::find_if(cards, [](auto* card) { return !card->Exhausted() && card->CanBeFilled(); });
    return open == cards.end() ? nullptr : &(*open)->GetObject();
}

Object* FindFreeCell() {
    auto* cards = MapInventory::Instance();
    auto place = cards ? cards->mainInventory->data->FirstFreePlace({1, 1}) : std::nullopt;
    return place ? &cards->mainInventory->GetInventorySlot(*place)->GetObject() : nullptr;
}

// The one under the arrow.
Object* FindNextTile() {
    auto arrows = ObjectsCalled("MapArrow");
    auto* tile = arrows.empty() ? nullptr : arrows[0]->GetInParents<MapTile>();
    return tile ? &tile->GetObject() : nullptr;
}

// The button in the town hall that builds it.
Object* FindArmoryOffer() {
    for (auto* offer : Scenes::FindAll<TownHallUpgradeItem>())
        if (offer->Upgrade->name == "CutleryDrawer") return offer->GetObject().FindBelow("Build");
    return nullptr;
}

// The lowest one of that kind.
Object* FindOnClimb(TowerNodeType type) {
    auto nodes = Scenes::FindAll<TowerMapNode>();
    std::erase_if(nodes, [&](auto* node) { return node->NodeType != type; });
    auto lowest = std::ranges::min_element(
        nodes, {}, [](auto* node) { return node->GetObject().GetRect()->AnchoredPosition().y; });
    return lowest == nodes.end() ? nullptr : &(*lowest)->GetObject();
}

bool Holds(const ItemData& grid, int card) {
    return std::ranges::find(grid.itemData, card, &ItemSerializableData::id) != grid.itemData.end();
}

// From the cards that fight, or new.
void PutIntoBackpack(int card) {
    auto& run = Hero();
    if (Holds(*run.currentBackpack, card)) return;
    auto& items = run.currentInventory->itemData;
    auto fighting = std::ranges::find(items, card, &ItemSerializableData::id);
    auto item = ItemManager::GetClone(card);
    auto place = run.currentBackpack->FirstFreePlace(item->size);
    if (!place) return;
    if (fighting != items.end()) run.RemoveItem(fighting->slot, true);
    run.AddItem(*item, *place, false);
    Game().SavePlayerState();
    if (auto* inventory = MapInventory::Instance()) inventory->RefreshInventory();
}

} // namespace

Object* TutorialSteps::Find(const std::string& point) {
    if (point == "Energy") return FindEnergy();
    if (point == "Card") return FindCard();
    if (point == "FreeCell") return FindFreeCell();
    if (point == "NextTile") return FindNextTile();
    if (point == "ArmoryOffer") return FindArmoryOffer();
    if (point == "TowerBoss") return FindOnClimb(TowerNodeType::Boss);
    if (point == "TowerSurprise") return FindOnClimb(TowerNodeType::Event);
    auto called = ObjectsCalled(point);
    return called.empty() || !called[0]->IsActiveInTree() ? nullptr : called[0];
}

void TutorialSteps::Prepare(const TutorialAction& step) {
    if (step.card) PutIntoBackpack(step.card);
    auto* hero = HeroInBattle();
    if (!hero) return;
    if (hero->isCurrentTurn) BattleManager::Instance()->FocusCharacter(*hero); // who looks at a foe's cards finds back
    if (step.hand.empty()) return;
    hero->hand->DiscardHand();
    for (auto energy : step.hand) hero->Draw(energy, false);
}

Task<> TutorialSteps::Done(const TutorialAction& step) {
    auto isMyTurn = [] { return HeroInBattle() && HeroInBattle()->isCurrentTurn; };
    auto isOpen = [] { return MapInventory::Instance() && MapInventory::Instance()->IsOpen; };
    switch (step.until) {
    case TutorialUntil::Tap:
    case TutorialUntil::Pressed: break; // the lesson's own
    case TutorialUntil::Told: co_await Until([] { return false; }); break;
    case TutorialUntil::EnergiesUsed: {
        int left = isMyTurn() ? HeroInBattle()->hand->cardsInHand() - step.count : 0;
        co_await Until([&] { return !isMyTurn() || HeroInBattle()->hand->cardsInHand() <= left; });
        break;
    }
    case TutorialUntil::TurnEnded: co_await Until([&] { return !isMyTurn(); }); break;
    case TutorialUntil::PreviewOpened:
        co_await Until([&] {
            return !isMyTurn() || dynamic_cast<ItemPreviewPopup*>(PopupManager::Instance()->CurrentActivePopup());
        });
        break;
    case TutorialUntil::InventoryOpened: co_await Until([&] { return isOpen(); }); break;
    case TutorialUntil::InventoryClosed: co_await Until([&] { return !isOpen(); }); break;
    case TutorialUntil::CardEquipped:
        co_await Until([&] { return !isOpen() || !Holds(*Hero().currentBackpack, step.card); });
        break;
    }
}
