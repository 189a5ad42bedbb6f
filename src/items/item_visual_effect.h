// What is seen around a fighter while an item acts. It goes by itself.
#pragma once

#include "engine/object.h"

class ItemVisualEffect : public Component {
public:
    REFLECTED_TYPE(ItemVisualEffect)

    float Time = 1; // seconds

protected:
    void Start() override { StartTask(Vanish()); }

private:
    Task<> Vanish();
};
