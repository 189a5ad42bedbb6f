// Turns the drawings of a folder into one file of pixels that the game loads in no time:
//     bake_pictures assets/pictures OUT
// What the last run made is taken over where its source is still the same.
#include <SDL2/SDL_image.h>
#include <webp/encode.h>

#include <array>
#include <atomic>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <nlohmann/json.hpp>
#include <set>
#include <sstream>
#include <thread>

#include "engine/draw/picture_file.h"
#include "engine/math.h"
#include "svg_check.h"

namespace fs = std::filesystem;
using namespace picturefile;

// Bakes SVG drawings and icons into one file: a header, a table of entries, then compressed pixels
// in several sizes. Collect reads the drawings, applies the rules of pictures.json and gives each
// picture a digest of its source. TakeOver fills in the data of pictures whose digest is in the
// former file. Threads in main bake those that still have no data, each working on a picture of
// its own. Only when all have succeeded are the offsets set and the file written, so TakeOver must
// come before the threads and the offsets after them.
struct Image {
    int width = 0, height = 0;
    std::vector<uint32_t> pixels; // red in the lowest byte

    // The pixels start at 0, which is transparent. The sizes are widened before they are
    // multiplied, so a large picture doesn't overflow an int.
    Image(int width, int height) : width(width), height(height), pixels(size_t(width) * size_t(height)) {}
    // Doesn't check its range. Whoever may reach over the edge has to use Near, where column -1
    // gives column 0.
    uint32_t& At(int x, int y) { return pixels[size_t(y) * size_t(width) + size_t(x)]; }
    uint32_t Near(int x, int y) const { // the closest there is
        x = std::clamp(x, 0, width - 1), y = std::clamp(y, 0, height - 1);
        return pixels[size_t(y) * size_t(width) + size_t(x)];
    }
};

// Searched for as plain text with the leading space and both quotes, so a shape with a second
// class in the same attribute isn't found.
constexpr const char *lightMark = " class=\"light\"", *dyeMark = " class=\"dye\"";

// One picture on its way from the drawing to the file. A border or fineness of 0 means that no
// rule has set it yet, and empty data means that it still has to be baked.
struct Picture {
    std::string name, svg;
    float width = 0, height = 0, border = 0;
    float fineness = 0;                                         // pixels for one unit
    enum class Part { Whole, Lights, Dyed } part = Part::Whole; // what shines in it by night; what takes a dye
    Entry entry{};
    std::vector<std::string> data; // of each level
};

static std::string ReadFile(const fs::path& file) {
    // Binary, because TakeOver cuts the former file by byte offsets.
    std::ifstream in(file, std::ios::binary);
    if (!in) throw std::runtime_error("cannot read " + file.string());
    return {std::istreambuf_iterator<char>(in), {}};
}

// Colour of several pixels together; what can't be seen has no say in it.
static uint32_t Average(std::initializer_list<uint32_t> pixels) {
    uint32_t first = *pixels.begin();
    // Saves the work for plain surfaces, which come out exactly as they were.
    if (std::all_of(pixels.begin(), pixels.end(), [&](uint32_t pixel) { return pixel == first; })) return first;
    uint32_t alpha = 0, sum[3] = {};
    for (auto pixel : pixels) {
        // Colours are weighted by their alpha. One opaque red pixel among three transparent ones
        // gives alpha (255 + 2) / 4 = 64 and still a red of 255, where a plain average would
        // darken it to a quarter.
        alpha += pixel >> 24;
        for (int i = 0; i < 3; i++) sum[i] += (pixel >> 8 * i & 255) * (pixel >> 24);
    }
    // Nothing can be seen, and there is no weight to divide by.
    if (!alpha) return 0;
    uint32_t count = uint32_t(pixels.size()), result = (alpha + count / 2) / count << 24;
    for (int i = 0; i < 3; i++) result |= (sum[i] + alpha / 2) / alpha << 8 * i;
    return result;
}

