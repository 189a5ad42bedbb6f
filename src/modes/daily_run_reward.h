// One thing that a run of the day brings, with a mark once it is won.
#pragma once

#include "engine/draw/texture.h"
#include "engine/object.h"

class Image;
class Label;

class DailyRunReward : public Component {
public:
    REFLECTED_TYPE(DailyRunReward)

    void Setup(const SpriteRef& icon, float quantity, bool completed);

private:
    Ref<Image> rewardIcon;
    Ref<Label> rewardQuantityLabel;
    Ref<Object> completedView; // or none
};
