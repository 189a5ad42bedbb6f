#include "engine/draw/texture.h"

const Sprite* Sprites::Find(std::string_view) { return nullptr; }
void Sprites::Release() {}
Sprite::Piece Sprite::At(float) const { return {}; }
