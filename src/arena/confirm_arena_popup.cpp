#include "arena/confirm_arena_popup.h"

#include "core/character_stats.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "items/item.h"
#include "items/item_scriptable.h"

REFLECTION_TYPE(ConfirmArenaPopup, ItemQuestionPopup, upgradeContainer, redColor)

void ConfirmArenaPopup::SetupUpgrade(const ItemScriptable& upgrade,
                                     std::shared_ptr<const CharacterStats> characterStats) {
    auto* card = Item::MakeAlone(upgrade.Clone(), std::move(characterStats), upgradeContainer.Get(), false);
    float scale = upgradeContainer->GetRect()->LocalScale().y;
    upgradeContainer->Parent()->Need<LayoutElement>().preferredSize.y = card->Size().y * scale;
}

void ConfirmArenaPopup::DisableConfirmButton() {
    confirm->SetInteractable(false);
    goldLabel->color = redColor;
}
