/*
 * Puts pixels into textures on the graphics card and gets them back. Pixels pass through Prepare,
 * which works in memory alone, and then UpdatePrepared, which uploads them and drops the grey and
 * white forms made from that area. InForm makes such forms on demand and keeps them with the
 * texture they came from. Reading and whitening switch the render target and put the earlier one
 * back. Textures that are drawn into are listed by address, so that RenewTargets can rebuild them
 * in place.
 */
#include "engine/draw/texture.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_image.h>

#include "engine/draw/device.h"
#include "engine/draw/draw.h"
#include "engine/json.h"

void Pixels::SavePng(const std::string& file) const {
    // The surface borrows the pixels without copying or changing them, which is why the const can
    // be cast away; freeing it leaves the data alone.
    auto* surface = SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint32_t*>(data.data()), width, height, 32, width * 4,
                                                       SDL_PIXELFORMAT_ABGR8888);
    int failed = surface ? IMG_SavePNG(surface, file.c_str()) : 1;
    SDL_FreeSurface(surface);
    if (failed) throw std::runtime_error("cannot write " + file + ": " + SDL_GetError());
}

namespace {

SDL_Texture* Make(int width, int height, Texture::Use use, Texture::Filter filter) {
    auto access = use == Texture::Use::Target     ? SDL_TEXTUREACCESS_TARGET
                  : use == Texture::Use::Changing ? SDL_TEXTUREACCESS_STREAMING
                                                  : SDL_TEXTUREACCESS_STATIC;
    auto* texture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ABGR8888, access, width, height);
    if (!texture) throw std::runtime_error(std::string("no texture: ") + SDL_GetError());
    SDL_SetTextureScaleMode(texture, filter == Texture::Filter::Nearest ? SDL_ScaleModeNearest : SDL_ScaleModeLinear);
    return texture;
}

// Calls change(red, green, blue, alpha) for each pixel that is neither clear nor solid.
template <class Change> void ForEachSoftPixel(Pixels& pixels, Change change) {
    for (auto& pixel : pixels.data) {
        uint32_t alpha = pixel >> 24;
        // Clear pixels come through as well, with alpha 0, so a change that divides by alpha has
        // to handle that.
        if (alpha == 255) continue;
        uint32_t parts[3] = {pixel & 255, pixel >> 8 & 255, pixel >> 16 & 255};
        for (auto& part : parts) part = change(part, alpha);
        pixel = parts[0] | parts[1] << 8 | parts[2] << 16 | alpha << 24;
    }
}

} // namespace

// Those that are drawn into, and how. What they show comes anew with every frame.
static std::map<Texture*, Texture::Filter> targets;

Texture::Texture(int width, int height, Use use, Filter filter)
    : width(width), height(height), handle(Make(width, height, use, filter)) {
    // The address is the key, so a target must stay where it was built until its destructor takes
    // it off the list.
    if (use == Use::Target) targets[this] = filter;
}

Texture::Texture(const Pixels& pixels, Filter filter) : Texture(pixels.width, pixels.height, Use::Still, filter) {
    Update(0, 0, pixels);
}

void RenewTargets() {
    // Goes through a copy, because destroying and building a texture both change the list.
    // Destroying one also destroys its grey and white forms, which may be targets further on in
    // the copy; the check skips those.
    for (auto [texture, filter] : std::map(targets)) {
        if (!targets.contains(texture)) continue; // a form that has gone with its picture
        int width = texture->width, height = texture->height;
        texture->~Texture();
        new (texture) Texture(width, height, Texture::Use::Target, filter); // others point to it
    }
}

Texture::~Texture() {
    targets.erase(this);
    // SDL destroys a renderer's textures along with it, so a texture that outlives the renderer
    // has nothing left to free.
    if (!renderer) return;
    Draw::Flush(); // something that shows it may still wait
    SDL_DestroyTexture(handle);
}

void Texture::Update(int x, int y, const Pixels& part) {
    Pixels prepared = part;
    Prepare(prepared);
    UpdatePrepared(x, y, prepared);
}