static Image Half(const Image& image) {
    // An odd last column or row would be dropped. Bake avoids this by choosing sizes that can be
    // halved as often as there are levels.
    Image half(image.width / 2, image.height / 2);
    for (int y = 0; y < half.height; y++)
        for (int x = 0; x < half.width; x++)
            half.At(x, y) = Average({image.Near(2 * x, 2 * y), image.Near(2 * x + 1, 2 * y),
                                     image.Near(2 * x, 2 * y + 1), image.Near(2 * x + 1, 2 * y + 1)});
    return half;
}

static Image Rasterize(const std::string& drawing, int width, int height) {
    // The loader keeps proportions; the drawing is told its size instead.
    auto svg = drawing;
    // Takes the first width and the height after it, up to its closing quote; 9 is the length of
    // the searched text for the height. Whatever stands between the two is replaced with them.
    auto start = svg.find(" width=\""), end = svg.find('"', svg.find(" height=\"", start) + 9) + 1;
    svg.replace(start, end - start,
                " width=\"" + std::to_string(width) + "\" height=\"" + std::to_string(height) +
                    "\" preserveAspectRatio=\"none\"");
    // The memory isn't copied, so svg has to live until the picture is loaded.
    auto* text = SDL_RWFromConstMem(svg.data(), int(svg.size()));
    auto* surface = IMG_LoadSVG_RW(text);
    SDL_RWclose(text);
    if (!surface) throw std::runtime_error(SDL_GetError());
    // Puts red into the lowest byte on little-endian machines, as Image expects. Rows are then
    // copied one by one, because a surface may have a pitch wider than its pixels.
    auto* converted = SDL_ConvertSurfaceFormat(surface, SDL_PIXELFORMAT_ABGR8888, 0);
    Image image(converted->w, converted->h);
    for (int y = 0; y < image.height; y++)
        std::memcpy(&image.At(0, y), static_cast<char*>(converted->pixels) + y * converted->pitch,
                    size_t(image.width) * 4);
    // Both surfaces are freed before the size is checked, so the exception leaves nothing behind.
    SDL_FreeSurface(converted);
    SDL_FreeSurface(surface);
    if (image.width != width || image.height != height) throw std::runtime_error("has no size of its own");
    return image;
}

// White where a shape with this mark can be seen, black elsewhere.
static std::string MarkedOnly(const std::string& svg, const char* mark) {
    std::string result;
    // Changes the value of an attribute, and leaves a tag without it as it is.
    auto set = [](std::string& tag, const std::string& attribute, const char* color) {
        auto start = tag.find(attribute);
        if (start == tag.npos) return;
        start += attribute.size();
        tag.replace(start, tag.find('"', start) - start, color);
    };
    // Goes from one closing bracket to the next, so each piece is a tag with the text before it.
    // Unmarked shapes are kept in black instead of being removed, because they may lie over a
    // marked one and hide it.
    for (size_t at = 0, end; (end = svg.find('>', at)) != svg.npos; at = end + 1) {
        auto tag = svg.substr(at, end + 1 - at);
        // Blackens the hex colours in quotes first. A marked shape with fill "#fc0" and stroke
        // "#333" thus ends with "#fff" and "#000".
        for (size_t color = 0; (color = tag.find("\"#", color)) != tag.npos; color++)
            tag.replace(color + 1, tag.find('"', color + 1) - color - 1, "#000");
        // A shape without a fill shows only its stroke, so that is what has to become white.
        bool isLine = tag.find(" fill=\"none\"") != tag.npos;
        if (tag.find(mark) != tag.npos) set(tag, isLine ? " stroke=\"" : " fill=\"", "#fff");
        result += tag;
    }
    return result;
}

// Light spreads over what is around it.
static void Blur(std::vector<vec4>& pixels, int width, int height, int radius) {
    std::vector<vec4> line;
    auto pass = [&](int count, int length, int step, int next) {
        line.resize(size_t(length));
        for (int i = 0; i < count; i++) {
            auto at = [&](int k) -> vec4& { return pixels[size_t(i * next + k * step)]; };
            vec4 sum(0);
            for (int k = -radius; k < length; k++) {
                if (k + radius < length) sum += at(k + radius);
                if (k > radius) sum -= at(k - radius - 1);
                if (k >= 0) line[size_t(k)] = sum / float(2 * radius + 1);
            }
            // Written back only now, because the sum still needs the old values that it drops.
            for (int k = 0; k < length; k++) at(k) = line[size_t(k)];
        }
    };
    // Rows, then columns. Three rounds of a plain mean come close to a Gaussian blur.
    for (int i = 0; i < 3; i++) pass(height, width, 1, width), pass(width, height, width, 1);
}

