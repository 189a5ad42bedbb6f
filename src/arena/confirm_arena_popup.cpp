#include "arena/confirm_arena_popup.h"

#include "core/character_stats.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "items/item.h"
#include "items/item_scriptable.h"
#include "items/item_view.h"

REFLECTION_TYPE(ConfirmArenaPopup, ConfirmDiscardPopup, goldCoinLabel, upgradeContainer, redColor)

void ConfirmArenaPopup::SetupCoins(const std::string& costString) { goldCoinLabel->text = costString; }

void ConfirmArenaPopup::SetupUpgrade(const ItemScriptable& upgrade,
                                     std::shared_ptr<const CharacterStats> characterStats) {
    auto* card = Item::Make(upgrade, upgradeContainer.Get());
    card->SetupItem(upgrade.Clone(), nullptr, characterStats, nullptr, vec2(0), false, false);
    card->itemInfo->WorkOutFor(characterStats.get());
    card->UpdateView();
}

void ConfirmArenaPopup::DisableConfirmButton() {
    confirm->SetInteractable(false);
    goldCoinLabel->color = redColor;
}
