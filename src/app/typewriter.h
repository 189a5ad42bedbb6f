// Text that appears letter by letter, as the speeches of lessons and the neighbours' bubbles do.
#pragma once

#include <string>

#include "engine/text/unicode.h"

// For a label: the line with only its first letters visible. The others keep their places, so that no word jumps to
// the next line and the type keeps its size. Once all are visible it is the line itself.
inline std::string TypedSoFar(const std::string& line, size_t letters) {
    size_t end = 0;
    for (; end < line.size() && letters > 0; letters--) do
            end++;
        while (end < line.size() && IsInsideCharacter(line[end]));
    return end == line.size() ? line : line.substr(0, end) + "<color=#00000000>" + line.substr(end) + "</color>";
}
