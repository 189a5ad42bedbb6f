/*
 * Turns pictures, quads and loose triangles into batches of vertices in target pixels and hands
 * them to SDL. Picture, Filled and Quad end in Triangles, which flips y, scales to pixels and
 * clips against the last clip; AppendLook then splits the look into layers, and Append puts each
 * layer into a waiting batch. No triangle reaches the renderer before Flush, so a texture has to
 * live until then. SetTarget has to come before drawing or clipping: it sets the scale and lays
 * down the first clip, which the other functions read without asking whether there is one.
 */
#include "engine/draw/draw.h"

#include <SDL2/SDL.h>

#include "engine/draw/device.h"

REFLECTION(Look, void, tint, grey, cover, blend)
REFLECTION(Filling, void, way, amount, reversed, start)

static_assert(sizeof(Vertex) == sizeof(SDL_Vertex) && offsetof(Vertex, uv) == offsetof(SDL_Vertex, tex_coord));

namespace {

// What goes to the graphics card in one piece.
struct Batch {
    const Texture* texture = nullptr;
    bool multiplies = false;
    std::vector<Vertex> vertices;
    std::vector<int> indices;
    std::vector<Rect> areas; // that it draws on
    Rect bounds;             // of all of them

    void Cover(const Rect& area) {
        // Flush empties areas but leaves bounds as they were. With no areas the old bounds are
        // therefore replaced, not widened.
        bounds = areas.empty() ? area : Rect{glm::min(bounds.min, area.min), glm::max(bounds.max, area.max)};
        areas.push_back(area);
    }
    bool Touches(const Rect& area) const {
        // The common bounds rule out most distant areas cheaply. They also span the gaps between
        // the areas, so a hit has to be confirmed against the single ones.
        return bounds.Overlaps(area) &&
               std::any_of(areas.begin(), areas.end(), [&](auto& each) { return each.Overlaps(area); });
    }
};
// In the order in which they will be drawn. A picture joins an earlier one as long as nothing
// that came between lies under it: text and pictures take turns, but seldom touch.
std::vector<Batch> waiting;
// Batches from this index on are empty and wait to be used again; only those before it count as
// gathered.
size_t waitingCount = 0; // the others keep their memory

vec2 targetSize{1};      // in units
float fineness = 1;      // pixels of the target in a unit
std::vector<Rect> clips; // in pixels, y pointing down; the first is the whole target

uint8_t Times(uint8_t a, uint8_t b) {
    // a * b / 255, rounded, without a division. 255 * 255 gives 65025 + 128 = 65153, then (65153 +
    // 254) >> 8 = 255, so full times full stays full.
    int product = a * b + 128;
    return uint8_t((product + (product >> 8)) >> 8);
}

Vertex Between(const Vertex& from, const Vertex& to, float t) {
    // The half rounds to the nearest byte. The colours have alpha multiplied in already, so all
    // four parts can be mixed independently.
    auto mix = [t](uint8_t a, uint8_t b) { return uint8_t(Lerp(float(a), float(b), t) + 0.5f); };
    Vertex between;
    between.position = glm::mix(from.position, to.position, t);
    between.uv = glm::mix(from.uv, to.uv, t);
    between.r = mix(from.r, to.r), between.g = mix(from.g, to.g);
    between.b = mix(from.b, to.b), between.a = mix(from.a, to.a);
    return between;
}

// A convex shape with few corners, of which lines cut pieces off.
struct Shape {
    // A cut adds at most one corner to a convex shape: a triangle cut to a rectangle ends with 7
    // at most, a quad between two lines with 6. More than 16 would be dropped by Add.
    Vertex corners[16];
    size_t count = 0;

