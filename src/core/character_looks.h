// How characters look outside of battle.
#pragma once

#include "engine/draw/texture.h"

// Enemies, pets and helpers are drawn under the names of their kinds. None of somebody without a picture.
SpriteRef PictureOf(const std::string& name);

Color LifeColor(float share); // of a life bar that is so full
