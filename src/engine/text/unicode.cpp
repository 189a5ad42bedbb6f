#include "engine/text/unicode.h"

#include <unicode/locid.h>
#include <unicode/unistr.h>

namespace {

// Of the character that starts with this byte; none for the bytes that follow.
size_t UnitsOf(char byte) { return IsInsideCharacter(byte) ? 0 : uint8_t(byte) >= 0xF0 ? 2 : 1; }

icu::UnicodeString FromUtf8(std::string_view text) {
    return icu::UnicodeString::fromUTF8({text.data(), int32_t(text.size())});
}

} // namespace

size_t Utf16Length(std::string_view text) {
    size_t length = 0;
    for (char byte : text) length += UnitsOf(byte);
    return length;
}

std::string CutToUtf16Length(std::string_view text, size_t length) {
    size_t end = 0, units = 0;
    while (end < text.size() && (units += UnitsOf(text[end])) <= length) end++;
    return std::string(text.substr(0, end));
}

std::string Lower(std::string_view text) {
    std::string result;
    return FromUtf8(text).toLower(icu::Locale::getRoot()).toUTF8String(result);
}

std::string Upper(std::string_view text) {
    std::string result;
    return FromUtf8(text).toUpper(icu::Locale::getRoot()).toUTF8String(result);
}