    void Add(const Vertex& corner) {
        if (count < std::size(corners)) corners[count++] = corner;
    }
    // Keeps what lies where dot(normal, position) >= offset.
    void Cut(vec2 normal, float offset) {
        auto isKept = [&](const Vertex& corner) { return glm::dot(normal, corner.position) >= offset; };
        // The usual case, and the one for an empty shape too: nothing is copied when no corner
        // lies outside.
        if (std::all_of(corners, corners + count, isKept)) return;
        Shape kept;
        for (size_t i = 0; i < count; i++) {
            auto &from = corners[i], &to = corners[(i + 1) % count];
            // Signed distances from the line. Where their signs differ the edge crosses it, and a
            // - b cannot be zero: with a = 3 and b = -1 the new corner lies 3 / 4 of the way from
            // one to the other.
            float a = glm::dot(normal, from.position) - offset, b = glm::dot(normal, to.position) - offset;
            if (a >= 0) kept.Add(from);
            if ((a >= 0) != (b >= 0)) kept.Add(Between(from, to, a / (a - b)));
        }
        *this = kept;
    }
    void CutTo(const Rect& rect) {
        Cut({1, 0}, rect.min.x);
        // An upper limit is a lower one with both signs turned: x <= max is the same as -x >=
        // -max.
        Cut({-1, 0}, -rect.max.x);
        Cut({0, 1}, rect.min.y);
        Cut({0, -1}, -rect.max.y);
    }
};
// Triangles around corner 0 for up to 16 corners in a ring. A shape with n corners uses the first
// (n - 2) * 3 entries, so a quad takes 6.
constexpr int fan[] = {0, 1, 2, 0, 2, 3,  0, 3,  4,  0, 4,  5,  0, 5,  6,  0, 6,  7,  0, 7,  8,
                       0, 8, 9, 0, 9, 10, 0, 10, 11, 0, 11, 12, 0, 12, 13, 0, 13, 14, 0, 14, 15};

// Above 1 a tint adds light: 1.3 a little, 15 all there is.
float Glow(float part) { return part <= 1 ? 0 : std::min(1.f, (part - 1) / (part + 1) * 16 / 14); }

// A look in terms of what can be added up: the picture, its grey form and its white shape, each
// in a colour. Alpha is multiplied in; it counts only once, with the first of them.
struct Coat {
    enum Form { Own, Grey, White };
    struct Layer {
        Form form;
        uint8_t r, g, b, a;
    };
    // One to three of them: with a partial cover at least one of Own and Grey is added, with a
    // full cover White alone.
    Layer layers[3];
    int count = 0;

