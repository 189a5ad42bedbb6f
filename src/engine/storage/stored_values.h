// The types of the values in the SaveFile.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <variant>

using StoredValue = std::variant<int, float, std::string>;
using StoredValues = std::map<std::pair<std::string, std::string>, std::optional<StoredValue>>; // by section and key
