/*
 * Works out the look that a renderer draws with, from its colour, its own named values and those
 * of a material. Value settles each name, LookOf multiplies the tints, and GreyAt finds the grey
 * that depends on the place. DrawGraphic makes a view of its own, for renderers that are drawn as
 * part of the interface.
 */
#include "engine/draw/renderer.h"

#include "engine/draw/view.h"

REFLECTION(Renderer, Graphic, sortingOrder, ownLight, materials, values)
REFLECTION_TYPE(SortingGroup, Component, sortingOrder, ownLight)

void Renderer::SetMaterial(Shared<Material> material, size_t index) {
    if (index >= materials.size()) materials.resize(index + 1);
    materials[index] = std::move(material);
}

vec4 Renderer::Value(std::string_view name, vec4 otherwise, size_t material) const {
    if (auto* own = values.Find(name)) return *own;
    if (material < materials.size() && materials[material])
        if (auto* shared = materials[material]->values.Find(name)) return *shared;
    return otherwise;
}

Look Renderer::LookOf(size_t material, vec3 at) const {
    Look look;
    if (material < materials.size() && materials[material]) look = materials[material]->look;
    look.tint = look.tint * color;
    for (auto name : {"_Color", "_BodyColor"}) {
        vec4 tint = Value(name, vec4(1), material);
        look.tint = look.tint * Color{tint.r, tint.g, tint.b, tint.a};
    }
    look.tint.a *= Value("_ColorAlpha", vec4(1), material).x;
    look.grey = std::max(look.grey, GreyAt(material, at));
    return look;
}

// The border is soft over a tenth of the way.
float Renderer::GreyAt(size_t material, vec3 at) const {
    float reach = Value("_DesaturateProgress", vec4(-1), material).x;
    // A missing value reads as -1 and greys nothing.
    if (reach < 0) return 0;
    float away = glm::distance(at, vec3(Value("_DesaturateCenter", vec4(0), material)));
    // With a reach of 5 the border is 0.5 wide: full colour up to 5, half grey at 5.25, all grey
    // from 5.5 on. The least width of 0.1 keeps a reach of 0 from dividing by zero.
    return std::clamp((away - reach) / std::max(0.1f, reach * 0.1f), 0.f, 1.f);
}

void Renderer::DrawGraphic(float alpha) {
    View view;
    view.alpha = alpha;
    view.matrix[2].y = 0.3f; // the ground is seen a little from above
    Draw(view);
}
