// For those who want to know more of what authors have written than whether it can be read.
#pragma once

#include "engine/reflect.h"

namespace reflection {
// Asked about every record and component that was read from a data file; throws what is wrong with it. None in the
// game.
inline void (*inspect)(const TypeInfo& type, const void* record) = nullptr;
} // namespace reflection
