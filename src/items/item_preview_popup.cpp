#include "items/item_preview_popup.h"

#include "battle/combatants/character.h"
#include "core/character_stats.h"
#include "engine/motion/tween.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "items/item.h"
#include "items/item_energy.h"
#include "items/item_passive.h"
#include "items/item_scriptable.h"
#include "items/item_tool_tip.h"
#include "items/item_view.h"
#include "perks/statuses/status_effect.h"

REFLECTION_TYPE(ItemPreviewPopup, BasePopUp, panel, card, itemNameLabel, itemDescription, linesArea, linesParent,
                infoArea, statusInfoParent, efficencyInfo, actionTemplate, passiveTemplate, allyPassiveTemplate,
                plusSignTemplate, infoTemplate, pierceIconSprite, pierceArmorTitleKey, pierceArmorDescriptionKey,
                maxHeightContainer)

void ItemPreviewPopup::SetupItem(Item& newItem, Character* newHost, std::shared_ptr<const CharacterStats> newStats) {
    item = &newItem;
    host = newHost;
    hostStats = std::move(newStats);
    card->ShowCopyOf(newItem);
    Texts::OnLocaleChanged.RemoveAllOf(this);
    Texts::OnLocaleChanged.Add(this, &ItemPreviewPopup::Fill);
    Fill();
    OnItemSetup.Raise(&newItem);
}

void ItemPreviewPopup::Fill() {
    if (!item) return;
    auto& info = *item->itemInfo;
    itemNameLabel->text = info.LocalizedName();
    itemDescription->text = info.ExtraDescription.Text();
    itemDescription->GetObject().SetActive(bool(info.ExtraDescription));
    linesParent->DestroyChildren();
    statusInfoParent->DestroyChildren();
    if (!info.currentStats.actions.empty()) FillActions();
    else FillPassives();
    FitLists();
}

void ItemPreviewPopup::FillActions() {
    auto& info = *item->itemInfo;
    std::vector<StatusType> explained;
    for (auto& action : info.currentStats.actions) {
        if (linesParent->ChildCount() > 0) plusSignTemplate.Instantiate(linesParent.Get());
        auto* lines = actionTemplate.Instantiate(linesParent.Get())->Get<ItemToolTipActionContainer>();
        lines->Setup(action, host.Get(), hostStats.get(), info);
        lines->OnViewInfo.Add(this, &ItemPreviewPopup::OnPreviewFormula);
        for (auto& statuses : {action.GetDebuffsMerged(), action.GetBuffsMerged()})
            for (auto& status : statuses) {
                if (std::find(explained.begin(), explained.end(), status->StatusType()) != explained.end()) continue;
                explained.push_back(status->StatusType());
                AddInfo(status->Name(), status->Summary(), status->Icon);
            }
    }
    auto pierces = [](auto& action) { return action.pierceDamage; };
    if (std::any_of(info.currentStats.actions.begin(), info.currentStats.actions.end(), pierces))
        AddInfo(pierceArmorTitleKey.Text(), pierceArmorDescriptionKey.Text(), pierceIconSprite);
}

void ItemPreviewPopup::FillPassives() {
    for (auto& passive : item->itemInfo->currentStats.Passives) {
        if (linesParent->ChildCount() > 0) plusSignTemplate.Instantiate(linesParent.Get());
        bool summons = dynamic_cast<ISummonableAllyPassive*>(passive.get());
        auto& line = summons ? allyPassiveTemplate : passiveTemplate;
        line.Instantiate(linesParent.Get())->Get<ItemToolTipPassiveAction>()->Setup(passive);
    }
}

void ItemPreviewPopup::AddInfo(const std::string& title, const std::string& text, const SpriteRef& picture) {
    infoTemplate.Instantiate(statusInfoParent.Get())->Get<CustomInfo>()->Setup(title, text, picture);
}

// The dialog is as high as what it tells, up to a point; explanations that are too many for its width
// pass by.
void ItemPreviewPopup::FitLists() {
    auto show = [](Object& area, Object& content) {
        area.SetActive(content.ChildCount() > 0);
        LayoutGroup::Rebuild(content);
        return content.GetRect()->Size();
    };
    show(*linesArea, *linesParent);
    LayoutGroup::Rebuild(*panel); // for their widths, which decide how high the texts are
    float height = show(*linesArea, *linesParent).y;
    linesArea->Get<LayoutElement>()->preferredSize.y = std::min(std::ceil(height), maxHeightContainer);
    vec2 strip = show(*infoArea, *statusInfoParent);
    infoArea->Get<LayoutElement>()->preferredSize.y = strip.y;

    Tween::KillAll(statusInfoParent);
    float tooWide = strip.x - infoArea->GetRect()->Size().x;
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
    if (IsClosing()) return;
    Tween::Move(panel, startPosition, 0.3f);
    BasePopUp::Close();
}
