#include "engine/draw/draw.h"

#include <SDL2/SDL.h>

#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"

REFLECTION(Look, void, tint, grey, white, blend)

static_assert(sizeof(Vertex) == sizeof(SDL_Vertex) && offsetof(Vertex, uv) == offsetof(SDL_Vertex, tex_coord));

namespace {

struct Batch {
    const Texture* texture = nullptr;
    Blend blend = Blend::Normal;
    std::vector<Vertex> vertices;
    std::vector<int> indices;
};
Batch batch;
std::vector<Rect> clips;
Texture* target = nullptr;
vec2 targetSize{1};
Draw::Counts counting, counted;

void ApplyClip() {
    if (clips.empty()) {
        SDL_RenderSetClipRect(renderer, nullptr);
        return;
    }
    float scale = float(target->width) / targetSize.x;
    auto& clip = clips.back();
    SDL_Rect area{int(std::floor(clip.min.x * scale)), int(std::floor((targetSize.y - clip.max.y) * scale)), 0, 0};
    area.w = int(std::ceil(clip.max.x * scale)) - area.x;
    area.h = int(std::ceil((targetSize.y - clip.min.y) * scale)) - area.y;
    SDL_RenderSetClipRect(renderer, &area);
}

} // namespace

Pixels Texture::Read() const {
    Draw::Flush();
    Pixels pixels{width, height, std::vector<uint32_t>(size_t(width) * size_t(height))};
    auto* before = SDL_GetRenderTarget(renderer);
    SDL_SetRenderTarget(renderer, handle);
    SDL_RenderReadPixels(renderer, nullptr, SDL_PIXELFORMAT_ABGR8888, pixels.data.data(), width * 4);
    SDL_SetRenderTarget(renderer, before);
    return pixels;
}

void Draw::SetTarget(Texture* newTarget, vec2 sizeInUnits, Color clear) {
    Flush();
    target = newTarget;
    targetSize = sizeInUnits;
    clips.clear();
    SDL_SetRenderTarget(renderer, target->handle);
    Vertex color;
    color.SetColor(clear);
    SDL_SetRenderDrawColor(renderer, color.r, color.g, color.b, color.a);
    SDL_RenderClear(renderer);
}

void Draw::Flush() {
    if (batch.indices.empty()) return;
    auto mode = batch.blend == Blend::Add        ? SDL_BLENDMODE_ADD
                : batch.blend == Blend::Multiply ? SDL_BLENDMODE_MUL
                                                 : SDL_BLENDMODE_BLEND;
    if (batch.texture) SDL_SetTextureBlendMode(batch.texture->handle, mode);
    SDL_SetRenderDrawBlendMode(renderer, mode);
    SDL_RenderGeometry(renderer, batch.texture ? batch.texture->handle : nullptr,
                       reinterpret_cast<const SDL_Vertex*>(batch.vertices.data()), int(batch.vertices.size()),
                       batch.indices.data(), int(batch.indices.size()));
    counting.batches++;
    counting.triangles += int(batch.indices.size() / 3);
    batch.vertices.clear();
    batch.indices.clear();
}

void Draw::Triangles(const Texture* texture, const Look& look, const Vertex* vertices, size_t vertexCount,
                     const int* indices, size_t indexCount) {
    if (texture != batch.texture || look.blend != batch.blend) {
        Flush();
        batch.texture = texture;
        batch.blend = look.blend;
    }
    int first = int(batch.vertices.size());
    float scale = float(target->width) / targetSize.x;
    for (size_t i = 0; i < vertexCount; i++) {
        auto& vertex = batch.vertices.emplace_back(vertices[i]);
        vertex.position = vec2(vertex.position.x, targetSize.y - vertex.position.y) * scale;
    }
    for (size_t i = 0; i < indexCount; i++) batch.indices.push_back(first + indices[i]);
}

void Draw::Quad(const Texture* texture, const Look& look, const vec2 (&corners)[4], const Rect& uv) {
    Vertex vertices[4];
    vec2 uvs[4] = {uv.min, {uv.min.x, uv.max.y}, uv.max, {uv.max.x, uv.min.y}};
    for (int i = 0; i < 4; i++) {
        vertices[i].position = corners[i];
        vertices[i].uv = uvs[i];
        vertices[i].SetColor(look.tint);
    }
    static constexpr int indices[] = {0, 1, 2, 0, 2, 3};
    Triangles(texture, look, vertices, 4, indices, 6);
}

void Draw::Picture(const Sprite& sprite, const Look& look, const mat4& matrix, const Rect& rect, bool sliced, float) {
    (void)sliced;
    vec2 size = rect.Size();
    auto piece = sprite.At(glm::length(vec2(matrix[0])) * size.x / sprite.size.x * float(target->width) / targetSize.x);
    Rect inner{rect.min + size * piece.inner.min, rect.min + size * piece.inner.max};
    auto place = [&](float x, float y) { return vec2(matrix * vec4(x, y, 0, 1)); };
    vec2 corners[4] = {place(inner.min.x, inner.min.y), place(inner.min.x, inner.max.y),
                       place(inner.max.x, inner.max.y), place(inner.max.x, inner.min.y)};
    Quad(piece.texture, look, corners, piece.uv);
}

void Draw::PushClip(const Rect& rect) {
    Flush();
    clips.push_back(clips.empty() ? rect : rect.Intersect(clips.back()));
    ApplyClip();
}

void Draw::PopClip() {
    Flush();
    clips.pop_back();
    ApplyClip();
}

Draw::Counts Draw::LastFrame() { return counted; }
