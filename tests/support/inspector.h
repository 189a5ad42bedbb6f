// Finds what can be read and still leads nowhere: texts that nobody wrote, names of nothing, shares of more than there
// is. For everything that authors write, by the types and names of its fields.
#pragma once

#include "engine/inspection.h"

void Inspect(const TypeInfo& type, const void* record); // throws what is wrong with it
