/*
 * Looks up a colour in the definition called "Palette"; a missing palette gives the same error as
 * a missing colour.
 */
#include "engine/palette.h"

REFLECTION_TYPE(Palette, Definition, colors)

Color Palette::Get(std::string_view name) {
    if (auto palette = Definitions::Find<Palette>("Palette"))
        if (auto color = palette->colors.find(std::string(name)); color != palette->colors.end()) return color->second;
    throw std::runtime_error("no colour \"" + std::string(name) + "\"");
}
