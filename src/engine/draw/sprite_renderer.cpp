/*
 * Draws a sprite or a texture as a flat quad in the world, once for each material. Turn finds the
 * picture's axes from the facing, Size gives its extent along them, and Draw sets the corners
 * around the pivot. Where grey reaches into the picture, DrawSpreadingColor replaces the quad with
 * a grid of vertices. In the dark, a picture without drift gets a second layer with its lights, if
 * it has them.
 */
#include "engine/draw/sprite_renderer.h"

#include "engine/draw/view.h"

REFLECTION_TYPE(SpriteRenderer, Renderer, sprite, size, pivot, facing, flipped, turnsOver, lean, drift)

namespace {

// Which way the picture's right and up point in the world.
void Turn(Facing facing, bool turnsOver, const View& view, const Transform& place, vec3& right, vec3& up) {
    right = vec3(place.Matrix()[0]), up = vec3(place.Matrix()[1]);
    if (facing == Facing::Object) return;
    float width = glm::length(right), height = glm::length(up);
    if (facing == Facing::Ground) {
        // Just the object's scale is kept; the picture lies along the world's x and z however the
        // object is turned.
        right = vec3(width, 0, 0), up = vec3(0, 0, height);
        return;
    }
    // What the object is turned in its own plane stays: a shake, a fall.
    quat rotation = place.Rotation();
    // The part of the turn that goes about the z axis: a quarter turn has z = w = 0.707, which
    // gives 90 degrees.
    float roll = 2 * std::atan2(rotation.z, rotation.w);
    // The lengths above have lost the sign of the scale, but a mirrored matrix still shows in its
    // negative determinant.
    if (glm::determinant(glm::mat3(place.Matrix())) < 0) width = -width; // a figure that looks the other way
    if (turnsOver && glm::dot(vec3(place.Matrix()[2]), view.forward) < 0) width = -width, roll = -roll;
    vec3 x = view.right, y = facing == Facing::Upright ? vec3(0, 1, 0) : view.up;
    right = (x * std::cos(roll) + y * std::sin(roll)) * width;
    up = (y * std::cos(roll) - x * std::sin(roll)) * height;
}

} // namespace

// Missing sides follow from the picture's shape: 200 x 100 with a size of (3, 0) becomes 3 x 1.5,
// and with (0, 0) it becomes 2 x 1, since the height falls back to 1.
vec2 SpriteRenderer::Size(const Sprite* shown) const {
    vec2 shape = shown ? shown->size : texture ? vec2(texture->width, texture->height) : vec2(1);
    if (size.x > 0 && size.y > 0) return size;
    if (size.x > 0) return {size.x, size.x * shape.y / shape.x};
    return vec2(shape.x / shape.y, 1) * (size.y > 0 ? size.y : 1);
}

// In small pieces, each as grey as its place.
void SpriteRenderer::DrawSpreadingColor(const View& view, const Texture* page, const Look& look,
                                        const vec3 (&corners)[4], const Rect& uv, size_t material) const {
    constexpr int pieces = 16, side = pieces + 1;
    std::vector<WorldVertex> vertices;
    std::vector<int> indices;
    for (int row = 0; row < side; row++)
        for (int column = 0; column < side; column++) {
            vec2 share = vec2(column, row) / float(pieces);
            auto& vertex = vertices.emplace_back();
            // The corners run left bottom, left top, right top, right bottom, so 3 lies across
            // from 0 and 1 lies above it.
            vertex.position = corners[0] + (corners[3] - corners[0]) * share.x + (corners[1] - corners[0]) * share.y;
            vertex.uv = glm::mix(uv.min, uv.max, share);
            vertex.grey = GreyAt(material, vertex.position);
            // The last row and column close the squares before them and start none: 17 vertices a
            // side make 16 squares.
            if (row == pieces || column == pieces) continue;
            int first = row * side + column;
            indices.insert(indices.end(), {first, first + side, first + side + 1, first, first + side + 1, first + 1});
        }
    view.Mesh(page, look, vertices, indices);
}

