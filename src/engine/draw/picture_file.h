// The file that the build bakes all pictures into: a Header, its entries sorted by name, then
// the pixels that they point to.
#pragma once

#include <cstdint>
#include <cstring>
#include <string_view>
#include <vector>

namespace picturefile {

constexpr int mostLevels = 6;
constexpr int padding = 1; // pixels around each picture that repeat its edge, so that filtering finds no neighbour

// "enemy-Aphid:light" is what shines in "enemy-Aphid" by night.
constexpr const char* lightSuffix = ":light";
constexpr const char* dyeSuffix = ":dye"; // the parts of a picture that take a dye, without their colour

// RGBA pixels as a WebP picture.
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
    char mark[8] = {'G', 'e', 'l', 'P', 'i', 'c', '0', '2'};
    uint64_t bytes = 0; // of the whole file
    uint64_t count = 0;
    uint64_t digest = 0; // of the entries
};

inline uint64_t Digest(std::string_view bytes) {
    uint64_t digest = 14695981039346656037u;
    for (auto byte : bytes) digest = (digest ^ uint8_t(byte)) * 1099511628211u;
    return digest;
}

// None when the file is damaged or of another kind. read(from, count) answers bytes of it, fewer where it ends.
template <class Read> std::vector<Entry> ReadEntries(Read read) {
    Header header, expected;
    auto start = read(0, sizeof header);
    if (start.size() != sizeof header) return {};
    std::memcpy(&header, start.data(), sizeof header);
    bool isWhole = std::memcmp(header.mark, expected.mark, sizeof header.mark) == 0 &&
                   header.count <= header.bytes / sizeof(Entry) && read(header.bytes - 1, 2).size() == 1;
    if (!isWhole) return {};
    auto table = read(sizeof header, header.count * sizeof(Entry));
    if (Digest(table) != header.digest) return {};
    std::vector<Entry> entries(header.count);
    std::memcpy(entries.data(), table.data(), table.size());
    return entries;
}

} // namespace picturefile
