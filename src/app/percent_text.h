// "12%", or "12 %" where people write it so.
#pragma once

#include "engine/text/texts.h"

std::string PercentText(float number, int maxDecimals = 2);
LocalizedText LocalizedPercent(float number, int maxDecimals = 2); // for what stays on the screen