// The lights of a drawing in their own colours, and a glow around them.
static Image RasterizeLights(const std::string& svg, int width, int height) {
    constexpr float reach = 0.025f, strength = 0.75f;
    auto image = Rasterize(svg, width, height), mask = Rasterize(MarkedOnly(svg, lightMark), width, height);
    std::vector<vec4> lit(image.pixels.size()), glow;
    for (size_t i = 0; i < lit.size(); i++) {
        auto pixel = image.pixels[i];
        // The mask is white on the lights, so any one of its colours would do; the lowest byte is
        // the easiest to take.
        float alpha = float(mask.pixels[i] & 255) / 255 * float(mask.pixels[i] >> 24) / 255;
        // Colours are multiplied by alpha, so that in the blur transparent pixels add nothing to
        // them. They are divided by it again at the end.
        lit[i] = vec4(vec3(pixel & 255, pixel >> 8 & 255, pixel >> 16 & 255) * alpha, alpha);
    }
    glow = lit;
    Blur(glow, width, height, int(float(width) * reach));
    for (size_t i = 0; i < lit.size(); i++) {
        // The glow gets only the room that the light itself leaves, so alpha can't exceed 1 and a
        // full light keeps its colour.
        vec4 color = lit[i] + glow[i] * strength * (1 - lit[i].a);
        // Rounds down: an alpha of 1 gives 31 * 8 = 248, the highest value there is. Below 8 it
        // becomes 0, and the loop that divides by alpha is skipped.
        auto alpha = uint32_t(color.a * 255 / 8) * 8; // in steps that nobody sees
        auto& pixel = image.pixels[i] = alpha << 24;
        for (int part = 0; alpha && part < 3; part++)
            pixel |= uint32_t(std::min(color[part] / color.a + 0.5f, 255.f)) << 8 * part;
    }
    return image;
}

// The shapes that take a dye, in greys. Their commonest tone is nearly white, so that a tint gives them its very
// colour, however dark or colourful they are drawn.
static Image RasterizeDyed(const std::string& svg, int width, int height) {
    constexpr float commonestGrey = 242, darkestBase = 150; // shades of a dark cloth don't become black
    auto image = Rasterize(svg, width, height), mask = Rasterize(MarkedOnly(svg, dyeMark), width, height);
    // The weights add up to 256, so the tone stays within 0 to 255 and can be an index into
    // counts.
    auto toneOf = [](uint32_t pixel) {
        return ((pixel & 255) * 77 + (pixel >> 8 & 255) * 150 + (pixel >> 16 & 255) * 29) >> 8;
    };
    auto alphaAt = [&](size_t i) { return (mask.pixels[i] & 255) * (mask.pixels[i] >> 24) / 255; };
    std::vector<int> counts(256);
    // Only pixels that belong to the dyed shapes by more than half have a say in the commonest
    // tone; smoothed edges would blur the result.
    for (size_t i = 0; i < image.pixels.size(); i++) counts[toneOf(image.pixels[i])] += alphaAt(i) > 127;
    auto commonest = float(std::ranges::max_element(counts) - counts.begin());
    for (size_t i = 0; i < image.pixels.size(); i++) {
        // The commonest tone gets a share of 1 and so 242. On a dark cloth of tone 60, a shade of
        // 30 gives 1 - 30 / 150 = 0.8 and a grey of 193; divided by 60 it would be only 121.
        float share = 1 + (float(toneOf(image.pixels[i])) - commonest) / std::max(commonest, darkestBase);
        // The multiplication copies the grey into all three colours.
        image.pixels[i] = alphaAt(i) << 24 | uint32_t(std::clamp(share * commonestGrey, 0.f, 255.f)) * 0x010101;
    }
    return image;
}

