// Adds markup to a description so that its numbers stand out.
#pragma once

#include <string>
#include <string_view>

// "+12 % damage" with its numbers bold and in a colour of the palette. Marks that are there already stay.
std::string MarkNumbers(std::string_view text, std::string_view color = "PaperNumber");
