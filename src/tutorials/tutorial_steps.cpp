/*
 * Turns the point names of lesson steps into live objects, gets the hero's cards and energies
 * ready, and waits until a step is done. FindAll looks a point up among the roles first and among
 * the scene's named objects second; Find takes the first result. The finders read the battle, the
 * inventory or the map afresh on each call and store nothing, so an empty list is the normal
 * answer while a thing isn't there. Prepare has to come before Done, because Done counts the hand
 * as it is when the wait begins.
 */
#include "tutorials/tutorial_steps.h"

#include <map>

#include "app/popup_manager.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/player.h"
#include "battle/energy/energy.h"
#include "battle/energy/energy_scriptable.h"
#include "battle/energy/hand.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/enemy_battle_manager.h"
#include "battle/view/battle_character_view.h"
#include "city/city_town_hall_ui.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "core/current_run.h"
#include "core/player_state.h"
#include "engine/script/names.h"
#include "items/inventory.h"
#include "items/inventory_slot.h"
#include "items/item.h"
#include "items/item_data.h"
#include "items/item_energy.h"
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

using Objects = std::vector<Object*>;

Energy* NextEnergy() {
    auto* hero = HeroInBattle();
    if (!hero) return nullptr;
    // The first unused one in the order of the hand; both a missing battle and a hand that is used
    // up give none.
    auto found = std::ranges::find(hero->hand->energies, false, &Energy::IsBeenUse);
    return found == hero->hand->energies.end() ? nullptr : *found;
}

Objects FindEnergy() {
    auto* energy = NextEnergy();
    return energy ? Objects{&energy->GetObject()} : Objects{};
}

// Rather one that asks for the colour of the next energy.
Objects FindCard() {
    auto* hero = HeroInBattle();
    if (!hero) return {};
    auto cards = hero->inventory->ItemsByRow();
    // Cards that can't take energy now are no use to point at, and max below needs at least one
    // card left.
    std::erase_if(cards, [](auto* card) { return card->Exhausted() || !card->CanBeFilled(); });
    if (cards.empty()) return {};
    auto* energy = NextEnergy();
    // A slot asks for it while it is below full (percent under 1) and takes that colour. With no
    // unused energy left no card asks.
    auto asksForIt = [&](Item* card) {
        return energy && std::ranges::any_of(card->currentCost, [&](auto* slot) {
                   return slot->percent < 1 && slot->Fits(energy->energyData->EnergyType);
               });
    };
    // False sorts before true and max keeps the first of equals: answers of no, yes, yes give the
    // second card, and no, no, no the first one.
    return {&std::ranges::max(cards, {}, asksForIt)->GetObject()};
}

Objects FindFoes() {
    Objects figures;
    if (auto* battle = BattleManager::Instance())
        for (auto* foe : battle->enemyBattleManager->EnemiesAlive())
            if (foe->View) figures.push_back(&foe->View->GetObject());
    return figures;
}

// Among the cards that fight.
Objects FindFreeCell() {
    auto* cards = MapInventory::Instance();
    // An empty place of one by one is enough; without an inventory or with a full grid there is
    // nothing to show.
    auto place = cards ? cards->mainInventory->data->FirstFreePlace({1, 1}) : std::nullopt;
    if (!place) return {};
    return {&cards->mainInventory->GetInventorySlot(*place)->GetObject()};
}

// The one under the arrow.
Objects FindNextTile() {
    for (auto* arrow : ObjectsCalled("MapArrow"))
        if (auto* tile = arrow->GetInParents<MapTile>()) return {&tile->GetObject()};
    return {};
}

Objects FindKeyTile() {
    auto* tile = Scenes::FindFirst<KeyMapTile>();
    return tile ? Objects{&tile->GetObject()} : Objects{};
}

// The button in the town hall that builds it.
Objects FindArmoryOffer() {
    for (auto* offer : Scenes::FindAll<TownHallUpgradeItem>())
        if (offer->Upgrade->name == "CutleryDrawer") return {offer->GetObject().FindBelow("Build")};
    return {};
}

// The lowest one of that kind.
template <TowerNodeType type> Objects FindOnClimb() {
    auto nodes = Scenes::FindAll<TowerMapNode>();
    std::erase_if(nodes, [](auto* node) { return node->NodeType != type; });
    if (nodes.empty()) return {};
    auto height = [](auto* node) { return node->GetObject().GetRect()->AnchoredPosition().y; };
    return {&std::ranges::min(nodes, {}, height)->GetObject()};
}

