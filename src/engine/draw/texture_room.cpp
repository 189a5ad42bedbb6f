#include "engine/draw/texture_room.h"

#include <chrono>
#include <cstring>

void TextureRoom::Prepare(int width, int height) {
    if (memory.valid()) return;
    size_t bytes = size_t(width + 16) * size_t(height + 4) * 4; // drivers round the sides up
    // Allocated here: each thread has a heap of its own.
    memory = std::async(std::launch::async, [bytes, block = std::unique_ptr<char[]>(new char[bytes])]() mutable {
        std::memset(block.get(), 0, bytes);
        return std::move(block);
    });
}

bool TextureRoom::IsBeingPrepared() const {
    return memory.valid() && memory.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
}
