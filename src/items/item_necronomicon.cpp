/*
 * Writes the captured enemy over an item's texts and pictures. Show reads the soul from the item's
 * saved metadata, looks up the enemy and fills those labels and images that are set. The card
 * calls it when its item's data or view changes, the preview when its popup has set up an item.
 * Both keep the enemy for those who ask later.
 */
#include "items/item_necronomicon.h"

#include "battle/combatants/enemy_ai_base.h"
#include "core/asset_data_manager.h"
#include "core/item_records.h"
#include "cosmetics/portrait.h"
#include "engine/log.h"
#include "engine/text/localized_label.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "items/item.h"
#include "items/item_preview_popup.h"

REFLECTION(TrappedMonsterMetadata, void, MonsterID, ZoneID)
REFLECTION(CapturedSoulView, Component, localizedName, localizedDescription, itemName, itemDescription, itemIcon,
           portrait, commonIcon, uncommonIcon, legendaryIcon)
REFLECTION_TYPE(ItemNecronomicon, CapturedSoulView, item, itemPreviewPopup)
REFLECTION_TYPE(ItemPreviewNecronomicon, CapturedSoulView)

void CapturedSoulView::Show(const Item& shownItem) {
    TrappedMonsterMetadata soul;
    // Text that can't be read changes nothing: the view and the enemy stay as they were.
    if (FromSaveText(shownItem.persistanData().metadata, soul) == Readable::No) return;
    enemy = AssetDataManager::Instance()->GetEnemy(soul.MonsterID);
    if (!enemy) return Log::Error("this should not happen");

    if (itemName) LocalizedLabel::Show(*itemName, localizedName.With({enemy->localizedEnemyName}));
    if (itemDescription)
        LocalizedLabel::Show(*itemDescription,
                             localizedDescription.With({enemy->localizedEnemyName, enemy->localizedEnemyDescription}));
    if (portrait) portrait->sprite = PortraitOf(enemy->enemyName);
    if (!itemIcon) return;
    // The enemy's type picks the icon, and the names don't match: a common enemy gets the uncommon
    // icon.
    switch (enemy->enemyType) {
    case EnemyType::Companion: itemIcon->sprite = commonIcon; break;
    case EnemyType::Common: itemIcon->sprite = uncommonIcon; break;
    case EnemyType::Elite:
    case EnemyType::Boss: itemIcon->sprite = legendaryIcon; break;
    }
}

std::string ItemNecronomicon::ItemSoulName() const {
    return enemy ? localizedName.With({enemy->localizedEnemyName}).Text() : "";
}

void ItemNecronomicon::Awake() {
    // The item may have been set up before this woke, and then the event below has already passed.
    if (item->IsPersistantDataSetup) OnItemChanged();
    item->OnItemPersistantDataSetup.Add(this, &ItemNecronomicon::OnItemChanged);
    item->OnItemViewUpdated.Add(this, &ItemNecronomicon::OnItemChanged); // which shows its plain name again
}
void ItemNecronomicon::Start() { item->itemPreviewPopup = itemPreviewPopup; }
void ItemNecronomicon::OnItemChanged() { Show(*item); }

void ItemPreviewNecronomicon::Awake() {
    Need<ItemPreviewPopup>().OnItemSetup.Add(this, &ItemPreviewNecronomicon::OnSetup);
}
