// An object that keeps its place beside another one, as if it hung on it: a weapon on an arm.
#pragma once

#include "engine/object.h"

class Follow : public Component {
public:
    REFLECTED_TYPE(Follow)

    // Keeps the offset that the two have now.
    void SetTarget(Object* newTarget);

protected:
    void Awake() override { SetTarget(target.Get()); }
    void LateUpdate() override;

private:
    Ref<Object> target;
    vec3 position{0}; // seen from the target, as the rotation is
    quat rotation{1, 0, 0, 0};
};
