/*
 * Builds the strip as one mesh, anew at each call. It first lists places along the line with the
 * paint of each, then sets eight vertices across the line at every place and joins them to the row
 * before. Positions are in the world, but the soft edge is measured in screen pixels.
 */
#include "engine/draw/strip_renderer.h"

#include "engine/draw/view.h"

REFLECTION(StripRenderer::Paint, void, inside, rim)
REFLECTION_TYPE(StripRenderer, Renderer, line, width, rim, empty, filled)

void StripRenderer::Draw(const View& view) {
    float length = line.Length();
    if (length <= 0 || width <= 0) return;
    auto& matrix = GetTransform().Matrix();
    float progress = std::clamp(Value("_AnimationProgress").x, 0.f, 1.f);
    bool backwards = Value("_AnimationDir").x != 0;
    // Backwards, a progress of 0.25 puts the border at 0.75 and fills what lies beyond it.
    float border = backwards ? 1 - progress : progress;

    // Along the way; twice where the paint changes.
    struct Step {
        float share;
        bool isFilled;
    };
    std::vector<Step> steps;
    int count = std::clamp(int(length / width * 3), 8, 200);
    for (int i = 0; i <= count; i++) {
        float share = float(i) / float(count);
        if (i > 0 && border > 0 && border < 1 && steps.back().share < border && share >= border) {
            // Two rows at one place with different paint make the colour jump there instead of
            // blending over a whole step.
            steps.push_back({border, !backwards});
            steps.push_back({border, backwards});
        }
        steps.push_back({share, progress >= 1 || (progress > 0 && (backwards ? share >= border : share < border))});
    }

    // Across: from the soft edge over the rim to the inside, and back.
    static std::vector<WorldVertex> vertices;
    static std::vector<int> indices;
    vertices.clear();
    indices.clear();
    for (auto& step : steps) {
        vec3 middle = matrix * vec4(line.Point(step.share), 1);
        vec3 along = vec3(matrix * vec4(line.Tangent(step.share), 0));
        vec3 side = glm::cross(vec3(matrix[1]), along);
        // Makes side as long as the object's x axis, so the width follows its scale; the minimum
        // prevents a division by zero where the line has no direction.
        side *= glm::length(vec3(matrix[0])) / std::max(1e-6f, glm::length(side));
        float pixels = view.PixelsPerUnit(middle) * glm::length(side), soft = pixels > 0 ? 0.7f / pixels : 0;
        auto& paint = step.isFilled ? filled : empty;
        float half = width / 2, inner = std::max(0.f, half - rim);
        auto clear = paint.rim.WithAlpha(0);
        std::pair<float, Color> places[] = {
            {half + soft, clear}, {half - soft, paint.rim}, {inner + soft, paint.rim}, {inner - soft, paint.inside}};
        int first = int(vertices.size());
        for (int i = 0; i < 8; i++) {
            auto& [distance, tint] = places[i < 4 ? i : 7 - i];
            auto& vertex = vertices.emplace_back();
            vertex.position = middle + side * (i < 4 ? -distance : distance);
            vertex.color = tint;
            if (first == 0 || i == 0) continue;
            int corner = first + i;
            // Two triangles back to the row before: corner 9 gives 0, 8, 9 and 0, 9, 1.
            indices.insert(indices.end(), {corner - 9, corner - 1, corner, corner - 9, corner, corner - 8});
        }
    }
    view.Mesh(nullptr, LookOf(0, matrix[3]), vertices, indices);
}
