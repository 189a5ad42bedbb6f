#include "app/percent_text.h"

#include "engine/text/texts.h"

std::string PercentText(float number, int maxDecimals) {
    return Texts::Get("Popups", "percent", {NumberText(double(number), maxDecimals)});
}
