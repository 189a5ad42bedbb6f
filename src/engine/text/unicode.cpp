/*
 * Counts and cuts UTF-8 in UTF-16 units straight from the bytes, since the first byte of a
 * character already tells its units, and filters out unseen characters by way of ICU.
 */
#include "engine/text/unicode.h"

#include <unicode/uchar.h>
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
    // Bytes inside a character add 0 units, so they follow their first byte and the cut falls
    // between characters: a letter and an emoji cut to 2 count 1, then 3, and only the letter
    // stays.
    size_t end = 0, units = 0;
    while (end < text.size() && (units += UnitsOf(text[end])) <= length) end++;
    return std::string(text.substr(0, end));
}

std::string VisibleText(std::string_view text) {
    constexpr UChar32 brailleBlank = 0x2800;
    auto all = FromUtf8(text);
    icu::UnicodeString visible;
    bool afterBlank = false;
    for (int32_t i = 0; i < all.length(); i = all.moveIndex32(i, 1)) {
        UChar32 character = all.char32At(i);
        // Comes before the control test, as tabs and line breaks are both. The blank waits for the
        // next visible character, so one at the end is never written.
        if (u_isUWhiteSpace(character) || character == brailleBlank) afterBlank = true;
        else if (!u_iscntrl(character) && !u_hasBinaryProperty(character, UCHAR_DEFAULT_IGNORABLE_CODE_POINT)) {
            if (afterBlank && !visible.isEmpty()) visible.append(u' ');
            afterBlank = false;
            visible.append(character);
        }
    }
    std::string result;
    return visible.toUTF8String(result);
}
