#include "events/item_question_popup.h"

#include "app/popup_manager.h"
#include "battle/flow/battle_manager.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "core/purse.h"
#include "core/reward_dialogs.h"
#include "engine/ui/label.h"
#include "items/backpack_inventory.h"
#include "items/item_necronomicon.h"
#include "items/item_scriptable.h"
#include "items/item_view.h"

REFLECTION(ItemQuestionPopup, QuestionPopup, itemContainer)
REFLECTION_TYPE(ConfirmBuyPopup, ItemQuestionPopup, goldLabel)
REFLECTION_TYPE(ConfirmPickItemPopup, ItemQuestionPopup)
REFLECTION_TYPE(ConfirmSellItemPopup, ItemQuestionPopup, goldLabel)

void ItemQuestionPopup::Setup(Item* newItem) {
    item = newItem;
    auto* soul = item->GetObject().GetInChildren<ItemNecronomicon>(true);
    TextArgument name = LocalizedText{"Items", item->itemInfo->Name};
    if (soul) name = soul->ItemSoulName();
    Fill({name});
    itemContainer->ShowCopyOf(*item);
}

void ConfirmBuyPopup::Setup(Item* newItem) {
    ItemQuestionPopup::Setup(newItem);
    goldLabel->text = std::to_string(item->itemInfo->goldCost());
}

void ConfirmBuyPopup::Answered(bool yes) {
    if (!yes || !item || !Purse::OfRun().Pay({float(item->itemInfo->goldCost())})) return;
    auto& game = Game();
    game.playerState->AddItem(*item->itemInfo, false, true);
    item->inventory->RemoveItem(item->slotPosition, true); // the shop hears of it, and saves
    LiveScene::Tell(OnItemPurchasedFromShop());
}

void ConfirmPickItemPopup::Answered(bool yes) {
    if (!yes || !item) return;
    auto& game = Game();
    auto taken = item->itemInfo;
    item->inventory->RemoveItem(item->slotPosition, true);
    if (!game.playerState->AddItem(*taken, false, false)) {
        if (auto* battle = BattleManager::Instance()) battle->SetPendingReward(taken);
        else PopupManager::Instance()->OpenPopup<INoSpaceDialog>("NoSpacePopup")->SetupItem(taken, *game.playerState);
    }
    game.SavePlayerState();
}

void ConfirmSellItemPopup::Setup(Item* newItem, int gold) {
    ItemQuestionPopup::Setup(newItem);
    goldLabel->text = "+" + std::to_string(gold);
}
