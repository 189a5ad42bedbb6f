// The file that the build bakes all pictures into: a Header, its entries sorted by name, then
// the pixels that they point to.
#pragma once

#include <cstdint>

namespace picturefile {

constexpr int mostLevels = 6;
constexpr int padding = 1; // pixels around each picture that repeat its edge, so that filtering finds no neighbour

// RGBA pixels, compressed with LZ4.
struct Level {
    uint32_t offset, bytes; // in the file
    uint16_t width, height; // with the padding
};

struct Entry {
    char name[64];
    uint64_t source;                // changes with what the picture was made from
    float width, height, border;    // in interface units
    float left, bottom, right, top; // the part that has pixels, as shares of the whole
    int32_t levels;
    Level level[mostLevels]; // each half as fine as the one before
};

// Count the mark up when pictures are baked in another way: then all are made anew.
struct Header {
    char mark[8] = {'G', 'e', 'l', 'P', 'i', 'c', '0', '1'};
    uint32_t count = 0;
};

} // namespace picturefile
