// The game's heap: mimalloc, or the address sanitizer's allocator in a build with it.
#pragma once

#include <cstddef>

namespace Memory {

void Prepare();  // once, at the start
void GiveBack(); // to the system, when much more is held than used: takes a few milliseconds
size_t InUse();  // in bytes, of what the calling thread has allocated

} // namespace Memory