void SpriteRenderer::Draw(const View& view) {
    vec3 place = GetTransform().Position(), right, up;
    Turn(facing, turnsOver, view, GetTransform(), right, up);
    if (flipped) right = -right;
    // Slants the picture, with the pivot staying in place. It comes after the flip, so a flipped
    // picture leans the other way.
    up += right * lean;
    ForEachMaterial([&](size_t material) {
        // A texture wins over the sprite, and a material's own sprite wins over both.
        auto* shown = texture ? nullptr : sprite.Get();
        if (material < materials.size() && materials[material] && materials[material]->sprite)
            shown = materials[material]->sprite.Get();
        vec2 whole = Size(shown);
        Rect uv{vec2(0, 1), vec2(1, 0)}, inner{vec2(0), vec2(1)};
        const Texture* page = texture.get();
        float fineness = 0;
        if (shown) {
            float pixels = view.PixelsPerUnit(place) * std::max(glm::length(right), glm::length(up));
            if (pixels <= 0) return;
            // Pixels for each unit of the sprite's own size: at 300 pixels a world unit, a 200 x
            // 100 sprite drawn 2 x 1 gives 3.
            fineness = pixels * std::max(whole.x / shown->size.x, whole.y / shown->size.y);
            auto piece = shown->At(fineness);
            page = piece.texture, uv = piece.uv, inner = piece.inner;
        }
        auto drawIn = [&](const View& light, const Rect& part, const Rect& partUv) {
            vec2 from = (part.min - pivot) * whole, to = (part.max - pivot) * whole;
            vec3 corners[4] = {place + right * from.x + up * from.y, place + right * from.x + up * to.y,
                               place + right * to.x + up * to.y, place + right * to.x + up * from.y};
            Look look = LookOf(material, place);
            // Grey grows with distance, so the greyest point of a flat quad is one of its corners;
            // if none of them is grey, a plain quad will do.
            bool spreads = Value("_DesaturateProgress", vec4(0), material).x > 0 &&
                           std::ranges::any_of(corners, [&](vec3 corner) { return GreyAt(material, corner) > 0; });
            if (!spreads) return light.Quad(page, look, corners, partUv);
            // LookOf has mixed in the grey at the object's place, which would count for the whole
            // picture; here each vertex brings its own.
            look.grey = material < materials.size() && materials[material] ? materials[material]->look.grey : 0;
            DrawSpreadingColor(light, page, look, corners, partUv, material);
        };
        auto draw = [&](const Rect& part, const Rect& partUv) { drawIn(view, part, partUv); };
        if (drift == 0) {
            draw(inner, uv);
            float darkness = shown && view.hasAir ? Air::Now().Darkness() : 0;
            auto* lights = darkness > 0 ? LightsOf(*shown) : nullptr;
            if (!lights) return;
            auto lit = view;
            // The lights shine fully by themselves and fade in as the darkness grows.
            lit.ownLight = 1;
            lit.alpha *= darkness;
            auto piece = lights->At(fineness);
            // drawIn holds page by reference, so it has to be changed before the call below.
            page = piece.texture;
            return drawIn(lit, piece.inner, piece.uv);
        }
        // Whole rounds drop out. At 0.25 the copy shifted by 0.25 fills 0.25 to 1 and the one
        // shifted by -0.75 fills 0 to 0.25, so what leaves on one side comes in on the other.
        float moved = drift - std::floor(drift);
        for (float shift : {moved, moved - 1}) {
            float first = std::max(inner.min.x + shift, 0.f), last = std::min(inner.max.x + shift, 1.f);
            if (first >= last) continue;
            // Takes the shift back to find the place within the picture, so that a copy cut off at
            // the edge is cut and not squeezed.
            auto uvAt = [&](float x) {
                return Lerp(uv.min.x, uv.max.x, (x - shift - inner.min.x) / (inner.max.x - inner.min.x));
            };
            draw({{first, inner.min.y}, {last, inner.max.y}}, {{uvAt(first), uv.min.y}, {uvAt(last), uv.max.y}});
        }
    });
}
