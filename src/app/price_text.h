// Texts for a Price: what one has beside what it costs, and what is missing.
#pragma once

#include "engine/text/texts.h"

class Purse;
class ResourceDefinition;
struct Price;

// On paper, beside what there is to pay it: "420/80", green where it is enough, red where it isn't.
std::string HaveAndNeed(const Price& price, const Purse& purse);
LocalizedText WhatIsShort(const Price& price, const Purse& purse); // and how one gets it; none for who can pay
LocalizedText WhereFrom(const ResourceDefinition& resource);
