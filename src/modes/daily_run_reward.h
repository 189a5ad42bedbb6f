// One thing that a run of the day brings, with a mark once it is won.
#pragma once

#include "core/resource_definition.h"

class Image;
class Label;

class DailyRunReward : public Component {
public:
    REFLECTED_TYPE(DailyRunReward)

    void Setup(const SpriteRef& icon, const LocalizedText& name, float quantity, bool completed);

    // A row of them, gold first.
    static void ShowAll(const std::vector<ResourceRequirement>& resources, int gold, bool completed,
                        const TemplateRef& reward, Object& container);

private:
    Ref<Image> rewardIcon;
    Ref<Label> rewardQuantityLabel;
    Ref<Object> completedView; // or none
};
