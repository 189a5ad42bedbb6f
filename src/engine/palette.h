// The colours of the game by name. Data files and texts say "Honey" where they mean FFC63F.
#pragma once

#include <map>

#include "engine/definition.h"

class Palette : public Definition {
public:
    REFLECTED_TYPE(Palette)

    std::map<std::string, Color> colors;

    static Color Get(std::string_view name); // throws when there is none
};
