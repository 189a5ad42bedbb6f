// Shows what the hero has just got: an item, a perk, or gold and resources. It is the hero's already.
#pragma once

#include "app/base_pop_up.h"
#include "core/reward_dialogs.h"

class RewardPopup : public BasePopUp, public IRewardDialog {
public:
    REFLECTED_TYPE(RewardPopup)

    void Setup(std::shared_ptr<ItemScriptable> itemInfo) override;
    void Setup(const Shared<Perk>& rewardPerk) override;
    void Setup(const std::vector<ResourceRequirement>& resources, float goldCount, float extraRewardGoldCount) override;

private:
    Object& AddAmount(const TemplateRef& amountTemplate, const std::string& text);

    TemplateRef perkViewTemplate, resourceTemplate, goldRewardWidgetTemplate;
    Ref<Object> itemContainer, itemContainerParent, perkContainer, resourcesContainer;
};