void Texture::Prepare(Pixels& pixels) {
    // Multiplies by alpha and rounds: a colour of 200 at alpha 128 becomes 100.
    if (premultiplies)
        return ForEachSoftPixel(pixels, [](uint32_t color, uint32_t alpha) { return (color * alpha + 127) / 255; });
    // Smoothing mixes in the colour of clear neighbours: without one of their own, edges would get a dark rim.
    auto& data = pixels.data;
    auto width = size_t(pixels.width);
    for (size_t i = 0; i < data.size(); i++)
        for (size_t near : {i - 1, i + 1, i - width, i + width})
            if (!(data[i] >> 24) && near < data.size() && data[near] >> 24) data[i] = data[near] & 0xFFFFFF;
}

void Texture::UpdatePrepared(int x, int y, const Pixels& part) {
    SDL_Rect area{x, y, part.width, part.height};
    SDL_UpdateTexture(handle, &area, part.data.data(), part.width * 4);
    // Many pictures share a texture: the forms of the others stay.
    Rect changed{vec2(x, y), vec2(x + part.width, y + part.height)};
    // A form made from the old pixels would show the wrong picture. Its texture is destroyed here,
    // so a Form got earlier for this area must not be used afterwards.
    for (auto* parts : {&grey, &white}) std::erase_if(*parts, [&](auto& each) { return each.area.Overlaps(changed); });
}

Pixels Texture::ReadCard(int x, int y, int partWidth, int partHeight) const {
    Pixels pixels{partWidth, partHeight, std::vector<uint32_t>(size_t(partWidth) * size_t(partHeight))};
    SDL_Rect area{x, y, partWidth, partHeight};
    int access = 0;
    SDL_QueryTexture(handle, nullptr, &access, nullptr, nullptr);
    // Only what can be drawn into can be read.
    std::unique_ptr<Texture> copy;
    auto* before = SDL_GetRenderTarget(renderer);
    if (access == SDL_TEXTUREACCESS_TARGET) SDL_SetRenderTarget(renderer, handle);
    else {
        // The part is copied to the corner of a target of its own size, so the area to read starts
        // at 0, 0 from then on. Without blending the values arrive exactly as the card holds them.
        copy = std::make_unique<Texture>(partWidth, partHeight, Use::Target);
        SDL_SetRenderTarget(renderer, copy->handle);
        SDL_SetTextureBlendMode(handle, SDL_BLENDMODE_NONE);
        SDL_RenderCopy(renderer, handle, &area, nullptr);
        area.x = area.y = 0;
    }
    SDL_RenderReadPixels(renderer, &area, SDL_PIXELFORMAT_ABGR8888, pixels.data.data(), partWidth * 4);
    SDL_SetRenderTarget(renderer, before);
    return pixels;
}

Pixels Texture::Read() const {
    // What still waits to be drawn into this texture has to be there before it is read.
    Draw::Flush();
    auto pixels = ReadCard(0, 0, width, height);
    if (premultiplies)
        ForEachSoftPixel(pixels, [](uint32_t color, uint32_t alpha) {
            // Divides the alpha out again, with small losses: 200 at alpha 128 was stored as 100
            // and comes back as 199. The limit catches colours greater than their alpha.
            return alpha ? std::min(255u, (color * 255 + alpha / 2) / alpha) : 0;
        });
    return pixels;
}

// White, of which the card keeps as much as the picture has alpha.
std::unique_ptr<Texture> Texture::Whiten(ivec2 corner, ivec2 extent) const {
    // The result is what is already there times the alpha of the source, in all four channels. On
    // solid white, a pixel of alpha 128 leaves 128 everywhere, which is white multiplied by its
    // alpha; nothing has to be read back from the card.
    static const auto keep =
        SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                                   SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
    auto made = std::make_unique<Texture>(extent.x, extent.y, Use::Target);
    auto* before = SDL_GetRenderTarget(renderer);
    SDL_SetRenderTarget(renderer, made->handle);
    SDL_SetRenderDrawColor(renderer, 255, 255, 255, 255);
    SDL_RenderClear(renderer);
    SDL_SetTextureBlendMode(handle, keep);
    SDL_Rect area{corner.x, corner.y, extent.x, extent.y};
    SDL_RenderCopy(renderer, handle, &area, nullptr);
    SDL_SetRenderTarget(renderer, before);
    return made;
}