static bool AreAlike(uint32_t a, uint32_t b) {
    // A difference of up to 8 in each of the four channels counts as alike. Equal pixels are done
    // at once.
    for (int shift = 0; a != b && shift < 32; shift += 8)
        if (std::abs(int(a >> shift & 255) - int(b >> shift & 255)) > 8) return false;
    return true;
}

// The smoothed edges of shapes make up most of a drawing's data. Nobody sees it when they have 32 tones instead of
// 256, as long as surfaces keep their own.
static Image WithCoarseEdges(const Image& image) {
    // Neighbours are read from the untouched image, so a pixel that has been rounded doesn't
    // change how the next one is judged.
    Image coarse = image;
    for (int y = 0; y < image.height; y++)
        for (int x = 0; x < image.width; x++) {
            auto& pixel = coarse.At(x, y);
            int others = 0;
            for (auto near : {image.Near(x - 1, y), image.Near(x + 1, y), image.Near(x, y - 1), image.Near(x, y + 1)})
                others += !AreAlike(near, pixel);
            // Surfaces keep their tones, even beside one differing pixel. At the border Near
            // returns the pixel itself, which counts as alike.
            if (others < 2) continue;
            uint32_t rounded = 0;
            // Goes to the nearest of 32 steps and back: 100 becomes step 12 and then 99, while 0
            // and 255 stay what they are.
            for (int shift = 0; shift < 32; shift += 8)
                rounded |= (((pixel >> shift & 255) * 31 + 127) / 255 * 255 + 15) / 31 << shift;
            pixel = rounded;
        }
    return coarse;
}

static std::string Compress(const Image& image) {
    WebPConfig config;
    WebPConfigInit(&config);
    // Without loss, the quality below sets the effort of packing, not the look.
    config.lossless = 1;
    config.quality = 50, config.method = 1; // more effort takes far longer and gains 2 %
    WebPPicture picture;
    WebPPictureInit(&picture);
    // Lossless encoding works on ARGB pixels, so the import has to fill those.
    picture.use_argb = 1;
    picture.width = image.width, picture.height = image.height;
    WebPMemoryWriter writer;
    WebPMemoryWriterInit(&writer);
    picture.writer = WebPMemoryWrite;
    picture.custom_ptr = &writer;
    bool made =
        WebPPictureImportRGBA(&picture, reinterpret_cast<const uint8_t*>(image.pixels.data()), image.width * 4) &&
        WebPEncode(&config, &picture);
    std::string packed(reinterpret_cast<char*>(writer.mem), writer.size);
    WebPPictureFree(&picture);
    WebPMemoryWriterClear(&writer);
    // Checked only after everything is freed, so a failure leaks nothing.
    if (!made) throw std::runtime_error("cannot be compressed");
    return packed;
}

static std::string Pack(const Image& image, int left, int top, int width, int height, Level& level) {
    // The padding repeats the outermost pixels of the cut-out, since the clamps hold to its own
    // edges and not to those of the whole image.
    Image part(width + 2 * padding, height + 2 * padding);
    for (int y = 0; y < part.height; y++)
        for (int x = 0; x < part.width; x++)
            part.At(x, y) =
                image.Near(left + std::clamp(x - padding, 0, width - 1), top + std::clamp(y - padding, 0, height - 1));
    auto packed = Compress(WithCoarseEdges(part));
    // The offset stays 0 until main knows where the data will lie. Width and height include the
    // padding.
    level = {0, uint32_t(packed.size()), uint16_t(part.width), uint16_t(part.height)};
    return packed;
}

