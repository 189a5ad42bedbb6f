// "12%", or "12 %" where people write it so.
#pragma once

#include <string>

std::string PercentText(float number, int maxDecimals = 2);
