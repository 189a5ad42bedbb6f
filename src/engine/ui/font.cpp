/*
 * Turns text into placed letters with HarfBuzz and letters into pictures with FreeType. Shape()
 * gives glyphs and advances as shares of the em, so one result serves all sizes; PictureOf() draws
 * a glyph at a given size and outline once and keeps it on a shared texture page. When the pages
 * run out, all pictures of all fonts are dropped together and the edition goes up, so whoever
 * keeps a picture has to compare Edition() and ask again.
 */
#include "engine/ui/font.h"

#include <unordered_map>

#include <ft2build.h>
#include <hb-ft.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H

#include "engine/assets.h"
#include "engine/draw/texture_room.h"

namespace {

constexpr int pageSize = 1024, mostPages = 8;
constexpr float dropOfOutline = 0.6f; // of its width
constexpr int weights[] = {500, 600, 700};

// Textures that fill up row by row.
struct Page {
    Texture texture{pageSize, pageSize, Texture::Use::Still};
    int x = 0, y = 0, rowHeight = 0;

    // Only finds the spot; the caller moves x and rowHeight on afterwards. At x = 1000 a width of
    // 40 would reach 1040, so a new row starts below the tallest picture of the last one. False
    // means that the page is full.
    bool Place(int width, int height) {
        if (x + width > pageSize) {
            x = 0;
            y += std::exchange(rowHeight, 0);
        }
        return y + height <= pageSize;
    }
};

struct Key {
    const Font* font;
    uint32_t glyph;
    int pixels, outline; // in sixty-fourths
    bool operator==(const Key&) const = default;
};
struct KeyHash {
    size_t operator()(const Key& key) const {
        return (size_t(key.glyph) * 31 + size_t(key.pixels)) * 0x9E3779B97F4A7C15u + size_t(key.outline) * 0xC2B2AE3Du +
               reinterpret_cast<size_t>(key.font);
    }
};

// Held by pointer, because pictures point at the textures and these mustn't move when the vector
// grows.
std::vector<std::unique_ptr<Page>> pages;
TextureRoom roomForPage; // the next one
std::unordered_map<Key, Font::Picture, KeyHash> pictures;
uint32_t edition = 1;

FT_Library Library() {
    // Started at first use and shared by all fonts.
    static FT_Library library = [] {
        FT_Library made;
        if (FT_Init_FreeType(&made)) throw std::runtime_error("the type library doesn't start");
        return made;
    }();
    return library;
}

// Coverage of one letter, growing as shapes are laid over each other.
struct Ink {
    int left = 0, top = 0, width = 0, height = 0; // top: of the first row, above the base line
    std::vector<uint8_t> cover;

