#include "engine/memory.h"

#ifdef GELMARK_SANITIZE // the address sanitizer is the allocator then

#include <sanitizer/allocator_interface.h>

void Memory::Prepare() {}
void Memory::GiveBack() {}
size_t Memory::InUse() { return __sanitizer_get_current_allocated_bytes(); }

#else

#include <fstream>

#include <mimalloc.h>
#include <unistd.h>

// By itself mimalloc returns free pages after 25 ms, and each frame would have to ask the system for them again.
void Memory::Prepare() {
    constexpr long milliseconds = 10'000;
    mi_option_set(mi_option_decommit_delay, milliseconds);
    mi_option_set(mi_option_segment_decommit_delay, milliseconds);
}

void Memory::GiveBack() {
    constexpr size_t spare = 40 << 20;
    size_t all = 0, resident = 0, shared = 0; // in pages
    std::ifstream("/proc/self/statm") >> all >> resident >> shared;
    if ((resident - shared) * size_t(sysconf(_SC_PAGESIZE)) > InUse() + spare) mi_collect(true);
}

size_t Memory::InUse() {
    mi_collect(false); // what other threads have freed counts until it is collected
    size_t bytes = 0;
    auto add = [](const mi_heap_t*, const mi_heap_area_t* area, void*, size_t blockSize, void* sum) {
        *static_cast<size_t*>(sum) += area->used * blockSize;
        return true;
    };
    mi_heap_visit_blocks(mi_heap_get_backing(), false, add, &bytes);
    return bytes;
}

#endif