static void Bake(Picture& picture) {
    auto& entry = picture.entry;
    float pixels = std::max(picture.width, picture.height) * picture.fineness;
    // Each further level has half the size, and the smallest keeps at least 48 pixels on its
    // longer side if there is more than one. 200 pixels give log2(8.3), so 3 levels: 200, 100 and
    // 50.
    entry.levels = std::clamp(int(std::log2(pixels / 24)), 1, mostLevels);
    // All levels show exactly the same area.
    int step = 1 << (entry.levels - 1);
    // Rounds a length to a multiple of step, and to one step at least, so that it can be halved
    // for each level without a rest. With a step of 4, 103 pixels become 104.
    auto fit = [&](float length) {
        return std::max(1, int(std::lround(length * picture.fineness / float(step)))) * step;
    };
    int width = fit(picture.width), height = fit(picture.height);
    // Indexed by Part, so the functions must stand in the order of that enum.
    auto rasterize = std::array{Rasterize, RasterizeLights, RasterizeDyed}[size_t(picture.part)];
    // Drawn at twice the size and halved, which makes the edges smoother.
    auto image = Half(rasterize(picture.svg, width * 2, height * 2));

    // The bounds start inside out, so the first visible pixel sets all four. If right is still 0
    // afterwards, there was none.
    int left = width, right = 0, top = height, bottom = 0;
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++)
            if (image.At(x, y) >> 24) {
                left = std::min(left, x), right = std::max(right, x + 1);
                top = std::min(top, y), bottom = std::max(bottom, y + 1);
            }
    if (right == 0) throw std::runtime_error("is empty");
    // A picture with a border isn't cropped.
    if (picture.border != 0) left = top = 0, right = width, bottom = height;
    // Moves outwards to multiples of step, at least one pixel away. With a step of 4, a left of 13
    // becomes 12 and one of 12 becomes 8; a right of 12 becomes 16. This lets the shifts below cut
    // each level at whole pixels.
    left = (left - 1) & -step, top = (top - 1) & -step; // with a transparent rim, where there is one
    left = std::max(left, 0), top = std::max(top, 0);
    right = std::min((right + step) & -step, width), bottom = std::min((bottom + step) & -step, height);

    entry.left = float(left) / float(width), entry.right = float(right) / float(width);
    // Measured from the bottom, so the uppermost row is 1.
    entry.top = 1 - float(top) / float(height), entry.bottom = 1 - float(bottom) / float(height);
    for (int i = 0; i < entry.levels; i++) {
        // Each level is made from the one before, so the order can't be changed.
        if (i) image = Half(image);
        picture.data.push_back(
            Pack(image, left >> i, top >> i, (right - left) >> i, (bottom - top) >> i, entry.level[i]));
    }
}

static bool Fits(std::string_view pattern, std::string_view name) {
    auto star = pattern.find('*');
    if (star == std::string_view::npos) return pattern == name;
    auto end = pattern.substr(star + 1);
    // The length check keeps start and end from sharing letters: "ab*ba" doesn't fit "aba". The
    // star may stand for nothing, and a second one is an ordinary character.
    return name.size() + 1 >= pattern.size() && name.starts_with(pattern.substr(0, star)) && name.ends_with(end);
}

static std::string IconSvg(const std::string& body, bool sticker) {
    auto filled = [&](std::string_view color) {
        auto text = body;
        constexpr std::string_view any = "currentColor";
        // Ends because none of the colours contains the text that is searched for.
        for (size_t at; (at = text.find(any)) != text.npos;) text.replace(at, any.size(), color);
        return text;
    };
    // Width and height stand side by side here because Collect and Rasterize look for them in this
    // form.
    std::string start = R"(<svg xmlns="http://www.w3.org/2000/svg" width="512" height="512" viewBox=")";
    if (!sticker) return start + R"(0 0 512 512">)" + filled("#fff") + "</svg>";
    // The body is drawn twice: dark with a thick outline, then with the gradient on top. A stroke
    // of 44 reaches 22 beyond the shape, which fits into the 28 units added on each side of 512.
    return start +
           R"(-28 -28 568 568"><defs><linearGradient id="l" gradientUnits="userSpaceOnUse" x1="150" y1="0" x2="362" y2="512">