    void Add(const FT_BitmapGlyph glyph) {
        auto& bitmap = glyph->bitmap;
        if (!bitmap.width || !bitmap.rows) return;
        Grow(glyph->left, glyph->top, int(bitmap.width), int(bitmap.rows));
        for (int y = 0; y < int(bitmap.rows); y++)
            for (int x = 0; x < int(bitmap.width); x++) {
                auto& pixel = cover[size_t((top - glyph->top + y) * width + glyph->left - left + x)];
                // The greater coverage wins, so overlapping shapes don't add up. Rows are stepped
                // by pitch, which may differ from the width.
                pixel = std::max(pixel, bitmap.buffer[y * bitmap.pitch + x]);
            }
    }

private:
    void Grow(int newLeft, int newTop, int newWidth, int newHeight) {
        if (cover.empty()) {
            left = newLeft, top = newTop, width = newWidth, height = newHeight;
            cover.assign(size_t(width * height), 0);
            return;
        }
        Ink wider;
        wider.left = std::min(left, newLeft);
        wider.top = std::max(top, newTop);
        wider.width = std::max(left + width, newLeft + newWidth) - wider.left;
        // top counts upwards, so the lower edge is top - height. A shape from 10 down to 0 joined
        // with one from 8 down to -4 gives 10 + 4 = 14 rows.
        wider.height = wider.top - std::min(top - height, newTop - newHeight);
        wider.cover.assign(size_t(wider.width * wider.height), 0);
        // Old rows move to their place in the larger box, and what is new around them stays 0.
        for (int y = 0; y < height; y++)
            std::copy_n(&cover[size_t(y * width)], width,
                        &wider.cover[size_t((wider.top - top + y) * wider.width + left - wider.left)]);
        *this = std::move(wider);
    }
};

Ink Render(FT_Face face, const Key& key) {
    // At 72 dots per inch a point is a pixel, so the sixty-fourths of the key can be passed as
    // they are.
    FT_Set_Char_Size(face, 0, key.pixels, 72, 72);
    Ink ink;
    if (FT_Load_Glyph(face, key.glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP)) return ink;
    FT_Glyph shape;
    if (FT_Get_Glyph(face->glyph, &shape)) return ink;
    if (key.outline) {
        FT_Stroker stroker;
        FT_Stroker_New(Library(), &stroker);
        FT_Stroker_Set(stroker, key.outline, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        // Takes the outer border, which makes the letter larger all around. The last argument
        // frees the old shape and leaves the new one in its place.
        FT_Glyph_StrokeBorder(&shape, stroker, false, true);
        FT_Stroker_Done(stroker);
    }
    // An outlined letter is drawn twice, in place and a little lower, which thickens its lower
    // edge. An outline of 2 pixels is 128, so the drop is 76 sixty-fourths, about 1.2 pixels.
    for (float drop : {0.f, float(key.outline) * dropOfOutline}) {
        FT_Glyph bitmap = shape;
        FT_Vector place{0, -FT_Pos(drop)};
        // The shape is kept for the second pass, so the bitmap is a glyph of its own and is freed
        // separately.
        if (!FT_Glyph_To_Bitmap(&bitmap, FT_RENDER_MODE_NORMAL, &place, false)) {
            ink.Add(reinterpret_cast<FT_BitmapGlyph>(bitmap));
            FT_Done_Glyph(bitmap);
        }
        if (!key.outline) break;
    }
    FT_Done_Glyph(shape);
    return ink;
}

Font::Picture Store(const Ink& ink) {
    if (ink.cover.empty()) return {};
    // A clear pixel all around, for when the picture is drawn between pixels.
    int width = ink.width + 2, height = ink.height + 2;
    if (width > pageSize || height > pageSize) return {};
    if (pages.empty() || !pages.back()->Place(width, height)) {
        // Empties pages and pictures, so nothing from before this line may be used after it.
        if (pages.size() == mostPages) Font::Release();
        roomForPage.Free();
        pages.push_back(std::make_unique<Page>());
        pages.back()->Place(width, height);
    }
    auto& page = *pages.back();
    // Gets room for the next page ready once this one is over half full, if there is time for
    // loading.
    if (Sprites::timeForLoading && page.y > pageSize / 2) roomForPage.Prepare(pageSize, pageSize);
    // The lower bytes are full in clear pixels too, so that blending at an edge doesn't darken it.
    // Coverage goes into the top byte.
    Pixels pixels{width, height, std::vector<uint32_t>(size_t(width) * size_t(height), 0x00FFFFFF)};
    for (int y = 0; y < ink.height; y++)
        for (int x = 0; x < ink.width; x++)
            pixels.At(x + 1, y + 1) |= uint32_t(ink.cover[size_t(y * ink.width + x)]) << 24;
    page.texture.Update(page.x, page.y, pixels);
    // Texture rows run down while the letter's y runs up, hence the lower edge with page.y +
    // height comes first. With an ink top of 10 and 12 rows, the picture reaches from 10 + 1 - 14
    // = -3 to 11 around the base line.
    Font::Picture picture{
        &page.texture,
        {vec2(page.x, page.y + height) / float(pageSize), vec2(page.x + width, page.y) / float(pageSize)},
        {vec2(ink.left - 1, ink.top + 1 - height), vec2(ink.left - 1 + width, ink.top + 1)}};
    page.x += width;
    page.rowHeight = std::max(page.rowHeight, height);
    return picture;
}

} // namespace

Font& Font::OfWeight(int weight) {
    static std::unique_ptr<Font> fonts[std::size(weights)];
    auto distance = [&](int each) { return std::abs(each - weight); };
    // Of two equally near weights the first wins: 550 gives 500.
    auto* nearest = std::min_element(std::begin(weights), std::end(weights),
                                     [&](int a, int b) { return distance(a) < distance(b); });
    auto& font = fonts[nearest - weights];
    if (!font) font.reset(new Font(*nearest));
    return *font;
}

Font::Font(int weight) {
    auto path = AssetFolder() / "fonts" / ("fredoka-" + std::to_string(weight) + ".ttf");
    auto bytes = GameFiles::Read(path);
    // FreeType reads from these bytes without copying them, so they must live as long as the face.
    file.assign(bytes.begin(), bytes.end());
    if (file.empty() || FT_New_Memory_Face(Library(), file.data(), FT_Long(file.size()), 0, &face))
        throw std::runtime_error(path.string() + ": no typeface");
    auto* letters = hb_ft_face_create_referenced(face);
    shaper = hb_font_create(letters);
    // Drops only this reference; the shaper holds its own.
    hb_face_destroy(letters);
    float em = float(face->units_per_EM);
    ascent = float(face->ascender) / em;
    // The typeface counts the descender as negative below the base line, here it becomes a
    // positive length.
    descent = -float(face->descender) / em;
    FT_Load_Char(face, 'H', FT_LOAD_NO_SCALE);
    capHeight = float(face->glyph->metrics.horiBearingY) / em;
}

Font::~Font() {
    hb_font_destroy(shaper);
    FT_Done_Face(face);
}

std::vector<Font::Letter> Font::Shape(std::string_view text) const {
    // One buffer for all calls, so shaping can't run on two threads at once.
    static auto* buffer = hb_buffer_create();
    hb_buffer_reset(buffer);
    hb_buffer_add_utf8(buffer, text.data(), int(text.size()), 0, int(text.size()));
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    // Fills in what is still unset, such as the script; the direction set above stays.
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(shaper, buffer, nullptr, 0);
    unsigned count;
    auto* infos = hb_buffer_get_glyph_infos(buffer, &count);
    auto* places = hb_buffer_get_glyph_positions(buffer, &count);
    float em = float(face->units_per_EM);
    std::vector<Letter> letters(count);
    // The typeface pushes a V or a Y so far into the gap before it that two words seem to be one.
    auto isGap = [&](unsigned i) { return i < count && text[infos[i].cluster] == ' '; };
    for (unsigned i = 0; i < count; i++) {
        bool isBesideGap = isGap(i) || isGap(i + 1);
        // The gap and the letter before it take their plain advance, without kerning. cluster is a
        // byte position in the text, so it finds the blank.
        auto advance = isBesideGap ? hb_font_get_glyph_h_advance(shaper, infos[i].codepoint) : places[i].x_advance;
        letters[i] = {infos[i].codepoint, infos[i].cluster, vec2(places[i].x_offset, places[i].y_offset) / em,
                      float(advance) / em};
    }
    return letters;
}

const std::vector<Font::Letter>& Font::ShapeWord(std::string_view word) {
    constexpr size_t mostWords = 4096;
    static std::string key; // so that a known word needs no memory
    key = word;
    if (auto known = words.find(key); known != words.end()) return known->second;
    // Forgets all words at once when full, so a returned reference holds only until a later call
    // for a new word.
    if (words.size() == mostWords) words.clear();
    return words[key] = Shape(word);
}

const Font::Picture& Font::PictureOf(uint32_t glyph, float pixels, float outline) {
    // Rounds to sixty-fourths, so 24.5 pixels become 1568 and nearly equal sizes share a picture.
    Key key{this, glyph, int(pixels * 64 + 0.5f), int(outline * 64 + 0.5f)};
    auto known = pictures.find(key);
    if (known != pictures.end()) return known->second;
    // Stored before it is entered, since Store() may call Release() and clear the map. Empty
    // pictures are entered too, so a blank isn't rendered again each time.
    auto picture = Store(Render(face, key));
    return pictures.insert_or_assign(key, picture).first->second;
}

uint32_t Font::Edition() { return edition; }

void Font::Release() {
    // Pictures point into the pages, so both go together, and the new number tells holders that
    // theirs are void.
    edition++;
    pictures.clear();
    pages.clear();
    roomForPage.Free();
}
