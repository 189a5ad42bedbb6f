// The game's memory: small objects of the main thread have a place of their own, where they come and go quickly.
#pragma once

#include <cstddef>

namespace Memory {

void Prepare();  // by the main thread, before there is much
void GiveBack(); // to the system, when much more is held than used: takes a few milliseconds
size_t InUse();  // in bytes

} // namespace Memory
