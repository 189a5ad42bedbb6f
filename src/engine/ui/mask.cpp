#include "engine/ui/mask.h"

REFLECTION_TYPE(Mask, Component)
REFLECTION_TYPE(HoleOverlay, Graphic, target, margin, radius)

Rect HoleOverlay::Hole() const {
    if (!target) return {};
    Rect hole = target->WorldBounds();
    return {hole.min - vec2(margin), hole.max + vec2(margin)};
}

bool HoleOverlay::Hits(vec2 screenPoint) const {
    return Graphic::Hits(screenPoint) && !(target && Hole().Contains(screenPoint));
}

void HoleOverlay::DrawGraphic(float alpha) {
    Look look;
    look.tint = color.WithAlpha(color.a * alpha);
    Rect all = GetObject().GetRect()->WorldBounds(), hole = Hole().Intersect(all);
    // Rings of quads between the edge of the hole, corner by corner, and the edge of the overlay.
    constexpr int steps = 8;
    float round = std::min({radius, hole.Size().x / 2, hole.Size().y / 2});
    std::vector<Vertex> vertices;
    std::vector<int> indices;
    vec2 corners[4] = {hole.max, {hole.max.x, hole.min.y}, hole.min, {hole.min.x, hole.max.y}};
    vec2 outside[4] = {all.max, {all.max.x, all.min.y}, all.min, {all.min.x, all.max.y}};
    for (int corner = 0; corner < 4; corner++) {
        vec2 inwards = glm::sign(hole.Center() - corners[corner]);
        vec2 middle = corners[corner] + inwards * round;
        for (int step = 0; step <= steps; step++) {
            float angle = (float(corner) + float(step) / steps) * 1.5707963f;
            vertices.emplace_back().position = middle + vec2(std::sin(angle), std::cos(angle)) * round;
            vertices.emplace_back().position = outside[corner];
        }
    }
    int count = int(vertices.size());
    for (int i = 0; i < count; i += 2)
        for (int index : {i, i + 1, (i + 3) % count, i, (i + 3) % count, (i + 2) % count}) indices.push_back(index);
    Draw::Triangles(nullptr, look, vertices.data(), vertices.size(), indices.data(), indices.size());
}
