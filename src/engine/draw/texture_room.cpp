#include "engine/draw/texture_room.h"

#include <chrono>
#include <cstring>

void TextureRoom::Prepare(int width, int height) {
    if (memory.valid()) return;
    constexpr int rounding = 64; // that a driver may add to each side
    size_t bytes = size_t(width + rounding) * size_t(height + rounding) * 4;
    // Allocated here: each thread has a heap of its own.
    memory = std::async(std::launch::async, [bytes, block = std::unique_ptr<char[]>(new char[bytes])]() mutable {
        std::memset(block.get(), 0, bytes);
        return std::move(block);
    });
}

bool TextureRoom::IsBeingPrepared() const {
    return memory.valid() && memory.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
}