    explicit Coat(const Look& look, bool textured) {
        float alpha = std::clamp(look.tint.a, 0.f, 1.f);
        float grey = std::clamp(look.grey, 0.f, 1.f), cover = std::clamp(look.cover.a, 0.f, 1.f);
        vec3 tint = glm::clamp(vec3(look.tint.r, look.tint.g, look.tint.b), 0.f, 1.f) * (1 - cover);
        // The part of a tint above 1, which the clamp has just cut off, comes back as white light.
        // A component of 1.3 gives 0.3 / 2.3 * 16 / 14, about 0.15; one of 15 gives exactly 1.
        vec3 light = vec3(Glow(look.tint.r), Glow(look.tint.g), Glow(look.tint.b)) * (1 - cover);
        light += vec3(look.cover.r, look.cover.g, look.cover.b) * cover;
        // Multiplying can only darken, and light added on top would not be a product. So the glow,
        // the cover's colour and the grey form are left out here.
        if (look.blend == Blend::Multiply) light = vec3(0), grey = 0;
        vec3 greyTint(glm::dot(tint, vec3(0.299f, 0.587f, 0.114f)));
        // A plain colour needs no other form of a texture: its grey and its light can be reckoned
        // into a single layer.
        if (!textured) {
            Add(Own, glm::mix(tint, greyTint, grey) + light, alpha, look.blend);
            return;
        }
        if (grey < 1 && cover < 1) Add(Own, tint * (1 - grey), alpha, look.blend);
        if (grey > 0 && cover < 1) Add(Grey, greyTint * grey, alpha, look.blend);
        // A full cover needs this layer even when its colour is black, because the other two are
        // skipped and something has to carry the alpha.
        if (light != vec3(0) || cover >= 1) Add(White, light, alpha, look.blend);
    }

private:
    void Add(Form form, vec3 color, float alpha, Blend blend) {
        color = glm::min(color, 1.f) * alpha * 255.f + 0.5f;
        // A layer with alpha 0 leaves what is below it and adds its colour. At half grey with a
        // white tint, Own goes out as 128 with alpha 255 and Grey as 128 with alpha 0: together
        // one picture, covering once. With Blend::Add even the first has alpha 0, so it can share
        // batches with normal pictures.
        bool covers = count == 0 && blend != Blend::Add;
        layers[count++] = {form, uint8_t(color.r), uint8_t(color.g), uint8_t(color.b),
                           covers ? uint8_t(alpha * 255 + 0.5f) : uint8_t(0)};
    }
};

// The earliest one that fits: so pictures and texts of things that stand apart end up in the same few.
Batch& BatchFor(const Texture* texture, bool multiplies, const Rect& area) {
    // Blend::Add makes no difference here, as it is already expressed in the alpha of the layers.
    auto fits = [&](const Batch& batch) { return batch.texture == texture && batch.multiplies == multiplies; };
    size_t earliest = 0;
    while (earliest < waitingCount && !fits(waiting[earliest])) earliest++;
    Batch* fitting = nullptr;
    // Goes back from the newest batch and remembers the last one that fits, until one touches the
    // area. That one may still be joined, since new triangles come after its own; an earlier one
    // may not, or the picture would slip beneath it. Texture 1, then 2, then 1 again gives two
    // batches if the second lies apart, three if it is touched.
    for (size_t i = waitingCount; i-- > earliest;) {
        if (fits(waiting[i])) fitting = &waiting[i];
        if (i == earliest || waiting[i].Touches(area)) break;
    }
    if (fitting) return *fitting;
    // Only grows when no emptied batch is left. Growing moves the batches, so a reference from an
    // earlier call must not be kept.
    if (waitingCount == waiting.size()) waiting.emplace_back();
    auto& batch = waiting[waitingCount++];
    batch.texture = texture;
    batch.multiplies = multiplies;
    return batch;
}

void Append(const Texture* texture, bool multiplies, const Coat::Layer& layer, const Rect& area, const Vertex* vertices,
            size_t vertexCount, const int* indices, size_t indexCount) {
    auto& batch = BatchFor(texture, multiplies, area);
    batch.Cover(area);
    size_t first = batch.vertices.size();
    batch.vertices.insert(batch.vertices.end(), vertices, vertices + vertexCount);
    // Multiplying by 255 changes nothing, so untinted pictures skip the loop over their vertices.
    bool plain = layer.form != Coat::White && layer.r == 255 && layer.g == 255 && layer.b == 255 && layer.a == 255;
    if (!plain) {
        for (auto* vertex = &batch.vertices[first]; vertex != batch.vertices.data() + batch.vertices.size(); vertex++) {
            // White with alpha multiplied in has all parts equal to alpha; the vertex's own colour
            // is dropped before the layer's comes on.
            if (layer.form == Coat::White) vertex->r = vertex->g = vertex->b = vertex->a;
            vertex->r = Times(vertex->r, layer.r), vertex->g = Times(vertex->g, layer.g);
            vertex->b = Times(vertex->b, layer.b), vertex->a = Times(vertex->a, layer.a);
        }
    }
    size_t start = batch.indices.size();
    batch.indices.resize(start + indexCount);
    // Indices count from the caller's first vertex and have to be moved behind those that the
    // batch already holds.
    for (size_t i = 0; i < indexCount; i++) batch.indices[start + i] = int(first) + indices[i];
}

void AppendLook(const Texture* texture, const Look& look, const Rect& area, const Vertex* vertices, size_t vertexCount,
                const int* indices, size_t indexCount) {
    Coat coat(look, texture);
    bool multiplies = look.blend == Blend::Multiply;
    for (int i = 0; i < coat.count; i++) {
        auto& layer = coat.layers[i];
        if (layer.form == Coat::Own) {
            Append(texture, multiplies, layer, area, vertices, vertexCount, indices, indexCount);
            continue;
        }
        // The part of the texture that these vertices use; only this is asked for in grey or
        // white. At least one vertex is required.
        Rect uv{vertices[0].uv, vertices[0].uv};
        for (size_t k = 1; k < vertexCount; k++) {
            uv.min = glm::min(uv.min, vertices[k].uv);
            uv.max = glm::max(uv.max, vertices[k].uv);
        }
        auto form = layer.form == Coat::Grey ? texture->Greyed(uv) : texture->Whitened(uv);
        static std::vector<Vertex> placed;
        placed.assign(vertices, vertices + vertexCount);
        // The other form may lie elsewhere, in another texture, so the coordinates are moved into
        // it. This happens in a copy, because the next layer starts from the original ones again.
        for (auto& vertex : placed) vertex.uv = form.Place(vertex.uv);
        Append(form.texture, multiplies, layer, area, placed.data(), vertexCount, indices, indexCount);
    }
}

void DrawBatch(const Batch& batch) {
    // Source plus what is below times (1 - alpha). With alpha 0 this becomes pure addition, on
    // which the layers of a Coat rely.
    static const auto over =
        SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                                   SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
    // Below * source + below * (1 - alpha): a colour of 0.4 at alpha 0.5 arrives as 0.2 and leaves
    // 0.2 + 0.5 = 0.7 of what was there. The target's alpha stays as it is.
    static const auto multiply = SDL_ComposeCustomBlendMode(
        SDL_BLENDFACTOR_DST_COLOR, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ZERO,
        SDL_BLENDFACTOR_ONE, SDL_BLENDOPERATION_ADD);
    auto mode = batch.multiplies ? multiply : over;
    if (batch.texture) SDL_SetTextureBlendMode(batch.texture->handle, mode);
    // SDL takes the mode from the texture if there is one, and from the renderer for plain
    // triangles.
    SDL_SetRenderDrawBlendMode(renderer, mode);
    SDL_RenderGeometry(renderer, batch.texture ? batch.texture->handle : nullptr,
                       reinterpret_cast<const SDL_Vertex*>(batch.vertices.data()), int(batch.vertices.size()),
                       batch.indices.data(), int(batch.indices.size()));
}

// The plain renderer of last resort knows no blending of premultiplied colours.
void DrawStraight(const Batch& batch) {
    // Two passes over the batch: first the triangles that cover, then those whose three corners
    // have alpha 0 and which therefore only add light.
    for (bool adds : {false, true}) {
        std::vector<Vertex> vertices = batch.vertices;
        std::vector<int> indices;
        for (size_t i = 0; i < batch.indices.size(); i += 3) {
            auto* corner = &batch.indices[i];
            bool transparent =
                !vertices[size_t(corner[0])].a && !vertices[size_t(corner[1])].a && !vertices[size_t(corner[2])].a;
            if (transparent == adds) indices.insert(indices.end(), corner, corner + 3);
        }
        for (auto& vertex : vertices) {
            // Alpha 0 would make SDL's own adding mode show nothing, so it becomes full. In the
            // other pass alpha is divided out again: 64 at alpha 128 becomes 127. The limit of 255
            // keeps a part above its alpha from wrapping round.
            if (adds) vertex.a = 255;
            else if (vertex.a)
                for (auto* part : {&vertex.r, &vertex.g, &vertex.b})
                    *part = uint8_t(std::min(255, *part * 255 / vertex.a));
        }
        auto mode = adds ? SDL_BLENDMODE_ADD : batch.multiplies ? SDL_BLENDMODE_MUL : SDL_BLENDMODE_BLEND;
        if (batch.texture) SDL_SetTextureBlendMode(batch.texture->handle, mode);
        SDL_SetRenderDrawBlendMode(renderer, mode);
        SDL_RenderGeometry(renderer, batch.texture ? batch.texture->handle : nullptr,
                           reinterpret_cast<const SDL_Vertex*>(vertices.data()), int(vertices.size()), indices.data(),
                           int(indices.size()));
    }
}

} // namespace

