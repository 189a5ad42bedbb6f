/*
 * Shows one item in detail, with what it does and what the words in there mean. SetupItem stores
 * the item, its host and the stats, because Fill runs again from them when the language changes.
 * Fill throws the old lines and explanations away and builds new ones; FitLists measures these and
 * so has to come last. A line reports through OnViewInfo, which brings up the formula of its
 * energies.
 */
#include "items/item_preview_popup.h"

#include "battle/combatants/character.h"
#include "core/character_stats.h"
#include "engine/motion/tween.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "items/item.h"
#include "items/item_energy.h"
#include "items/item_scriptable.h"
#include "items/item_tool_tip.h"
#include "items/item_view.h"
#include "perks/statuses/status_effect.h"

REFLECTION_TYPE(ItemPreviewPopup, BasePopUp, panel, card, itemNameLabel, itemDescription, linesArea, linesParent,
                infoArea, statusInfoParent, efficencyInfo, infoTemplate, pierceIconSprite, pierceArmorTitleKey,
                pierceArmorDescriptionKey, maxHeightContainer)

void ItemPreviewPopup::SetupItem(Item& newItem, Character* newHost, std::shared_ptr<const CharacterStats> newStats) {
    item = &newItem;
    host = newHost;
    hostStats = std::move(newStats);
    card->ShowCopyOf(newItem);
    // Without this, a popup that is set up for a second item would fill itself twice at each
    // change of language.
    Texts::OnLocaleChanged.RemoveAllOf(this);
    Texts::OnLocaleChanged.Add(this, &ItemPreviewPopup::Fill);
    Fill();
    // Raised after Fill, so that listeners can write over the plain texts.
    OnItemSetup.Raise(&newItem);
}

void ItemPreviewPopup::Fill() {
    // The item may be gone by the time the language changes.
    if (!item) return;
    auto& info = *item->itemInfo;
    itemNameLabel->text = info.LocalizedName();
    itemDescription->text = info.ExtraDescription.Text();
    itemDescription->GetObject().SetActive(bool(info.ExtraDescription));
    linesParent->DestroyChildren();
    statusInfoParent->DestroyChildren();
    for (auto* block : ItemToolTip::AddBlocks(*linesParent, *item, host.Get(), hostStats.get()))
        block->OnViewInfo.Add(this, &ItemPreviewPopup::OnPreviewFormula);
    ExplainWords();
    FitLists();
}

// Why the card looks so, and what the words in there mean, each once.
void ItemPreviewPopup::ExplainWords() {
    for (auto& status : item->statusEffects) AddInfo(status->Name(), status->Tooltip(item.Get()), status->Icon);
    std::vector<ItemAction> actions;
    for (auto& action : item->itemInfo->currentStats.actions)
        actions.push_back(ItemToolTip::AsUsed(action, host.Get(), hostStats.get()));
    std::vector<StatusType> explained;
    for (auto& action : actions)
        for (auto& statuses : {action.GetDebuffsMerged(), action.GetBuffsMerged()})
            for (auto& status : statuses) {
                // The list runs across all actions, debuffs and buffs alike, so a poison in two
                // actions is explained once.
                if (std::find(explained.begin(), explained.end(), status->StatusType()) != explained.end()) continue;
                explained.push_back(status->StatusType());
                AddInfo(status->Name(), status->Tooltip(), status->Icon);
            }
    // One entry is enough, however many of the actions pierce.
    if (std::any_of(actions.begin(), actions.end(), [](auto& action) { return action.pierceDamage; }))
        AddInfo(pierceArmorTitleKey.Text(), pierceArmorDescriptionKey.Text(), pierceIconSprite);
}

void ItemPreviewPopup::AddInfo(const std::string& title, const std::string& text, const SpriteRef& picture) {
    infoTemplate.Instantiate<CustomInfo>(statusInfoParent.Get())->Setup(title, text, picture);
}

// The dialog is as high as what it tells, up to a point; explanations that are too many for its width
// pass by.
void ItemPreviewPopup::FitLists() {
    auto show = [](Object& area, Object& content) {
        area.SetActive(content.ChildCount() > 0);
        LayoutGroup::Rebuild(content);
        return content.GetRect()->Size();
    };
    // The first of two passes: it switches the area on or off, so that the panel is laid out with
    // the right parts. Only the second pass measures texts that have their final width.
    show(*linesArea, *linesParent);
    LayoutGroup::Rebuild(*panel); // for their widths, which decide how high the texts are
    float height = show(*linesArea, *linesParent).y;
    // A height of 120.4 becomes 121; beyond maxHeightContainer the area stays at that limit.
    linesArea->Need<LayoutElement>().preferredSize.y = std::min(std::ceil(height), maxHeightContainer);
    vec2 strip = show(*infoArea, *statusInfoParent);
    infoArea->Need<LayoutElement>().preferredSize.y = strip.y;

    // The slide of an earlier fill may still run and would move the new strip.
    Tween::KillAll(statusInfoParent);
    float tooWide = strip.x - infoArea->GetRect()->Size().x;
    // A strip of 200 in an area of 300 starts at 50, half of the spare width. One of 500 starts at
    // 0, slides to -200 and comes back.
    statusInfoParent->GetRect()->SetAnchoredPosition({std::max(0.f, -tooWide / 2), 0});
    if (tooWide > 0)
        Sequence(statusInfoParent.Get())
            .Wait(0.5f)
            .Append(Tween::MoveAnchoredX(statusInfoParent, -tooWide, 7).Ease(Ease::InOutSine))
            .Wait(0.5f)
            .Loops(Endless, Loop::YoYo);
}

void ItemPreviewPopup::OnPreviewFormula(const EfficencyFormulaData& data, bool active) {
    efficencyInfo->Setup(data);
    efficencyInfo->Active(active);
}

void ItemPreviewPopup::Close() {
    // A second call while the popup closes would start the move again.
    if (IsClosing()) return;
    Tween::Move(panel, startPosition, 0.3f);
    BasePopUp::Close();
}