<stop offset="0" stop-color="#fff"/><stop offset=".5" stop-color="#fff"/><stop offset=".52" stop-color="#dcd6e4"/>
<stop offset="1" stop-color="#cbc4d6"/></linearGradient></defs>
<g fill="#2b1a40" stroke="#2b1a40" stroke-width="44" stroke-linejoin="round">)" +
           filled("#2b1a40") + "</g>" + filled("url(#l)") + "</svg>";
}

static std::vector<Picture> Collect(const fs::path& folder) {
    std::vector<Picture> pictures;
    for (auto& file : fs::directory_iterator(folder))
        if (file.path().extension() == ".svg") pictures.push_back({file.path().stem(), ReadFile(file)});
    auto icons = nlohmann::json::parse(ReadFile(folder / "icons.json"));
    for (auto& [name, body] : icons.items()) {
        pictures.push_back({"icon:" + name, IconSvg(body, false)});
        pictures.push_back({"sticker:" + name, IconSvg(body, true)});
    }

    // Keeps the order of the file, which matters below, and allows comments in it.
    auto rules = nlohmann::ordered_json::parse(ReadFile(folder / "pictures.json"), nullptr, true, true);
    std::set<std::string> unused;
    for (auto& [pattern, rule] : rules.items()) unused.insert(pattern);
    for (auto& picture : pictures) {
        auto length = [&](const char* key) {
            auto at = picture.svg.find(key);
            return at == std::string::npos ? 0.f : std::strtof(picture.svg.c_str() + at + std::strlen(key), nullptr);
        };
        picture.width = length(" width=\""), picture.height = length(" height=\"");
        for (auto& [pattern, rule] : rules.items()) {
            if (!Fits(pattern, picture.name)) continue;
            unused.erase(pattern);
            // The first fitting rule with a value wins, so special patterns have to stand before
            // general ones.
            if (picture.border == 0) picture.border = rule.value("border", 0.f);
            if (picture.fineness == 0) picture.fineness = rule.value("fineness", 0.f);
            // Keeps the proportions: 512 by 256 with a width of 100 becomes 100 by 50. The height
            // goes first because it needs the old width.
            if (float width = rule.value("width", 0.f); width > 0)
                picture.height *= width / picture.width, picture.width = width;
        }
    }
    // A pattern that fits nothing stops the run, so a misspelt name doesn't go unnoticed.
    if (!unused.empty()) throw std::runtime_error("pictures.json: no picture fits \"" + *unused.begin() + '"');

    // Collected apart, because growing the vector during the loop over it would invalidate the
    // loop's iterators.
    std::vector<Picture> parts;
    for (auto& picture : pictures) {
        auto add = [&](Picture::Part part, const char* suffix, float fineness) {
            auto& added = parts.emplace_back(picture);
            added.part = part;
            added.name += suffix;
            added.fineness *= fineness;
        };
        if (picture.svg.find(lightMark) != std::string::npos) add(Picture::Part::Lights, lightSuffix, 0.5f); // soft
        if (picture.svg.find(dyeMark) != std::string::npos) add(Picture::Part::Dyed, dyeSuffix, 1);
    }
    pictures.insert(pictures.end(), parts.begin(), parts.end());
    // The folder is listed in no fixed order; sorting makes the file the same from run to run.
    std::sort(pictures.begin(), pictures.end(), [](auto& a, auto& b) { return a.name < b.name; });
    for (auto& picture : pictures) {
        // One byte must remain for the terminating zero, since copy below doesn't write one.
        if (picture.name.size() >= sizeof(Entry::name))
            throw std::runtime_error(picture.name + ": the name is too long");
        auto& entry = picture.entry;
        picture.name.copy(entry.name, sizeof entry.name);
        entry.width = picture.width, entry.height = picture.height, entry.border = picture.border;
        auto source = picture.svg;
        // The rules are part of the digest, so a changed fineness or border makes the picture be
        // baked anew from the same drawing.
        for (float rule : {picture.fineness, picture.border}) source += ' ' + std::to_string(rule);
        // A part has the same drawing as its whole, and dyed ones the same fineness too. The
        // suffix keeps their digests apart.
        if (picture.part != Picture::Part::Whole) source += picture.name.substr(picture.name.rfind(':'));
        entry.source = Digest(source);
    }
    return pictures;
}