float Draw::PixelsPerUnit() { return fineness; }

void Draw::SetTarget(Texture* newTarget, vec2 sizeInUnits, Color clear) {
    // What has gathered is in pixels of the old target and has to be drawn there before the
    // renderer turns to the new one.
    Flush();
    ivec2 pixels(0);
    if (newTarget) newTarget->PixelsChanged(), pixels = {newTarget->width, newTarget->height};
    SDL_SetRenderTarget(renderer, newTarget ? newTarget->handle : nullptr);
    if (!newTarget) SDL_GetRendererOutputSize(renderer, &pixels.x, &pixels.y);
    targetSize = sizeInUnits;
    // Taken from the width alone, so the size in units needs the proportions of the target. 1440
    // pixels for 1080 units give 1.33.
    fineness = float(pixels.x) / targetSize.x;
    // Starts the stack anew: clips still pushed for the previous target are gone.
    clips.assign(1, {vec2(0), vec2(pixels)});
    Vertex color;
    color.SetColor(clear);
    SDL_SetRenderDrawColor(renderer, color.r, color.g, color.b, color.a);
    SDL_RenderClear(renderer);
}

void Draw::Flush() {
    // Strictly in order, since BatchFor has relied on it when it let pictures join earlier
    // batches.
    for (size_t i = 0; i < waitingCount; i++) {
        auto& batch = waiting[i];
        if (premultiplies) DrawBatch(batch);
        else DrawStraight(batch);
        triangles += int(batch.indices.size() / 3);
        batch.vertices.clear();
        batch.indices.clear();
        batch.areas.clear();
    }
    batches += int(std::exchange(waitingCount, 0));
}

