// A price on paper, beside what there is to pay it: "420/80", green where it is enough, red where it isn't.
#pragma once

#include <string>

class Purse;
struct Price;

std::string HaveAndNeed(const Price& price, const Purse& purse);
