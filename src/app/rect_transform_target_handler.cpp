/*
 * Moves a rect to the screen position of its world target, and leaves it alone while target, rect
 * or main camera is absent.
 */
#include "app/rect_transform_target_handler.h"

#include "engine/draw/camera.h"

REFLECTION_TYPE(RectTransformTargetHandler, Component, targetRT, target)

void RectTransformTargetHandler::LateUpdate() {
    auto* camera = Camera::Main();
    if (target && targetRT && camera)
        targetRT->SetPosition(vec3(camera->ToScreen(target->GetTransform().Position()), 0));
}
