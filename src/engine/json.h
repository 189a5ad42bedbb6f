// The Json type in full, for code that reads or builds JSON values; reflect.h only declares it. The parser is
// instantiated once, in json.cpp, to keep compile times down.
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
