// The picture of a pet, a helper or an enemy by the name of its kind; none when it has none. Heroes wear clothes:
// a PlayerViewLoader shows them.
#pragma once

#include <string_view>

#include "engine/draw/texture.h"

SpriteRef PortraitOf(std::string_view deravName);
