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
