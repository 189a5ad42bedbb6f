/*
 * Shows a card next to what it would become inside the question popup, and can lock the confirm
 * button with a reason while colouring the price.
 */
#include "arena/confirm_arena_popup.h"

#include "app/hint.h"
#include "core/character_stats.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "items/item.h"
#include "items/item_scriptable.h"
#include "items/item_view.h"

REFLECTION_TYPE(ConfirmArenaPopup, ItemQuestionPopup, upgradeContainer, redColor)

void ConfirmArenaPopup::SetupUpgrade(const ItemScriptable& upgrade,
                                     std::shared_ptr<const CharacterStats> characterStats) {
    // The old one in place of its picture: both tell what they do.
    itemContainer->GetObject().SetActive(false);
    Item::MakeAlone(item->Whole(), characterStats, itemContainer->GetObject().Parent(), false);
    // Shows a clone, so the card on display is not the definition itself.
    auto* card = Item::MakeAlone(upgrade.Clone(), std::move(characterStats), upgradeContainer.Get(), false);
    float scale = upgradeContainer->GetRect()->LocalScale().y;
    // The card's size is unscaled, so the room reserved for it has to include the container's
    // scale: 300 high at 0.5 needs 150.
    upgradeContainer->Parent()->Need<LayoutElement>().preferredSize.y = card->Size().y * scale;
}

void ConfirmArenaPopup::DisableConfirmButton(const LocalizedText& reason) {
    LockWith(*confirm, reason);
    goldLabel->color = redColor;
}
