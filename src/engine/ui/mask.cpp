/*
 * Draws a coloured rectangle with a rounded hole as one triangle mesh, and lets touches inside the
 * hole pass. Drawing and touching both ask Hole, which works it out anew from the target's bounds,
 * so the two stay together when the target moves.
 */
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

// Two rings around the hole, corner by corner: its edge, soft over two units, and all the rest.
void HoleOverlay::DrawGraphic(float alpha) {
    constexpr int steps = 8, rings = 3;
    constexpr float soft = 2, quarter = 1.5707963f;
    Rect all = GetObject().GetRect()->WorldBounds(), hole = Hole().Intersect(all);
    // No rounder than half the shorter side, or the arcs would cross: a hole of 60 by 200 with
    // radius 40 gets 30.
    float round = std::min({radius, hole.Size().x / 2, hole.Size().y / 2});
    // Clockwise from the upper right, in step with the angle below, which starts upwards and turns
    // right. Both lists need the same order.
    vec2 corners[4] = {hole.max, {hole.max.x, hole.min.y}, hole.min, {hole.min.x, hole.max.y}};
    vec2 outside[4] = {all.max, {all.max.x, all.min.y}, all.min, {all.min.x, all.max.y}};
    std::vector<Vertex> vertices;
    auto add = [&](vec2 position, float opacity) {
        auto& vertex = vertices.emplace_back();
        vertex.position = position;
        vertex.SetColor(color.WithAlpha(color.a * alpha * opacity));
    };
    for (int corner = 0; corner < 4; corner++) {
        vec2 middle = corners[corner] + glm::sign(hole.Center() - corners[corner]) * round;
        for (int step = 0; step <= steps; step++) {
            float angle = (float(corner) + float(step) / steps) * quarter;
            vec2 way{std::sin(angle), std::cos(angle)};
            add(middle + way * round, 0);
            add(middle + way * (round + soft), 1);
            add(outside[corner], 1);
        }
    }
    std::vector<int> indices;
    int count = int(vertices.size());
    // The last step joins the first: of 108 vertices, i = 105 goes on at 0.
    for (int i = 0; i < count; i += rings)
        for (int ring : {i, i + 1}) {
            int next = (ring + rings) % count;
            indices.insert(indices.end(), {ring, ring + 1, next + 1, ring, next + 1, next});
        }
    Draw::Triangles(nullptr, {}, vertices.data(), vertices.size(), indices.data(), indices.size());
}