Objects FindEnergyOffers() {
    Objects buttons;
    // Buttons that are missing or inactive are left out, so the list may hold fewer than the
    // names. None of these names is a role, so Find goes straight to the named objects.
    for (auto* name : {"Buys/Red", "Buys/Green", "Buys/Blue", "Buys/White"})
        if (auto* button = TutorialSteps::Find(name)) buttons.push_back(button);
    return buttons;
}

// What no fixed name can tell.
const std::map<std::string_view, Objects (*)()> roles{
    {"Energy", FindEnergy},
    {"Card", FindCard},
    {"Foes", FindFoes},
    {"FreeCell", FindFreeCell},
    {"NextTile", FindNextTile},
    {"KeyTile", FindKeyTile},
    {"ArmoryOffer", FindArmoryOffer},
    {"TowerBoss", FindOnClimb<TowerNodeType::Boss>},
    {"TowerSurprise", FindOnClimb<TowerNodeType::Event>},
    {"EnergyOffers", FindEnergyOffers},
};

bool Holds(const ItemData& grid, int card) {
    return std::ranges::find(grid.itemData, card, &ItemSerializableData::id) != grid.itemData.end();
}

// From the cards that fight, or new.
void PutIntoBackpack(int card) {
    auto& run = Hero();
    // Keeps a repeated Prepare from adding the card twice.
    if (Holds(*run.currentBackpack, card)) return;
    auto& items = run.currentInventory->itemData;
    auto fighting = std::ranges::find(items, card, &ItemSerializableData::id);
    // The clone only tells the size to look for; what goes into the backpack is made or moved
    // below.
    auto item = ItemManager::GetClone(card);
    auto place = run.currentBackpack->FirstFreePlace(item->size);
    // The place is sought before the card is taken from the fighting ones, so with a full backpack
    // it stays where it was and nothing is saved.
    if (!place) return;
    run.AddItem(fighting == items.end() ? WholeCard{card} : run.RemoveItem(fighting->slot, true), *place, false);
    Game().SavePlayerState();
}

} // namespace

bool TutorialSteps::IsRole(std::string_view point) { return roles.contains(point); }

std::vector<Object*> TutorialSteps::FindAll(const std::string& point) {
    if (point.empty()) return {};
    if (IsRole(point)) return roles.at(point)();
    auto called = ObjectsCalled(point);
    // Only the first object of that name counts, and only while it is active in the tree.
    if (called.empty() || !called[0]->IsActiveInTree()) return {};
    return {called[0]};
}

Object* TutorialSteps::Find(const std::string& point) {
    auto found = FindAll(point);
    return found.empty() ? nullptr : found[0];
}

void TutorialSteps::Prepare(const TutorialAction& step) {
    // Stands before the test for a battle, since a card can be handed out on the map too.
    if (step.card) PutIntoBackpack(step.card);
    auto* hero = HeroInBattle();
    if (!hero) return;
    if (hero->isCurrentTurn) BattleManager::Instance()->FocusCharacter(*hero); // who looks at a foe's cards finds back
    auto colourOf = [](Energy* energy) { return energy->energyData->EnergyType; };
    // Compares colours one by one, in order and in number: if A, B is wanted, a hand of B, A is
    // thrown away and drawn anew. A hand that matches is left alone, so a repeated call deals
    // nothing.
    if (step.hand.empty() || std::ranges::equal(step.hand, hero->hand->energies, {}, {}, colourOf)) return;
    hero->hand->DiscardHand();
    for (auto energy : step.hand) hero->Draw(energy, false);
}

bool TutorialSteps::IsEquipped(const TutorialAction& step) { return Holds(*Hero().currentInventory, step.card); }

// The step is held by reference across the waits, so the action must outlive the task.
Task<> TutorialSteps::Done(const TutorialAction& step) {
    // Also false when the battle or its hero is gone, so the waits that test it don't hang after a
    // battle ends.
    auto isMyTurn = [] { return HeroInBattle() && HeroInBattle()->isCurrentTurn; };
    auto isOpen = [] { return MapInventory::Instance() && MapInventory::Instance()->IsOpen; };
    switch (step.until) {
    case TutorialUntil::Tap:
    case TutorialUntil::Pressed: break; // the lesson's own
    // Never ends by itself; whoever holds the task has to end it.
    case TutorialUntil::Told: co_await Until([] { return false; }); break;
    case TutorialUntil::EnergiesUsed: {
        // Fixed once at the start: with 5 in hand and a count of 2 the wait ends at 3 or fewer.
        // Outside the hero's turn the 0 doesn't matter, as the wait is over at once.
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
    // Closing the inventory ends this too, without the card in place; IsEquipped tells the two
    // endings apart.
    case TutorialUntil::CardEquipped: co_await Until([&] { return !isOpen() || IsEquipped(step); }); break;
    }
}
