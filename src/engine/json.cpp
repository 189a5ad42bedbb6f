/*
 * Holds the one compiled copy of the JSON lexer and parser for both inputs.
 */
#include "engine/json.h"

namespace nlohmann {
namespace detail {
template class lexer<ordered_json, CharacterInput>;
template class lexer<ordered_json, TextInput>;
template class parser<ordered_json, CharacterInput>;
template class parser<ordered_json, TextInput>;
} // namespace detail
} // namespace nlohmann