void Draw::Triangles(const Texture* texture, const Look& look, const Vertex* vertices, size_t vertexCount,
                     const int* indices, size_t indexCount) {
    if (!indexCount || look.tint.a <= 0) return;
    // Reused between calls to spare allocations; AppendLook has a buffer of its own, so reading
    // from this one while filling that one does no harm.
    static std::vector<Vertex> placed;
    placed.assign(vertices, vertices + vertexCount);
    Rect bounds{vec2(1e9f), vec2(-1e9f)};
    for (auto& vertex : placed) {
        // From units with y pointing up to pixels with y pointing down. The clips are in the same
        // pixels.
        vertex.position = vec2(vertex.position.x, targetSize.y - vertex.position.y) * fineness;
        bounds.min = glm::min(bounds.min, vertex.position);
        bounds.max = glm::max(bounds.max, vertex.position);
    }
    auto& clip = clips.back();
    if (!bounds.Overlaps(clip)) return;
    if (clip.Contains(bounds.min) && clip.Contains(bounds.max))
        return AppendLook(texture, look, bounds, placed.data(), vertexCount, indices, indexCount);

    // Nothing outside goes on: a program that draws in place of a graphics card is slow with all that comes with it.
    static std::vector<int> seen;
    seen.clear();
    for (size_t i = 0; i < indexCount; i += 3) {
        auto &a = placed[size_t(indices[i])], &b = placed[size_t(indices[i + 1])], &c = placed[size_t(indices[i + 2])];
        Rect area{glm::min(a.position, glm::min(b.position, c.position)),
                  glm::max(a.position, glm::max(b.position, c.position))};
        if (!area.Overlaps(clip)) continue;
        if (clip.Contains(area.min) && clip.Contains(area.max)) {
            for (size_t k = i; k < i + 3; k++) seen.push_back(indices[k]);
            continue;
        }
        // Copies the three corners, as the insertion below may move the vertices and leave a, b
        // and c dangling. The cut corners go behind the existing ones, so the remaining indices
        // stay valid.
        Shape shape{{a, b, c}, 3};
        shape.CutTo(clip);
        int first = int(placed.size());
        placed.insert(placed.end(), shape.corners, shape.corners + shape.count);
        // A fan around the first new corner; a shape with fewer than three corners adds nothing.
        for (int last = 2; last < int(shape.count); last++)
            seen.insert(seen.end(), {first, first + last - 1, first + last});
    }
    if (seen.empty()) return;
    AppendLook(texture, look, bounds.Intersect(clip), placed.data(), placed.size(), seen.data(), seen.size());
}

void Draw::Quad(const Texture* texture, const Look& look, const vec2 (&corners)[4], const Rect& uv) {
    Vertex vertices[4];
    for (int i = 0; i < 4; i++) vertices[i].position = corners[i];
    vertices[0].uv = uv.min;
    vertices[1].uv = {uv.min.x, uv.max.y};
    vertices[2].uv = uv.max;
    vertices[3].uv = {uv.max.x, uv.min.y};
    Triangles(texture, look, vertices, 4, fan, 6);
}

namespace {

// A picture as it lies in its rectangle: one piece, or the nine of a stretched frame.
struct Pieces {
    const Texture* texture;
    int columns = 1, rows = 1;
    // The lines of the grid, one more than there are columns or rows: x and y in the rectangle's
    // own coordinates, u and v in the texture.
    float x[4], y[4], u[4], v[4];