static void TakeOver(const fs::path& file, std::vector<Picture>& pictures) {
    auto former = ReadFile(file);
    auto entries = ReadEntries([&](size_t from, size_t count) {
        // Past the end it returns nothing instead of throwing, so a file that was cut short can
        // still be looked at.
        return from < former.size() ? std::string_view(former).substr(from, count) : std::string_view();
    });
    std::map<uint64_t, const Entry*> known;
    // Points into entries, which therefore must not change any more.
    for (auto& entry : entries) known[entry.source] = &entry;
    for (auto& picture : pictures) {
        auto found = known.find(picture.entry.source);
        if (found == known.end()) continue;
        // A copy, because pictures with the same source may share one former entry. The name is
        // set anew, so a renamed picture is taken over as well.
        auto entry = *found->second;
        std::memcpy(entry.name, picture.entry.name, sizeof entry.name);
        entry.width = picture.width, entry.height = picture.height;
        picture.entry = entry;
        // The offsets are still those of the former file here; main replaces them later.
        for (int i = 0; i < entry.levels; i++)
            picture.data.push_back(former.substr(entry.level[i].offset, entry.level[i].bytes));
    }
}

int main(int argumentCount, char** arguments) try {
    if (argumentCount != 3) throw std::runtime_error("usage: bake_pictures FOLDER OUT");
    fs::path out = arguments[2];
    auto pictures = Collect(arguments[1]);
    if (fs::exists(out)) TakeOver(out, pictures);

    // Hands each index to exactly one worker, so the pictures need no lock.
    std::atomic<size_t> next = 0;
    std::atomic<bool> failed = false;
    std::vector<std::thread> workers;
    for (unsigned count = std::max(1u, std::thread::hardware_concurrency()); count > 0; count--)
        workers.emplace_back([&] {
            // The try is the body of the loop: after an error the worker goes on with the next
            // picture, and one run reports them all.
            for (size_t i; (i = next++) < pictures.size();) try {
                    if (!pictures[i].data.empty()) continue;
                    CheckSvg(pictures[i].svg);
                    Bake(pictures[i]);
                } catch (const std::exception& error) {
                    // Joined into one string first, so that messages of several threads don't mix
                    // within a line.
                    std::cerr << pictures[i].name + ": " + error.what() + "\n";
                    failed = true;
                }
        });
    for (auto& worker : workers) worker.join();
    // Leaves before anything is written, so the former file stays.
    if (failed) return 1;

    Header header;
    header.count = pictures.size();
    // Pixel data begins right behind the header and the table. The loop below gives out offsets in
    // the same order in which the data is written at the end.
    uint64_t offset = sizeof header + pictures.size() * sizeof(Entry);
    std::string entries;
    for (auto& picture : pictures)
        for (int i = 0; i < picture.entry.levels; i++) {
            picture.entry.level[i].offset = uint32_t(offset);
            offset += picture.entry.level[i].bytes;
        }
    // Only now, since the entries are copied byte by byte and must already hold their offsets.
    for (auto& picture : pictures) entries.append(reinterpret_cast<char*>(&picture.entry), sizeof(Entry));
    header.bytes = offset;
    header.digest = Digest(entries);
    // Offsets have 32 bits. Any that were cut off above are caught by this check before the file
    // is opened.
    if (offset > UINT32_MAX) throw std::runtime_error("more pictures than one file can hold");
    // Written under another name and renamed when complete, so a run that breaks off doesn't spoil
    // the former file.
    auto unfinished = out;
    unfinished += ".new";
    std::ofstream file(unfinished, std::ios::binary);
    file.write(reinterpret_cast<char*>(&header), sizeof header);
    file.write(entries.data(), std::streamsize(entries.size()));
    for (auto& picture : pictures)
        for (auto& data : picture.data) file.write(data.data(), std::streamsize(data.size()));
    // Closed before the check, because some write errors show up only when the buffer is flushed.
    file.close();
    if (!file) throw std::runtime_error("cannot write " + unfinished.string());
    fs::rename(unfinished, out);
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
