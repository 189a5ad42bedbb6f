// Numbers as the game rounds, shows and reads them, the same on every machine.
#pragma once

#include <cmath>
#include <concepts>
#include <optional>
#include <string>
#include <string_view>

// To the nearest whole number, halves to the even one: 2.5 gives 2, 3.5 gives 4.
inline int Round(float value) { return int(std::nearbyint(value)); }
inline int Round(double value) { return int(std::nearbyint(value)); }

// As short as 7 (double: 15) significant digits allow: "12", "12.5", "0.3".
std::string NumberText(float value);
std::string NumberText(double value);
template <std::integral T> std::string NumberText(T value) { return std::to_string(value); }

// With at most (or exactly) so many decimals, never "-0": "3", "0.75".
std::string NumberText(double value, int maxDecimals);
std::string FixedText(double value, int decimals);

std::string PaddedNumber(int value, int digits); // "05"

// The whole text as a number, blanks around it allowed; an exponent too.
std::optional<float> ParseNumber(std::string_view text);
