// The pictures of the game: read from the file that the build baked, put on the graphics card
// piece by piece as they are drawn, those of one screen side by side.
#include <future>
#include <set>
#include <thread>

#include <webp/decode.h>

#include "engine/assets.h"
#include "engine/draw/draw_frame.h"
#include "engine/draw/picture_file.h"
#include "engine/draw/screen.h"
#include "engine/draw/texture.h"
#include "engine/draw/texture_room.h"
#include "engine/draw/view.h"
#include "engine/log.h"

namespace {

long drawnFrames = 0;
int sweepIn = 0; // frames; 0: nothing is to be released

// In pixels. A larger sheet would take longer to make than a frame may.
constexpr int sheetSize = 1024, mostOnSheet = 640; // what is longer gets a texture of its own

bool FitsOnSheet(const auto& level) { return level.width <= mostOnSheet && level.height <= mostOnSheet; }

struct Picture : Sprite {
    picturefile::Entry entry{};
    struct OnCard {
        std::shared_ptr<Texture> texture;
        Piece piece;
        bool wanted = false;
        std::future<Pixels> coming;
        TextureRoom room; // while it is coming, for one that gets a texture of its own
        long shown = 0;   // the last frame that did
    } levels[picturefile::mostLevels];
    const Sprite* lights = nullptr;
};

struct PictureFile {
    std::filesystem::path path = BakedFolder() / "pictures";
    std::map<std::string, Picture, std::less<>> pictures; // others point to them

    PictureFile() { Open(); }

    void Open() {
        auto entries =
            picturefile::ReadEntries([&](size_t from, size_t count) { return GameFiles::Read(path, from, count); });
        if (entries.empty()) throw std::runtime_error(path.string() + " is damaged");
        for (auto& [name, picture] : pictures) picture.entry.levels = 0;
        for (auto& entry : entries) {
            auto& picture = pictures[entry.name];
            picture.entry = entry;
            picture.name = entry.name;
            picture.size = {entry.width, entry.height};
            picture.border = {entry.border, entry.border, entry.border, entry.border};
        }
        for (auto& [name, picture] : pictures) {
            auto found = pictures.find(name + picturefile::lightSuffix);
            picture.lights = found != pictures.end() && found->second.entry.levels ? &found->second : nullptr;
        }
    }

    static PictureFile& Instance() {
        static PictureFile instance;
        return instance;
    }

