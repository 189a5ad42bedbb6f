#include "events/confirm_discard_popup.h"

#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "items/backpack_inventory.h"
#include "items/item_necronomicon.h"
#include "items/item_scriptable.h"
#include "items/item_view.h"
#include "services/game_analytics_manager.h"

REFLECTION_TYPE(ConfirmDiscardPopup, BasePopUp, descriptionLabel, question, confirm, cancel, itemContainer)

void ConfirmDiscardPopup::Setup(Item* item) {
    itemToDiscard = item;
    auto* soul = item->GetObject().GetInChildren<ItemNecronomicon>(true);
    TextArgument name = LocalizedText{"Items", item->itemInfo->Name};
    if (soul) name = soul->ItemSoulName();
    LocalizedLabel::Show(*descriptionLabel, question.With({name}));
    itemContainer->ShowCopyOf(*item);
    confirm->OnClick.Add(this, [this] { Answer(true); });
    cancel->OnClick.Add(this, [this] { Answer(false); });
}

void ConfirmDiscardPopup::Answer(bool confirmed) {
    if (IsClosing()) return;
    auto* item = itemToDiscard.Get();
    if (confirmed && item) {
        if (item->inventory) item->inventory->RemoveItem(item->slotPosition, true);
        else item->GetObject().Destroy();
        item->OnItemDiscarded.Raise(item);
        GameAnalyticsManager::TriggerDiscardItem(*item->itemInfo);
    }
    Close();
    OnConfirmDiscard.Raise(item, confirmed);
}