    Pieces(const Sprite* sprite, const mat4& matrix, const Rect& rect, bool sliced, float borderScale) {
        vec2 size = rect.Size(), source = sprite ? glm::max(sprite->size, vec2(1e-3f)) : vec2(1);
        vec2 steps{glm::length(vec2(matrix[0])), glm::length(vec2(matrix[1]))};
        if (!sprite || !sliced || sprite->border == Insets{}) {
            // How much larger than the sprite's own size it appears, by the larger of both
            // directions, so that the piece is fine enough for either.
            vec2 stretch = steps * size / source;
            Sprite::Piece piece{nullptr, {vec2(0), vec2(1)}, {vec2(0), vec2(1)}};
            if (sprite) piece = sprite->At(std::max(stretch.x, stretch.y) * fineness);
            texture = piece.texture;
            // inner is the share of the rectangle that the piece fills: from 0.1 to 0.9 on a width
            // of 200 it runs from 20 to 180.
            x[0] = rect.min.x + size.x * piece.inner.min.x, x[1] = rect.min.x + size.x * piece.inner.max.x;
            y[0] = rect.min.y + size.y * piece.inner.min.y, y[1] = rect.min.y + size.y * piece.inner.max.y;
            u[0] = piece.uv.min.x, u[1] = piece.uv.max.x;
            v[0] = piece.uv.min.y, v[1] = piece.uv.max.y;
            return;
        }
        auto& border = sprite->border;
        // The scale of the borders, lowered when the rectangle is too small for them: a sprite 100
        // high in a rectangle 50 high has them at half size. The 1 keeps a frame without borders
        // at the sides from dividing by zero.
        float corner = std::min({borderScale, size.y / source.y, size.x / std::max(1.f, border.Size().x)});
        auto piece = sprite->At(std::max(steps.x, steps.y) * corner * fineness);
        texture = piece.texture;
        columns = rows = 3;
        x[0] = rect.min.x, x[1] = x[0] + border.left * corner;
        x[3] = rect.max.x, x[2] = x[3] - border.right * corner;
        y[0] = rect.min.y, y[1] = y[0] + border.bottom * corner;
        y[3] = rect.max.y, y[2] = y[3] - border.top * corner;
        // Texture coordinates per unit of the sprite: if 100 units span 0.5, a border of 20 takes
        // 0.1.
        vec2 share = piece.uv.Size() / source;
        u[0] = piece.uv.min.x, u[1] = u[0] + border.left * share.x;
        u[3] = piece.uv.max.x, u[2] = u[3] - border.right * share.x;
        v[0] = piece.uv.min.y, v[1] = v[0] + border.bottom * share.y;
        v[3] = piece.uv.max.y, v[2] = v[3] - border.top * share.y;
        // A bar or a button only grows wider: then there is nothing to part above each other.
        if (size.y / source.y == corner) rows = 1, y[1] = y[3], v[1] = v[3];
    }
};

vec2 Placed(const mat4& matrix, float x, float y) { return vec2(matrix[0] * x + matrix[1] * y + matrix[3]); }

} // namespace

void Draw::Picture(const Sprite* sprite, const Look& look, const mat4& matrix, const Rect& rect, bool sliced,
                   float borderScale) {
    Pieces pieces(sprite, matrix, rect, sliced, borderScale);
    Vertex vertices[16];
    // Nine cells of two triangles need 54 indices and a grid of 4 by 4 vertices; a single piece
    // uses 6 and 4.
    int indices[54], count = 0, side = pieces.columns + 1;
    for (int row = 0; row <= pieces.rows; row++)
        for (int column = 0; column <= pieces.columns; column++) {
            int first = row * side + column;
            vertices[first].position = Placed(matrix, pieces.x[column], pieces.y[row]);
            vertices[first].uv = {pieces.u[column], pieces.v[row]};
            // The last row and column only close the cells before them. With one row of three
            // columns side is 4, and the first cell is 0, 4, 5 and 0, 5, 1.
            if (row == pieces.rows || column == pieces.columns) continue;
            for (int corner : {0, side, side + 1, 0, side + 1, 1}) indices[count++] = first + corner;
        }
    Triangles(pieces.texture, look, vertices, size_t(side * (pieces.rows + 1)), indices, size_t(count));
}

