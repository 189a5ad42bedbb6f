#include "engine/memory.h"

#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <mutex>
#include <new>
#include <utility>

#include <sys/mman.h>
#include <unistd.h>
#ifdef __GLIBC__
#include <malloc.h>
#endif

// The address sanitizer wants to see each object by itself.
#ifndef GELMARK_SANITIZE

namespace {

constexpr size_t step = 16, largest = 512, kinds = largest / step + 1;
constexpr size_t pageSize = 64 << 10, room = 256 << 20; // reserved; it costs nothing before it is used

struct Block {
    Block* next;
};

// The main thread. Aligned as what follows it in the program: else mold 1.10 may protect a page that isn't there, and
// the system refuses to start the game.
alignas(void*) thread_local bool ownsBlocks = false;
char *start = nullptr, *unused = nullptr;
uint8_t kindOfPage[room / pageSize];
Block* freeBlocks[kinds];
char *fresh[kinds], *freshEnd[kinds]; // never used, of the newest page
size_t bytesInUse = 0;

// What other threads have let go of, until the main thread comes for it.
std::mutex returning;
Block* returned = nullptr;

size_t KindOf(const void* block) { return kindOfPage[size_t(static_cast<const char*>(block) - start) / pageSize]; }
bool IsOurs(const void* block) { return start && uintptr_t(block) - uintptr_t(start) < room; }

void Release(void* block) {
    size_t kind = KindOf(block);
    bytesInUse -= kind * step;
    freeBlocks[kind] = new (block) Block{freeBlocks[kind]};
}

void TakeReturned() {
    std::unique_lock lock(returning);
    auto* block = std::exchange(returned, nullptr);
    lock.unlock();
    while (block) Release(std::exchange(block, block->next));
}

void* TakeFresh(size_t kind) {
    if (fresh[kind] == freshEnd[kind]) {
        TakeReturned();
        if (auto* block = freeBlocks[kind]) {
            freeBlocks[kind] = block->next;
            return block;
        }
        if (unused == start + room) return nullptr;
        kindOfPage[size_t(unused - start) / pageSize] = uint8_t(kind);
        fresh[kind] = unused;
        freshEnd[kind] = unused + pageSize / (kind * step) * (kind * step);
        unused += pageSize;
    }
    return std::exchange(fresh[kind], fresh[kind] + kind * step);
}

} // namespace

void* operator new(size_t size) {
    if (size <= largest && ownsBlocks) {
        size_t kind = size ? (size + step - 1) / step : 1;
        void* block = freeBlocks[kind];
        if (block) freeBlocks[kind] = freeBlocks[kind]->next;
        else block = TakeFresh(kind);
        if (block) {
            bytesInUse += kind * step;
            return block;
        }
    }
    for (;;) {
        if (void* block = std::malloc(size ? size : 1)) return block;
        auto handler = std::get_new_handler();
        if (!handler) throw std::bad_alloc();
        handler();
    }
}

void operator delete(void* block) noexcept {
    if (!IsOurs(block)) return std::free(block);
    if (ownsBlocks) return Release(block);
    std::lock_guard lock(returning);
    returned = new (block) Block{returned};
}
void operator delete(void* block, size_t) noexcept { operator delete(block); }

static void PrepareBlocks() {
    if (start) return;
    void* reserved = mmap(nullptr, room, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
    if (reserved == MAP_FAILED) return; // then all of it comes from the system
    start = unused = static_cast<char*>(reserved);
    ownsBlocks = true;
}
static size_t BytesInBlocks() { return bytesInUse; }

#else
static void PrepareBlocks() {}
static size_t BytesInBlocks() { return 0; }
#endif

// A system that hands out memory page by page makes a frame long when it is long already: when pictures
// are loaded. So the heap starts large, in large pages, and keeps what it has for a while.
void Memory::Prepare() {
    PrepareBlocks();
#ifdef __GLIBC__
    constexpr size_t block = 16 << 20, count = 32, page = 2 << 20;
    mallopt(M_ARENA_MAX, 1);
    mallopt(M_MMAP_THRESHOLD, 2 * block);
    mallopt(M_TRIM_THRESHOLD, 2 * block * count);
    void* blocks[count];
    for (auto& each : blocks) each = std::malloc(block);
    for (auto* each : blocks) {
        auto from = (uintptr_t(each) + page - 1) & -page;
        madvise(reinterpret_cast<void*>(from), uintptr_t(each) + block - from, MADV_HUGEPAGE);
    }
    for (auto* each : blocks) std::free(each);
#endif
}

size_t Memory::InUse() {
    size_t bytes = BytesInBlocks();
#ifdef __GLIBC__
    auto system = mallinfo2();
    bytes += system.uordblks + system.hblkhd;
#endif
    return bytes;
}

void Memory::GiveBack() {
#ifdef __GLIBC__
    constexpr size_t spare = 40 << 20;
    size_t resident = 0, shared = 0; // in pages
    if (auto* file = std::fopen("/proc/self/statm", "r")) {
        if (std::fscanf(file, "%*s %zu %zu", &resident, &shared) != 2) resident = shared;
        std::fclose(file);
    }
    if ((resident - shared) * size_t(sysconf(_SC_PAGESIZE)) > InUse() + spare) malloc_trim(0);
#endif
}
