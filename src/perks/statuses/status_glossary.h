// What the statuses mean that a text names.
#pragma once

#include <string>

// A line for each, in the order of the text: "Poison: Hurts every turn, each time 1 less." Empty when there is none.
std::string ExplainStatuses(const std::string& text);