void Draw::Filled(const Sprite* sprite, const Look& look, const mat4& matrix, const Rect& rect, const Filling& filling,
                  bool sliced, float borderScale) {
    float amount = std::clamp(filling.amount, 0.f, 1.f);
    if (amount <= 0) return;
    if (amount >= 1) return Picture(sprite, look, matrix, rect, sliced, borderScale);

    // The lines that bound what is shown. A clock's hand sweeps at most half of it at once.
    struct Line {
        vec2 normal;
        float offset;
    };
    // A part is what lies on the kept side of both its lines; the parts are drawn one after the
    // other.
    std::vector<std::array<Line, 2>> parts;
    if (filling.way == FillWay::Radial) {
        auto towards = [&](float turn) { // the normal of a hand, on the side that it moves to
            float angle = glm::radians(filling.start + (filling.reversed ? -360 : 360) * turn);
            // At angle 0 the hand points up and the normal right, where a clockwise hand goes. For
            // a quarter from the top the first line keeps the right side and the turned second one
            // the upper side: the upper right quarter remains.
            vec2 normal = vec2(std::cos(angle), -std::sin(angle)) * (filling.reversed ? -1.f : 1.f);
            return Line{normal, glm::dot(normal, rect.Center())};
        };
        auto part = [&](float from, float to) {
            auto end = towards(to);
            parts.push_back({towards(from), Line{-end.normal, -end.offset}});
        };
        part(0, std::min(amount, 0.5f));
        // Two lines can enclose no more than half a turn. At 0.75 the first part covers 0 to 0.5,
        // the second 0.5 to 0.75.
        if (amount > 0.5f) part(0.5f, amount);
    } else {
        int axis = filling.way == FillWay::Horizontal ? 0 : 1;
        vec2 along{axis == 0, axis == 1};
        float length = rect.Size()[axis] * amount;
        // For 0 to 200 and an amount of 0.25 the length is 50: this keeps x <= 50, or x >= 150
        // when reversed. The line goes in twice because a part holds two.
        Line end = filling.reversed ? Line{along, rect.max[axis] - length} : Line{-along, -rect.min[axis] - length};
        parts.push_back({end, end});
    }
    Pieces pieces(sprite, matrix, rect, sliced, borderScale);
    for (auto& part : parts)
        for (int row = 0; row < pieces.rows; row++)
            for (int column = 0; column < pieces.columns; column++) {
                Shape shape;
                // In a ring around the cell, because Cut takes neighbours in the list for the ends
                // of an edge.
                for (auto [right, up] : {std::pair{0, 0}, {0, 1}, {1, 1}, {1, 0}}) {
                    Vertex corner;
                    corner.position = {pieces.x[column + right], pieces.y[row + up]};
                    corner.uv = {pieces.u[column + right], pieces.v[row + up]};
                    shape.Add(corner);
                }
                for (auto& line : part) shape.Cut(line.normal, line.offset);
                if (shape.count < 3) continue;
                // Only now, after cutting: the lines are in the rectangle's coordinates, so a
                // turned or scaled picture is filled along its own axes.
                for (size_t i = 0; i < shape.count; i++)
                    shape.corners[i].position =
                        Placed(matrix, shape.corners[i].position.x, shape.corners[i].position.y);
                Triangles(pieces.texture, look, shape.corners, shape.count, fan, (shape.count - 2) * 3);
            }
}

void Draw::PushClip(const Rect& rect) {
    // The upper edge becomes the smaller y: for 100 to 300 on a target 1920 high at half a pixel
    // per unit it is 810 to 910.
    Rect pixels{vec2(rect.min.x, targetSize.y - rect.max.y) * fineness,
                vec2(rect.max.x, targetSize.y - rect.min.y) * fineness};
    clips.push_back(pixels.Intersect(clips.back()));
}

// Needs a PushClip before it; the first clip belongs to SetTarget. No Flush is necessary, as
// triangles are clipped when they are handed in.
void Draw::PopClip() { clips.pop_back(); }
