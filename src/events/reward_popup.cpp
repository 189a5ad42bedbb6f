/*
 * Shows rewards of three kinds: an item, a perk, or resources with gold. Each Setup switches on
 * its own container and leaves the others alone, so several can be called on one popup.
 */
#include "events/reward_popup.h"

#include "core/game_manager.h"
#include "core/player_state.h"
#include "engine/motion/tween.h"
#include "engine/numbers.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "events/event_run.h"
#include "items/item.h"
#include "items/item_scriptable.h"
#include "perks/powerups/perk_view.h"

REFLECTION_TYPE(RewardPopup, BasePopUp, perkViewTemplate, resourceTemplate, goldRewardWidgetTemplate, itemContainer,
                itemContainerParent, perkContainer, resourcesContainer)

void RewardPopup::Setup(std::shared_ptr<ItemScriptable> itemInfo) {
    itemContainerParent->SetActive(true);
    auto& run = Game().playerState;
    // Outside a run there is no player state to take stats from, so null is passed on.
    auto stats = run ? StatsOf(*run) : nullptr;
    EventRun::Acknowledge(*Item::MakeAlone(std::move(itemInfo), stats, itemContainer.Get(), false)->itemInfo, true);
}

void RewardPopup::Setup(const Shared<Perk>& rewardPerk) {
    perkContainer->SetActive(true);
    perkViewTemplate.Instantiate<PerkView>(perkContainer.Get())->Setup(rewardPerk);
}

void RewardPopup::Setup(const std::vector<ResourceRequirement>& resources, float goldCount,
                        float extraRewardGoldCount) {
    resourcesContainer->SetActive(true);
    if (goldCount > 0) {
        auto text = NumberText(goldCount);
        // 50 gold with 10 extra reads as 50 followed by a coloured +10. The extra part appears
        // only beside a goldCount above 0.
        if (extraRewardGoldCount > 0) text += " <color=Bonus>+" + NumberText(extraRewardGoldCount) + "</color>";
        AddAmount(goldRewardWidgetTemplate, text);
    }
    for (auto& [resource, quantity] : resources) {
        // The resource template needs a child named Icon besides Text, as the result of Find is
        // used unchecked; for gold, Text is enough.
        auto& icon = AddAmount(resourceTemplate, NumberText(quantity)).Find("Icon")->Need<Image>();
        icon.sprite = resource->image;
        icon.color = resource->imageTint;
    }
}

Object& RewardPopup::AddAmount(const TemplateRef& amountTemplate, const std::string& text) {
    auto& amount = *amountTemplate.Instantiate(resourcesContainer.Get());
    amount.Find("Text")->Need<Label>().text = text;
    // The delay grows with the place in the row, so amounts pop up in turn: index 0 at once, index
    // 2 after 0.2 seconds.
    Tween::Scale(amount, 1, 0.35f).From(0).Ease(Ease::OutBack).Delay(0.1f * float(amount.SiblingIndex()));
    return amount;
}
