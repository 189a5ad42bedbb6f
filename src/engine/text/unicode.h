// Character boundaries and lengths of UTF-8 texts.
#pragma once

#include <string>
#include <string_view>

// Whether the byte is the second or a later one of its character.
inline bool IsInsideCharacter(char byte) { return (static_cast<unsigned char>(byte) & 0xC0) == 0x80; }

// Limits of names are counted in UTF-16 units, as services outside do: an emoji takes two.
size_t Utf16Length(std::string_view text);
std::string CutToUtf16Length(std::string_view text, size_t length); // never through a character

// Without characters that can't be seen and without blanks at its ends; of several blanks in a row one is left.
std::string VisibleText(std::string_view text);
