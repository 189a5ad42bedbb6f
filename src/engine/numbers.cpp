/*
 * Writes and reads numbers without regard to the user's locale. The short forms pass through
 * Significant, which turns significant digits into a limit of decimals, then through NumberText
 * with maxDecimals, which trims the zeros that FixedText leaves.
 */
#include "engine/numbers.h"

#include <algorithm>
#include <charconv>
#include <sstream>

namespace {

// Whole parts are always shown in full: a purse of 12345678 is not rounded to 7 digits.
std::string Significant(double value, int digits) {
    // Digits before the point: 12.5 has 2, so 7 digits leave 5 decimals; 0.05 counts as -1 and
    // gets 8. Zero and infinity have no usable logarithm and count as 1.
    int whole = value == 0 || !std::isfinite(value) ? 1 : int(std::floor(std::log10(std::abs(value)))) + 1;
    return NumberText(value, std::clamp(digits - whole, 0, digits + 3));
}

} // namespace

std::string NumberText(float value) { return Significant(double(value), 7); }
std::string NumberText(double value) { return Significant(value, 15); }

std::string NumberText(double value, int maxDecimals) {
    auto text = FixedText(value, maxDecimals);
    // Without a point the zeros count: 100 must not become 1.
    if (text.find('.') == std::string::npos) return text;
    text.erase(text.find_last_not_of('0') + 1);
    if (text.back() == '.') text.pop_back();
    return text;
}

std::string FixedText(double value, int decimals) {
    char digits[400];
    auto end = std::to_chars(digits, std::end(digits), value, std::chars_format::fixed, decimals).ptr;
    std::string text(digits, end);
    if (text[0] == '-' && text.find_first_not_of("-0.") == std::string::npos) text.erase(0, 1);
    return text;
}

std::string PaddedNumber(int value, int digits) {
    auto text = std::to_string(std::abs(value));
    if (int(text.size()) < digits) text.insert(0, size_t(digits) - text.size(), '0');
    return value < 0 ? "-" + text : text;
}

std::optional<float> ParseNumber(std::string_view text) {
    constexpr auto blanks = " \t\r\n";
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    text = text.substr(0, text.find_last_not_of(blanks) + 1);
    // Keeps out words such as inf and nan.
    if (text.find_first_not_of("0123456789+-.eE") != text.npos) return std::nullopt;
    std::istringstream digits{std::string(text)}; // libc++ has no std::from_chars for floats
    digits.imbue(std::locale::classic());
    float value = 0;
    // Leftovers fail: 1.5.2 reads as 1.5 and stops before the end.
    if (!(digits >> value) || !digits.eof()) return std::nullopt;
    return value;
}