    // Ready for the card. Also called beside the game.
    Pixels Read(const Picture& picture, int index) const {
        auto& level = picture.entry.level[index];
        Pixels pixels{level.width, level.height, std::vector<uint32_t>(size_t(level.width) * level.height)};
        auto* data = reinterpret_cast<uint8_t*>(pixels.data.data());
        auto packed = GameFiles::Read(path, level.offset, level.bytes);
        if (!WebPDecodeRGBAInto(reinterpret_cast<uint8_t*>(packed.data()), packed.size(), data, pixels.data.size() * 4,
                                level.width * 4))
            throw std::runtime_error(path.string() + " is damaged");
        Texture::Prepare(pixels);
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

    int FilledHeight() const { return rows.empty() ? 0 : rows.back().y + rows.back().height; }

    std::optional<ivec2> Reserve(int width, int height) {
        for (auto& row : rows)
            if (height <= row.height && height * 4 > row.height * 3 && row.used + width <= sheetSize) {
                row.used += width;
                return ivec2(row.used - width, row.y);
            }
        int top = FilledHeight();
        if (top + height > sheetSize) return {};
        rows.push_back({top, height, width});
        return ivec2(0, top);
    }
};
std::vector<Sheet> sheets;
TextureRoom roomForSheet; // the next one

struct Wanted {
    Picture* picture;
    int index;
};
std::vector<Wanted> wanted;                         // the first few of them are being read beside the game
std::map<std::string, std::vector<Wanted>> shownBy; // what each scene showed when it was left
long lastCoarse = -1;                               // the last frame with something that had not come yet

void Want(Picture& picture, int index) {
    if (!std::exchange(picture.levels[index].wanted, true)) wanted.push_back({&picture, index});
}

std::chrono::duration<float> spentLoading{}; // of this frame
bool HasTimeForLoading() { return spentLoading.count() < Sprites::timeForLoading.value_or(1e9f); }

void Upload(Picture& picture, int index, const std::function<Pixels()>& read) {
    auto& entry = picture.entry;
    auto& level = entry.level[index];
    auto start = std::chrono::steady_clock::now();
    Pixels pixels;
    if (!Log::Guard("picture " + picture.name, [&] { pixels = read(); })) // the game goes on without it
        pixels = {level.width, level.height, std::vector<uint32_t>(size_t(level.width) * level.height)};
    auto& texture = picture.levels[index].texture;
    ivec2 corner(0), extent(pixels.width, pixels.height);
    if (!FitsOnSheet(level)) {
        picture.levels[index].room.Free();
        texture = std::make_shared<Texture>(pixels.width, pixels.height, Texture::Use::Still);
    } else {
        std::optional<ivec2> place;
        for (auto& sheet : sheets)
            if ((place = sheet.Reserve(pixels.width, pixels.height))) {
                texture = sheet.texture;
                break;
            }
        if (!place) {
            roomForSheet.Free();
            place = sheets.emplace_back().Reserve(pixels.width, pixels.height);
            texture = sheets.back().texture;
        }
        corner = *place;
        if (Sprites::timeForLoading && sheets.back().FilledHeight() > sheetSize / 2)
            roomForSheet.Prepare(sheetSize, sheetSize);
    }
    texture->UpdatePrepared(corner.x, corner.y, pixels);
    constexpr int padding = picturefile::padding;
    vec2 size(texture->width, texture->height), from = vec2(corner + padding) / size,
                                                to = vec2(corner + extent - padding) / size;
    picture.levels[index].piece = {
        texture.get(), {{from.x, to.y}, {to.x, from.y}}, {{entry.left, entry.bottom}, {entry.right, entry.top}}};
    spentLoading += std::chrono::steady_clock::now() - start;
}

void UploadNow(Picture& picture, int index) {
    Upload(picture, index, [&] { return PictureFile::Instance().Read(picture, index); });
}

// What can be shown until a picture has come: the finest that is there, or else the coarsest of all.
int Substitute(Picture& picture, int index) {
    auto& entry = picture.entry;
    auto isThere = [&](int i) { return picture.levels[i].texture != nullptr; };
    for (int finer = index; finer >= 0; finer--)
        if (isThere(finer)) return finer;
    for (int coarser = index + 1; coarser < entry.levels; coarser++)
        if (isThere(coarser)) return coarser;
    UploadNow(picture, entry.levels - 1);
    return entry.levels - 1;
}

} // namespace

const Sprite* Sprites::Find(std::string_view name) {
    auto& pictures = PictureFile::Instance().pictures;
    auto found = pictures.find(name);
    return found != pictures.end() && found->second.entry.levels ? &found->second : nullptr;
}

void Sprites::Release() {
    wanted.clear();
    lastCoarse = -1;
    for (auto& [name, picture] : PictureFile::Instance().pictures)
        for (auto& level : picture.levels) level = {}; // waits for what is just being read
    sheets.clear();
    roomForSheet.Free();
}

void Sprites::ReleaseUnused() { sweepIn = 30; }

static void Sweep() {
    std::set<Texture*> used;
    auto& pictures = PictureFile::Instance().pictures;
    for (auto& [name, picture] : pictures)
        for (auto& level : picture.levels)
            if (level.texture && level.shown == drawnFrames) used.insert(level.texture.get());
    for (auto& [name, picture] : pictures)
        for (auto& level : picture.levels)
            if (!used.contains(level.texture.get())) level.texture = nullptr;
    std::erase_if(sheets, [&](auto& sheet) { return !used.contains(sheet.texture.get()); });
}

bool ArePicturesComing() { return lastCoarse == drawnFrames; }

void RememberPictures(const std::string& scene) {
    auto& all = shownBy[scene];
    all.clear();
    for (auto& [name, picture] : PictureFile::Instance().pictures)
        for (int i = 0; i < picture.entry.levels; i++)
            if (picture.levels[i].texture && picture.levels[i].shown == drawnFrames) all.push_back({&picture, i});
}

void ExpectPictures(const std::string& scene, const std::string& backdrop) {
    if (!Sprites::timeForLoading) return;
    if (auto* found = Sprites::Find(backdrop)) found->At(Screen::PixelsPerUnit());
    for (auto [picture, index] : shownBy[scene])
        if (index < picture->entry.levels && !picture->levels[index].texture) Want(*picture, index);
}

static void StartReading() {
    static const size_t atOnce = std::clamp(std::thread::hardware_concurrency(), 3u, 8u) - 1; // one goes on playing
    for (size_t i = 0; i < std::min(atOnce, wanted.size()); i++) {
        auto wish = wanted[i];
        auto& onCard = wish.picture->levels[wish.index];
        if (onCard.coming.valid()) continue;
        auto read = [wish] { return PictureFile::Instance().Read(*wish.picture, wish.index); };
        onCard.coming = std::async(std::launch::async, read);
        auto& level = wish.picture->entry.level[wish.index];
        if (!FitsOnSheet(level)) onCard.room.Prepare(level.width, level.height);
    }
}

void Sprites::Step() {
    if (sweepIn && --sweepIn == 0) Sweep();
    drawnFrames++;
    spentLoading = {};
    if (!timeForLoading) return;
    // Whichever has come: a large one holds nobody up.
    for (size_t i = 0; i < wanted.size() && HasTimeForLoading();) {
        auto [picture, index] = wanted[i];
        auto& coming = picture->levels[index].coming;
        bool isRead = coming.valid() && coming.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
        if (!isRead || picture->levels[index].room.IsBeingPrepared()) {
            i++;
            continue;
        }
        wanted.erase(wanted.begin() + long(i));
        picture->levels[index].wanted = false;
        Log::Guard("picture " + picture->name,
                   [&, picture = picture, index = index] { Upload(*picture, index, [&] { return coming.get(); }); });
    }
    StartReading();
}

void Sprites::Reload() {
    Release();
    PictureFile::Instance().Open();
}

const Sprite* LightsOf(const Sprite& picture) { return static_cast<const Picture&>(picture).lights; }

Rect Sprite::Inner() const {
    auto& entry = static_cast<const Picture&>(*this).entry;
    return {{entry.left, entry.bottom}, {entry.right, entry.top}};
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
    // In pixels. Small ones are quicker to load than to wait for, others while the frame has time for them.
    constexpr int small = 128 * 128, middling = 430 * 430;
    auto& level = entry.level[index];
    if (!picture.levels[index].texture) {
        bool now =
            !picture.levels[index].wanted && level.width * level.height <= (HasTimeForLoading() ? middling : small);
        bool later = ScreenCover::Prepares() && !HasTimeForLoading();
        if (!Sprites::timeForLoading || (now && !later)) UploadNow(picture, index);
        else {
            lastCoarse = drawnFrames;
            if (!now) Want(picture, index);
            if (later) return {};
            index = Substitute(picture, index);
        }
    }
    picture.levels[index].shown = drawnFrames;
    return picture.levels[index].piece;
}
