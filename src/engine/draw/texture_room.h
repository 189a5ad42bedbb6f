// Memory that is got ready for a texture that will soon be made.
#pragma once

#include <future>
#include <memory>

// Where a program stands in for the graphics card, textures lie in the heap, and the first write to 4 MB that are new
// to the process can take most of a frame. So another thread writes to them first; freed just before the texture is
// made, they are what the texture gets. That holds up to 16 MB: mimalloc returns a larger block to the system at once.
class TextureRoom {
public:
    void Prepare(int width, int height); // does nothing while it holds memory
    bool IsBeingPrepared() const;
    void Free() { memory = {}; }

private:
    std::future<std::unique_ptr<char[]>> memory;
};
