#include "engine/draw/camera.h"

namespace {

// What stands on a map turns to whoever looks at it, from whatever side.
class FacesCamera : public Component {
    REFLECT_TYPE(FacesCamera, Component)

protected:
    void OnEnable() override { LateUpdate(); }
    void LateUpdate() override {
        auto* camera = Camera::Main();
        if (camera && GetTransform().Rotation() != camera->GetTransform().Rotation())
            GetTransform().SetRotation(camera->GetTransform().Rotation());
    }
};

} // namespace
