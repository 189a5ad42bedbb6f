/*
 * Projects quads and meshes of the world to the screen, dims and fogs them by the shared Air, and
 * hands them to Draw. A quad or mesh goes through the matrix first and keeps its w until the end,
 * because triangles that reach behind the eye must be cut before the division by w. Quads that
 * perspective would bend become a grid; they and meshes share one cutting step. The working lists
 * are static and reused, so drawing belongs on one thread.
 */
#include "engine/draw/view.h"

REFLECTION(Air, void, ambient, fog, fogColor, fogStart, fogEnd)

namespace {

constexpr float nearest = 0.01f; // w below which something is behind the eye

// A corner after the matrix but before the division by w. The vertex's own position stays unset
// until DrawSeen fills it in.
struct Seen {
    vec4 place;
    Vertex vertex;
};

// Colours are mixed as bytes, and the added 0.5 rounds to the nearest: halfway between 10 and 21
// is 15.5, which becomes 16.
Seen Between(const Seen& from, const Seen& to, float t) {
    auto mix = [t](uint8_t a, uint8_t b) { return uint8_t(Lerp(float(a), float(b), t) + 0.5f); };
    Seen between{glm::mix(from.place, to.place, t), from.vertex};
    between.vertex.uv = glm::mix(from.vertex.uv, to.vertex.uv, t);
    between.vertex.r = mix(from.vertex.r, to.vertex.r), between.vertex.g = mix(from.vertex.g, to.vertex.g);
    between.vertex.b = mix(from.vertex.b, to.vertex.b), between.vertex.a = mix(from.vertex.a, to.vertex.a);
    return between;
}

// Cuts off what is behind the eye, and divides by the distance.
void DrawSeen(const Texture* texture, const Look& look, const std::vector<Seen>& seen,
              const std::vector<int>& indices) {
    static std::vector<Vertex> vertices;
    static std::vector<int> order;
    vertices.clear();
    order.clear();
    auto add = [](const Seen& corner) {
        vertices.push_back(corner.vertex);
        vertices.back().position = vec2(corner.place) / corner.place.w;
    };
    // With no corner behind the eye the caller's indices still fit, so they are passed on as they
    // are.
    bool whole = std::all_of(seen.begin(), seen.end(), [](auto& each) { return each.place.w >= nearest; });
    if (whole) {
        for (auto& corner : seen) add(corner);
        return Draw::Triangles(texture, look, vertices.data(), vertices.size(), indices.data(), indices.size());
    }
    // Each triangle is walked edge by edge. Corners in front are kept and every edge that crosses
    // the limit adds a point on it, which leaves none, three or four corners.
    for (size_t i = 0; i < indices.size(); i += 3) {
        int first = int(vertices.size());
        for (size_t k = 0; k < 3; k++) {
            auto &from = seen[size_t(indices[i + k])], &to = seen[size_t(indices[i + (k + 1) % 3])];
            float a = from.place.w - nearest, b = to.place.w - nearest;
            if (a >= 0) add(from);
            // With w going from 0.03 to -0.01, a is 0.02 and b is -0.02, so t is 0.5 and the new
            // corner has a w of 0.01. The signs differ here, so a - b can't be 0.
            if ((a >= 0) != (b >= 0)) add(Between(from, to, a / (a - b)));
        }
        // A fan around the first corner that was kept: four corners give (0, 1, 2) and (0, 2, 3),
        // none give nothing.
        for (int last = first + 2; last < int(vertices.size()); last++)
            order.insert(order.end(), {first, last - 1, last});
    }
    Draw::Triangles(texture, look, vertices.data(), vertices.size(), order.data(), order.size());
}

// The smallest rectangle that holds all uv. It reads the first vertex unasked, so the list must
// not be empty.
Rect AreaOf(const std::vector<WorldVertex>& vertices) {
    Rect area{vertices[0].uv, vertices[0].uv};
    for (auto& vertex : vertices) {
        area.min = glm::min(area.min, vertex.uv);
        area.max = glm::max(area.max, vertex.uv);
    }
    return area;
}

} // namespace

Air& Air::Now() {
    static Air air;
    return air;
}

float Air::Darkness() const {
    return std::clamp((0.85f - (0.3f * ambient.r + 0.59f * ambient.g + 0.11f * ambient.b)) * 4, 0.f, 1.f);
}

// Rises evenly from start to end: from 0 to 100, a distance of 25 gives 0.25. The lower limit on
// the divisor keeps equal start and end from dividing by 0.
float Air::FogAt(float distance) const {
    if (!fog) return 0;
    return std::clamp((distance - fogStart) / std::max(1e-3f, fogEnd - fogStart), 0.f, 1.f);
}

float View::PixelsPerUnit(vec3 at) const {
    vec4 place = matrix * vec4(at, 1);
    if (place.w < nearest) return 0;
    // A w of 0 makes this a direction, so the matrix's translation doesn't count. The point and
    // its neighbour one up are each divided by their own w, and the gap between them is measured.
    vec4 step = matrix * vec4(up, 0);
    vec2 moved = vec2(place + step) / (place.w + step.w) - vec2(place) / place.w;
    return glm::length(moved) * Draw::PixelsPerUnit();
}

