#include "engine/ui/world_canvas.h"

#include "engine/draw/view.h"
#include "engine/ui/canvas_group.h"

REFLECTION_TYPE(WorldCanvas, Renderer, facesCamera)

void WorldCanvas::Draw(const View& view) {
    auto& transform = GetTransform();
    auto& matrix = transform.Matrix();
    vec3 place = transform.Position();
    vec3 right = matrix[0], up = matrix[1];
    // Only the directions come from the camera; the lengths keep the object's scale.
    if (facesCamera) right = view.right * glm::length(right), up = view.up * glm::length(up);
    // Behind the camera the division by w would mirror the picture, and at zero it would fail.
    if (view.Distance(place) <= 0) return;

    // Small as it is, perspective doesn't bend it: where its axes lead on the screen is enough.
    constexpr float step = 100;
    auto see = [&](vec3 point) {
        vec4 seen = view.matrix * vec4(point, 1);
        return vec2(seen) / seen.w;
    };
    vec2 origin = see(place);
    mat4 screen(1);
    screen[0] = vec4((see(place + right * step) - origin) / step, 0, 0);
    screen[1] = vec4((see(place + up * step) - origin) / step, 0, 0);
    screen[3] = vec4(origin, 0, 1);
    // The inverse brings world points back into the object's own units, which screen then lays
    // along the two axes.
    mat4 toScreen = screen * glm::inverse(matrix);
    auto* before = std::exchange(worldToScreen, &toScreen);
    DrawTree(GetObject(), color.a * view.alpha);
    // toScreen is a local, so the pointer mustn't outlive this call.
    worldToScreen = before;
}

void WorldCanvas::DrawTree(const Object& object, float alpha) {
    if (!object.IsActiveInTree() || object.IsDying()) return;
    // Groups multiply on the way down: 0.5 within 0.5 draws at 0.25.
    if (auto* group = object.Get<CanvasGroup>(); group && group->IsActive()) alpha *= group->alpha;
    for (auto& component : object.Components()) {
        auto* graphic = dynamic_cast<Graphic*>(component.get());
        // Renderers are seen by the cameras themselves.
        if (graphic && graphic->IsActive() && !dynamic_cast<Renderer*>(graphic)) graphic->DrawGraphic(alpha);
    }
    for (auto& child : object.ChildList()) DrawTree(*child, alpha);
}
