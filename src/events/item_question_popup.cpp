/*
 * Asks the player about one card and, on a yes, moves it to the hero. Setup fills the question
 * with the card's name and the place it would go to, and shows a copy of the card. The answers
 * check item again, since the card may have gone while the question was open.
 */
#include "events/item_question_popup.h"

#include "core/current_run.h"
#include "core/game_events.h"
#include "core/live_scene.h"
#include "core/purse.h"
#include "engine/ui/label.h"
#include "items/backpack_inventory.h"
#include "items/item_necronomicon.h"
#include "items/item_scriptable.h"
#include "items/item_view.h"

REFLECTION_TYPE(ItemQuestionPopup, QuestionPopup, itemContainer, goldLabel)
REFLECTION_TYPE(ConfirmBuyPopup, ItemQuestionPopup)
REFLECTION_TYPE(ConfirmPickItemPopup, ItemQuestionPopup)

// Where PlayerState::AddItem would put it.
static LocalizedText PlaceWithTheHero(const ItemScriptable& item) {
    // Filled by the checks and not read here. The first check that succeeds decides, so the cells
    // come before the backpack.
    vec2 place;
    if (PlayerState::CheckIfCanAddItem(item, *Hero().currentInventory, place)) return {"Popups", "goes_to_cells"};
    if (PlayerState::CheckIfCanAddItem(item, *Hero().currentBackpack, place)) return {"Popups", "goes_to_backpack"};
    return {"Popups", "goes_nowhere"};
}

void ItemQuestionPopup::Setup(Item* newItem) {
    // Set before anything else, because Destination reads it.
    item = newItem;
    auto* soul = item->GetObject().GetInChildren<ItemNecronomicon>(true);
    TextArgument name = LocalizedText{"Items", item->itemInfo->Name};
    if (soul) name = soul->ItemSoulName();
    Fill({name, Destination()});
    itemContainer->ShowCopyOf(*item);
}

void ItemQuestionPopup::ShowGold(const std::string& text) { goldLabel->text = text; }

void ConfirmBuyPopup::Setup(Item* newItem) {
    ItemQuestionPopup::Setup(newItem);
    ShowGold(std::to_string(item->Price()));
}

LocalizedText ConfirmBuyPopup::Destination() const { return PlaceWithTheHero(*item->itemInfo); }

void ConfirmBuyPopup::Answered(bool yes) {
    // Paying comes last in the condition, so nothing is charged after a no or for a card that has
    // gone. If the payment fails, the card stays in the shop.
    if (!yes || !item || !Purse::OfRun().Pay({float(item->Price())})) return;
    Hero().AddItem(item->Whole(), false, true);
    item->inventory->RemoveItem(item->slotPosition, true); // the shop hears of it, and saves
    LiveScene::Tell(OnItemPurchasedFromShop());
}

LocalizedText ConfirmPickItemPopup::Destination() const { return PlaceWithTheHero(*item->itemInfo); }

void ConfirmPickItemPopup::Answered(bool yes) {
    if (!yes || !item) return;
    // The plain pointer serves the steps after the removal, so they don't depend on item still
    // holding the card.
    auto* card = item.Get();
    card->inventory->RemoveItem(card->slotPosition, true);
    Hero().AddItem(card->Whole(), false, true);
    // Raised once the hero has the card, since listeners such as ItemOfferPopup go on to OnKept,
    // which saves.
    card->OnItemPicked.Raise(card); // it goes with the end of the frame
    Game().SavePlayerState();
}
