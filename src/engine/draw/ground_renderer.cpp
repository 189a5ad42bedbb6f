/*
 * Draws a flat ground as a row of columns centred on its object. Draw counts the columns;
 * DrawColumn skips those beside the screen and builds a fine mesh of the rest for each material,
 * repeating the sprite along the depth.
 */
#include "engine/draw/ground_renderer.h"

#include "engine/draw/screen.h"
#include "engine/draw/view.h"

REFLECTION_TYPE(GroundRenderer, Renderer, sprite, size, tile)

void GroundRenderer::Draw(const View& view) {
    // Columns on either side of the middle one: a width of 50 with tiles of 10 gives 2, so five in
    // all. Without a tile width one column takes the whole size.
    int around = tile.x > 0 ? int(size.x / tile.x / 2) : 0;
    for (int column = -around; column <= around; column++) DrawColumn(view, column);
}

void GroundRenderer::DrawColumn(const View& view, int column) const {
    auto& matrix = GetTransform().Matrix();
    vec2 step{tile.x > 0 ? tile.x : size.x, tile.y > 0 ? tile.y : size.y}, area{step.x, size.y};
    vec3 right = matrix[0], forward = matrix[2],
         corner = vec3(matrix[3]) + right * (float(column) - 0.5f) * area.x - forward * 0.5f * area.y;
    // Compares x with width * w undivided, so corners behind the camera, where w is negative, need
    // no special case.
    auto isBeside = [&](auto&& test) { // all of it on one side of the screen
        vec4 corners[4];
        for (int i = 0; i < 4; i++)
            corners[i] = view.matrix * vec4(corner + right * (i % 2 ? area.x : 0) + forward * (i / 2 ? area.y : 0), 1);
        return std::ranges::all_of(corners, test);
    };
    float width = Screen::Size().x;
    if (isBeside([](vec4 at) { return at.x < 0; }) || isBeside([=](vec4 at) { return at.x > width * at.w; })) return;

    ForEachMaterial([&](size_t material) {
        auto* shown = sprite.Get();
        if (material < materials.size() && materials[material] && materials[material]->sprite)
            shown = materials[material]->sprite.Get();
        Sprite::Piece piece{nullptr, {vec2(0), vec2(1)}, {vec2(0), vec2(1)}};
        if (shown) piece = shown->At(view.PixelsPerUnit(matrix[3]) * glm::length(right) * step.x / shown->size.x);
        // Odd columns are mirrored, so that neighbours meet at the same edge of the picture.
        if (column % 2) std::swap(piece.uv.min.x, piece.uv.max.x);

        // Small enough that perspective, fog and grey borders come out well.
        static std::vector<WorldVertex> vertices;
        static std::vector<int> indices;
        vertices.clear();
        indices.clear();
        bool anyGrey = Value("_DesaturateProgress", vec4(-1), material).x >= 0;
        // Rounded so that whole cells fill a tile: a step of 10 in an area of 100 allows 4.17,
        // which makes 3 cells of 3.33. No cell crosses from one tile into the next.
        vec2 cell = step / glm::ceil(step / glm::max(area / 24.f, vec2(1e-3f)));
        for (float y = 0; y < area.y - 1e-3f; y += cell.y)
            for (float x = 0; x < area.x - 1e-3f; x += cell.x) {
                int first = int(vertices.size());
                // The tile is found from the cell's middle; at its edge, rounding could pick the
                // neighbour and turn a coordinate of 1 into 0.
                vec2 from{x, y}, to = glm::min(from + cell, area),
                                 origin = glm::floor((from + cell * 0.5f) / step) * step;
                for (vec2 at : {from, vec2(from.x, to.y), to, vec2(to.x, from.y)}) {
                    auto& vertex = vertices.emplace_back();
                    vertex.position = corner + right * at.x + forward * at.y;
                    vertex.uv = glm::mix(piece.uv.min, piece.uv.max, (at - origin) / step);
                    if (anyGrey) vertex.grey = GreyAt(material, vertex.position);
                }
                for (int next : {0, 1, 2, 0, 2, 3}) indices.push_back(first + next);
            }
        Look look = LookOf(material, matrix[3]);
        look.grey = material < materials.size() && materials[material] ? materials[material]->look.grey : 0;
        view.Mesh(piece.texture, look, vertices, indices);
    });
}
