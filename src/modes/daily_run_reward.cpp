#include "modes/daily_run_reward.h"

#include "engine/numbers.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(DailyRunReward, Component, rewardIcon, rewardQuantityLabel, completedView)

void DailyRunReward::Setup(const SpriteRef& icon, float quantity, bool completed) {
    rewardIcon->sprite = icon;
    rewardQuantityLabel->text = "x" + NumberText(quantity);
    if (completedView) completedView->SetActive(completed);
}

void DailyRunReward::ShowAll(const std::vector<ResourceRequirement>& resources, int gold, bool completed,
                             const TemplateRef& reward, Object& container) {
    auto show = [&](const SpriteRef& icon, float quantity) {
        reward.Instantiate<DailyRunReward>(&container)->Setup(icon, quantity, completed);
    };
    container.DestroyChildren();
    if (gold > 0) show(Sprites::Find("coin"), float(gold));
    for (auto& [resource, quantity] : resources) show(resource->image, quantity);
}
