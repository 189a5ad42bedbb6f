// JSON values, for whoever looks into one; others get along with the name in reflect.h. What texts are read
// with is compiled once, in json.cpp: it is most of what the library would add to every file.
#pragma once

#include <nlohmann/json.hpp>

#include "engine/reflect.h"

namespace nlohmann {
namespace detail {
using CharacterInput = iterator_input_adapter<const char*>;
using TextInput = iterator_input_adapter<std::string::const_iterator>;
extern template class lexer<ordered_json, CharacterInput>;
extern template class lexer<ordered_json, TextInput>;
extern template class parser<ordered_json, CharacterInput>;
extern template class parser<ordered_json, TextInput>;
} // namespace detail
} // namespace nlohmann
