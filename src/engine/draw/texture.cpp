#include "engine/draw/texture.h"

#include <nlohmann/json.hpp>

#include <SDL2/SDL.h>
#include <SDL2/SDL_image.h>

#include "engine/draw/renderer.h"

void Pixels::SavePng(const std::string& file) const {
    auto* surface = SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint32_t*>(data.data()), width, height, 32, width * 4,
                                                       SDL_PIXELFORMAT_ABGR8888);
    int failed = surface ? IMG_SavePNG(surface, file.c_str()) : 1;
    SDL_FreeSurface(surface);
    if (failed) throw std::runtime_error("cannot write " + file + ": " + SDL_GetError());
}

static SDL_Texture* Make(int width, int height, Texture::Use use) {
    auto access = use == Texture::Use::Target     ? SDL_TEXTUREACCESS_TARGET
                  : use == Texture::Use::Changing ? SDL_TEXTUREACCESS_STREAMING
                                                  : SDL_TEXTUREACCESS_STATIC;
    auto* texture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ABGR8888, access, width, height);
    if (!texture) throw std::runtime_error(std::string("no texture: ") + SDL_GetError());
    SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    return texture;
}

Texture::Texture(int width, int height, Use use) : width(width), height(height), handle(Make(width, height, use)) {}

Texture::Texture(const Pixels& pixels) : Texture(pixels.width, pixels.height, Use::Still) { Update(0, 0, pixels); }

Texture::~Texture() {
    if (renderer) SDL_DestroyTexture(handle);
}

void Texture::Update(int x, int y, const Pixels& part) {
    SDL_Rect area{x, y, part.width, part.height};
    SDL_UpdateTexture(handle, &area, part.data.data(), part.width * 4);
}

void ReadCustom(const Json& json, SpriteRef& value, JsonForm form) {
    value = SpriteRef(json.is_null() ? std::string() : json.get<std::string>());
    if (form == JsonForm::Data && !value && !value.Name().empty())
        throw std::runtime_error("no picture \"" + value.Name() + "\"");
}

void WriteCustom(const SpriteRef& value, std::string& out, JsonForm) { WriteText(value.Name(), out); }