std::unique_ptr<Texture> Texture::Recolour(ivec2 corner, ivec2 extent, bool toWhite) const {
    auto pixels = ReadCard(corner.x, corner.y, extent.x, extent.y);
    for (auto& pixel : pixels.data) {
        uint32_t alpha = pixel >> 24, one = premultiplies ? alpha : 255;
        // The weights add up to 256, so the shift brings the sum back to 0 to 255: red 200, green
        // 100, blue 50 give 124. If the colours were multiplied by alpha, the grey is too.
        if (!toWhite) one = ((pixel & 255) * 77 + (pixel >> 8 & 255) * 150 + (pixel >> 16 & 255) * 29) >> 8;
        pixel = one * 0x010101 | alpha << 24;
    }
    auto made = std::make_unique<Texture>(extent.x, extent.y, Use::Still);
    // The pixels came from the card in its own form; Update would multiply them by alpha a second
    // time.
    made->UpdatePrepared(0, 0, pixels);
    return made;
}

Texture::Form Texture::InForm(std::vector<Part>& parts, const Rect& uv) const {
    // One pixel more on each side: smoothing looks at the neighbours.
    vec2 size(width, height);
    // A uv that was divided by the size may miss its whole pixel by a hair. Pixels 10 to 20 should
    // give 9 to 21 with the border, even if the 10 comes back as 9.9999.
    constexpr float inexact = 0.01f;
    Rect area{glm::max(glm::floor(glm::min(uv.min, uv.max) * size + inexact) - 1.f, vec2(0)),
              glm::min(glm::ceil(glm::max(uv.min, uv.max) * size - inexact) + 1.f, size)};
    auto found = std::find_if(parts.begin(), parts.end(),
                              [&](auto& part) { return part.area.Contains(area.min) && part.area.Contains(area.max); });
    if (found == parts.end()) {
        // Pictures don't overlap: what does is more of the same one.
        for (size_t i = parts.size(); i-- > 0;) {
            if (!parts[i].area.Overlaps(area)) continue;
            area = {glm::min(area.min, parts[i].area.min), glm::max(area.max, parts[i].area.max)};
            parts.erase(parts.begin() + long(i));
        }
        ivec2 corner(area.min), extent(area.Size());
        bool isWhite = &parts == &white;
        // Whiten leaves alpha in the colours, which is right only where they are multiplied by it;
        // otherwise white needs the full 255 from Recolour.
        parts.push_back({area, isWhite && premultiplies ? Whiten(corner, extent) : Recolour(corner, extent, isWhite)});
        found = parts.end() - 1;
    }
    vec2 extent = found->area.Size();
    // Turns a uv of the whole texture into one of the part. With a width of 1024 and a part from 9
    // to 21, pixel 15 lands at 15/12 - 9/12 = 0.5.
    return {found->texture.get(), size / extent, -found->area.min / extent};
}

namespace {
std::vector<std::shared_ptr<Texture>> waiting;
int taken = 0;
} // namespace

// Only an exact match in size is used again, and it still holds what was last drawn into it, so
// whoever takes it has to clear or cover it.
std::shared_ptr<Texture> TexturePool::Take(int width, int height) {
    taken++;
    auto fitting = std::find_if(waiting.begin(), waiting.end(),
                                [&](auto& each) { return each->width == width && each->height == height; });
    if (fitting == waiting.end()) return std::make_shared<Texture>(width, height, Texture::Use::Target);
    auto texture = std::move(*fitting);
    waiting.erase(fitting);
    return texture;
}

void TexturePool::Release(std::shared_ptr<Texture> texture) {
    if (!texture) return;
    taken--;
    waiting.push_back(std::move(texture));
}

int TexturePool::Out() { return taken; }
// Leaves the count alone: those that are out still come back through Release.
void TexturePool::Clear() { waiting.clear(); }

void ReadCustom(const Json& json, SpriteRef& value, JsonForm form) {
    // Null becomes an empty name, which is allowed in every form. An unknown name is an error only
    // in data; elsewhere it is kept without a sprite, so that writing gives the same name back.
    value = SpriteRef(json.is_null() ? std::string() : json.get<std::string>());
    if (form == JsonForm::Data && !value && !value.Name().empty())
        throw std::runtime_error("no picture \"" + value.Name() + "\"");
}

void WriteCustom(const SpriteRef& value, std::string& out, JsonForm) { WriteText(value.Name(), out); }
