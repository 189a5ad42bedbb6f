// Keeps a piece of the interface in front of something in the world: a name above a figure.
#pragma once

#include "engine/object.h"

class RectTransformTargetHandler : public Component {
public:
    REFLECTED_TYPE(RectTransformTargetHandler)

    void Setup(Object* newTarget) { target = newTarget; }
    void CancelTarget() { target = nullptr; }
    RectTransform* TargetRT() const { return targetRT.Get(); }

protected:
    void LateUpdate() override; // after everything has moved

private:
    Ref<RectTransform> targetRT;
    Ref<Object> target;
};
