/*
 * Puts a formatted number into the translated percent pattern; the string form resolves that same
 * text.
 */
#include "app/percent_text.h"

std::string PercentText(float number, int maxDecimals) { return LocalizedPercent(number, maxDecimals).Text(); }
LocalizedText LocalizedPercent(float number, int maxDecimals) {
    return {"Popups", "percent", {NumberText(double(number), maxDecimals)}};
}