// Corner 0 gets uv.min and corner 2 uv.max; corner 1 differs from corner 0 in v, corner 3 in u.
void View::Quad(const Texture* texture, const Look& look, const vec3 (&corners)[4], const Rect& uv) const {
    Look shown = look;
    shown.tint.a *= alpha;
    if (hasAir) {
        auto& air = Air::Now();
        shown.tint = shown.tint * air.LightOn(ownLight);
        // One coat of fog over the coat that the look has already.
        float fog = air.FogAt(Distance((corners[0] + corners[2]) * 0.5f)), below = look.cover.a * (1 - fog);
        // Cover 0.5 under fog 0.5 leaves 0.25 of the old coat: 0.75 in all, two thirds of it in
        // the fog's colour. Without fog the division could be 0 by 0.
        if (fog > 0) {
            shown.cover = Lerp(look.cover, air.fogColor, fog / (fog + below));
            shown.cover.a = fog + below;
        }
    }
    vec4 places[4];
    float least = 1e9f, most = 0;
    for (int i = 0; i < 4; i++) {
        places[i] = matrix * vec4(corners[i], 1);
        least = std::min(least, places[i].w);
        most = std::max(most, places[i].w);
    }
    // Even the farthest corner is behind the eye, so nothing can be seen.
    if (most < nearest) return;
    // Within a piece the distance changes by less than a tenth.
    int pieces = least < nearest ? 32 : std::clamp(int(std::ceil(std::log2(most / least) * 8 - 0.1f)), 1, 32);
    // Corners twice as far as others give 8 pieces a side; up to a ratio of about 1.1 one piece is
    // enough. One piece also means that no w is below the limit, so it can be divided without
    // cutting.
    if (pieces == 1) {
        vec2 flat[4];
        for (int i = 0; i < 4; i++) flat[i] = vec2(places[i]) / places[i].w;
        return Draw::Quad(texture, shown, flat, uv);
    }
    static std::vector<Seen> seen;
    static std::vector<int> indices;
    seen.clear();
    indices.clear();
    int side = pieces + 1;
    for (int row = 0; row < side; row++)
        for (int column = 0; column < side; column++) {
            // Places are mixed before the division, w included, so every grid corner lands where
            // perspective puts it.
            vec2 share = vec2(column, row) / float(pieces);
            auto& corner = seen.emplace_back();
            corner.place =
                glm::mix(glm::mix(places[0], places[3], share.x), glm::mix(places[1], places[2], share.x), share.y);
            corner.vertex.uv = glm::mix(uv.min, uv.max, share);
            // The last row and column only close the cells before them. With 2 pieces a side, the
            // first cell is (0, 3, 4) and (0, 4, 1).
            if (row == pieces || column == pieces) continue;
            int first = row * side + column;
            indices.insert(indices.end(), {first, first + side, first + side + 1, first, first + side + 1, first + 1});
        }
    DrawSeen(texture, shown, seen, indices);
}

void View::Mesh(const Texture* texture, const Look& look, const std::vector<WorldVertex>& vertices,
                const std::vector<int>& indices) const {
    if (indices.empty()) return;
    auto& air = Air::Now();
    Look shown = look;
    shown.tint.a *= alpha;
    if (hasAir) shown.tint = shown.tint * air.LightOn(ownLight);
    static std::vector<Seen> seen;
    seen.resize(vertices.size());
    bool anyGrey = false, anyFog = false;
    for (size_t i = 0; i < vertices.size(); i++) {
        seen[i].place = matrix * vec4(vertices[i].position, 1);
        seen[i].vertex.uv = vertices[i].uv;
        seen[i].vertex.SetColor(vertices[i].color);
        anyGrey |= vertices[i].grey > 0;
        anyFog |= hasAir && air.FogAt(seen[i].place.z) > 0;
    }
    DrawSeen(texture, shown, seen, indices);
    // Overwrites the uv in the shared corners, so each later pass has to set them again from the
    // vertices.
    auto drawForm = [&](const Texture::Form& form, const Look& coat) {
        for (auto& corner : seen) corner.vertex.uv = form.Place(corner.vertex.uv);
        DrawSeen(form.texture, coat, seen, indices);
    };
    // What changes from corner to corner is laid over it.
    if (anyGrey && texture) {
        // The grey form covers the picture by the corner's share: alpha 0.8 with grey 0.5 is laid
        // on at 0.4.
        for (size_t i = 0; i < vertices.size(); i++) {
            auto color = vertices[i].color;
            seen[i].vertex.SetColor(color.WithAlpha(color.a * vertices[i].grey));
        }
        drawForm(texture->Greyed(AreaOf(vertices)), shown);
    }
    if (anyFog) {
        for (size_t i = 0; i < vertices.size(); i++) {
            seen[i].vertex.uv = vertices[i].uv;
            seen[i].vertex.SetColor(air.fogColor.WithAlpha(vertices[i].color.a * air.FogAt(seen[i].place.z)));
        }
        // A look of its own, so that ambient light doesn't tint the fog; only the transparency is
        // carried over.
        Look plain;
        plain.tint.a = shown.tint.a;
        if (texture) drawForm(texture->Whitened(AreaOf(vertices)), plain);
        else DrawSeen(nullptr, plain, seen, indices);
    }
}
