/*
 * Draws the prizes of a daily run as a row of icons with quantities, for both the run's dialog and
 * the podium of the ranking.
 */
#include "modes/daily_run_reward.h"

#include "app/hint.h"
#include "engine/numbers.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(DailyRunReward, Component, rewardIcon, rewardQuantityLabel, completedView)

void DailyRunReward::Setup(const SpriteRef& icon, const LocalizedText& name, float quantity, bool completed) {
    rewardIcon->sprite = icon;
    Explain(GetObject(), name);
    rewardQuantityLabel->text = "x" + NumberText(quantity);
    // The mark is optional, so templates without one can be used too.
    if (completedView) completedView->SetActive(completed);
}

void DailyRunReward::ShowAll(const std::vector<ResourceRequirement>& resources, int gold, bool completed,
                             const TemplateRef& reward, Object& container) {
    auto show = [&](const SpriteRef& icon, const LocalizedText& name, float quantity) {
        reward.Instantiate<DailyRunReward>(&container)->Setup(icon, name, quantity, completed);
    };
    // The dialog fills the same container again on each redraw; without this the prizes would pile
    // up.
    container.DestroyChildren();
    // No gold, no coin.
    if (gold > 0) show(Sprites::Find("coin"), {"Popups", "gold"}, float(gold));
    for (auto& [resource, quantity] : resources) show(resource->image, resource->resourceName, quantity);
}
