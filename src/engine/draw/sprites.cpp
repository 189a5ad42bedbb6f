#include <SDL2/SDL_image.h>

#include "engine/draw/texture.h"

const Sprite* Sprites::Find(std::string_view) { return nullptr; }
