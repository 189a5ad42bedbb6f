// Keys in lower and upper case. Only plain letters change: words for players are written as they shall be read.
#pragma once

#include <algorithm>
#include <string>

inline std::string LowerCase(std::string text) {
    std::ranges::transform(text, text.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; });
    return text;
}
inline std::string UpperCase(std::string text) {
    std::ranges::transform(text, text.begin(), [](char c) { return c >= 'a' && c <= 'z' ? char(c - 32) : c; });
    return text;
}
