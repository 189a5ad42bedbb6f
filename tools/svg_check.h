// Finds what the renderer of the drawings would leave out without a word.
#pragma once

#include <string_view>

// Throws what is wrong, with its line.
void CheckSvg(std::string_view text);
