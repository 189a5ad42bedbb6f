// The pictures of the game: read from the file that the build baked, put on the graphics card
// piece by piece as they are drawn, those of one screen side by side.
#include <lz4.h>

#include <cstring>
#include <fstream>

#include "engine/assets.h"
#include "engine/draw/picture_file.h"
#include "engine/draw/texture.h"
#include "engine/log.h"

namespace {

constexpr int sheetSize = 2048, mostOnSheet = 640; // pixels; what is longer gets a texture of its own

struct Picture : Sprite {
    picturefile::Entry entry{};
    std::shared_ptr<Texture> textures[picturefile::mostLevels];
    Piece pieces[picturefile::mostLevels];
};

struct PictureFile {
    std::ifstream file;
    std::map<std::string, Picture, std::less<>> pictures; // others point to them

    PictureFile() { Open(); }

    void Open() {
        for (auto& [name, picture] : pictures) picture.entry.levels = 0;
        auto path = BakedFolder() / "pictures";
        file = std::ifstream(path, std::ios::binary);
        picturefile::Header header, expected;
        file.read(reinterpret_cast<char*>(&header), sizeof header);
        if (!file || std::memcmp(header.mark, expected.mark, sizeof header.mark) != 0)
            return Log::Error("no pictures in " + path.string());
        for (uint32_t i = 0; i < header.count; i++) {
            picturefile::Entry entry;
            file.read(reinterpret_cast<char*>(&entry), sizeof entry);
            auto& picture = pictures[entry.name];
            picture.entry = entry;
            picture.name = entry.name;
            picture.size = {entry.width, entry.height};
            picture.border = {entry.border, entry.border, entry.border, entry.border};
        }
    }

    static PictureFile& Instance() {
        static PictureFile instance;
        return instance;
    }

    Pixels Read(const picturefile::Level& level) {
        std::vector<char> packed(level.bytes);
        file.seekg(level.offset);
        file.read(packed.data(), level.bytes);
        Pixels pixels{level.width, level.height, std::vector<uint32_t>(size_t(level.width) * level.height)};
        int bytes = int(pixels.data.size() * 4);
        if (!file || LZ4_decompress_safe(packed.data(), reinterpret_cast<char*>(pixels.data.data()), int(level.bytes),
                                         bytes) != bytes)
            throw std::runtime_error("the file of pictures is damaged");
        return pixels;
    }
};

// A texture that many pictures share, filled in rows of about equal height.
struct Sheet {
    struct Row {
        int y, height, used;
    };
    std::shared_ptr<Texture> texture = std::make_shared<Texture>(sheetSize, sheetSize, Texture::Use::Still);
    std::vector<Row> rows;

    std::optional<ivec2> Reserve(int width, int height) {
        for (auto& row : rows)
            if (height <= row.height && height * 4 > row.height * 3 && row.used + width <= sheetSize) {
                row.used += width;
                return ivec2(row.used - width, row.y);
            }
        int top = rows.empty() ? 0 : rows.back().y + rows.back().height;
        if (top + height > sheetSize) return {};
        rows.push_back({top, height, width});
        return ivec2(0, top);
    }
};
std::vector<Sheet> sheets;

void Upload(Picture& picture, int index) {
    auto& entry = picture.entry;
    auto& level = entry.level[index];
    auto pixels = PictureFile::Instance().Read(level);
    auto& texture = picture.textures[index];
    ivec2 corner(0);
    if (std::max(level.width, level.height) > mostOnSheet) texture = std::make_shared<Texture>(pixels);
    else {
        std::optional<ivec2> place;
        for (auto& sheet : sheets)
            if ((place = sheet.Reserve(level.width, level.height))) {
                texture = sheet.texture;
                break;
            }
        if (!place) {
            place = sheets.emplace_back().Reserve(level.width, level.height);
            texture = sheets.back().texture;
        }
        corner = *place;
        texture->Update(corner.x, corner.y, pixels);
    }
    constexpr int padding = picturefile::padding;
    vec2 size(texture->width, texture->height), from = vec2(corner + padding) / size,
                                                to = vec2(corner + ivec2(level.width, level.height) - padding) / size;
    picture.pieces[index] = {
        texture.get(), {{from.x, to.y}, {to.x, from.y}}, {{entry.left, entry.bottom}, {entry.right, entry.top}}};
}

} // namespace

const Sprite* Sprites::Find(std::string_view name) {
    auto& pictures = PictureFile::Instance().pictures;
    auto found = pictures.find(name);
    return found != pictures.end() && found->second.entry.levels ? &found->second : nullptr;
}

void Sprites::Release() {
    for (auto& [name, picture] : PictureFile::Instance().pictures)
        for (auto& texture : picture.textures) texture = nullptr;
    sheets.clear();
}

void Sprites::Reload() {
    Release();
    PictureFile::Instance().Open();
}

Sprite::Piece Sprite::At(float scale) const {
    // All sprites that there are belong to the file; only their place on the card changes.
    auto& picture = const_cast<Picture&>(static_cast<const Picture&>(*this));
    auto& entry = picture.entry;
    if (!entry.levels) return {}; // gone since the last Reload
    float fineness = float(entry.level[0].width - 2 * picturefile::padding) / ((entry.right - entry.left) * size.x);
    int index = 0;
    // Smoothing hides a picture that is a little too coarse, not one that is more than twice too fine.
    while (index + 1 < entry.levels && fineness * 0.5f >= scale * 0.85f) index++, fineness *= 0.5f;
    if (!picture.textures[index]) Upload(picture, index);
    return picture.pieces[index];
}
