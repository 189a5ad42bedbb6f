/*
 * Turns a string into placed letters and triangles, through a chain of results stored in Work.
 * Drawing calls Arrange, which calls Read, and then MakeTriangles; each stage compares a key with
 * its inputs, and new text voids the lines as new lines void the triangles. The measuring methods
 * enter the same chain, so they can be asked before anything was drawn. Lengths from RichText are
 * for type of size 1 and are multiplied by the chosen size. The triangles stay in the label's own
 * units, and DrawGraphic moves them to the screen each time.
 */
#include "engine/ui/label.h"

#include "engine/ui/rich_text.h"

REFLECTION_TYPE(Label, Graphic, text, size, weight, align, anchor, lineHeight, outline, outlineColor, wrap, autoSize,
                minSize, ellipsis, richText)

namespace {

constexpr float leastReadable = 28; // no type is smaller
constexpr float mostPixels = 200;   // of a letter's picture; larger ones are enlarged
constexpr float iconSize = 1.05f;   // of the size of the type
constexpr std::string_view ellipsisText = "…";

using Letter = RichText::Letter;

struct PlacedLine : RichText::Line {
    vec2 start{0};    // of the base line, local
    bool cut = false; // ends in "..."
};

// Letters that share a page of the typeface, four vertices each.
struct Sheet {
    const Texture* page;
    std::vector<Vertex> vertices;
};

// Indices for that many quads, four vertices each. The list only grows and all labels share it; a
// later call that enlarges it can move it, so the pointer is for use at once. With 12 indices
// there, the next quad starts at vertex 8.
const int* QuadIndices(size_t quads) {
    static std::vector<int> indices;
    for (int first = int(indices.size() / 6) * 4; indices.size() < quads * 6; first += 4)
        for (int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(first + corner);
    return indices.data();
}

// While a label grows or shrinks it uses the letters of its full size, or those of the next power
// of two, lest every frame needed new ones.
float RoughScale(float scale) {
    constexpr float mostEnlarged = 1.25f;
    // Rounds up to a power of two, but lets letters be enlarged by a quarter first: 1.25 gives 1,
    // 1.3 gives 2, and anything below 1 gives 1.
    return std::exp2(std::ceil(std::log2(std::max(scale, 1.f) / mostEnlarged)));
}

} // namespace

// Three steps, each done again only when what it rests on has changed: read the text, arrange
// it in lines, make triangles of it.
struct Label::Work {
    struct TextKey {
        std::string text;
        int weight;
        bool richText;
        bool operator==(const TextKey&) const = default;
    };
    std::optional<TextKey> textKey;
    std::optional<RichText> text;
    float width = 0; // for type of size 1, without breaking lines

    struct LinesKey {
        vec2 corner, room;
        float size, minSize, lineHeight;
        TextAlign align;
        TextAnchor anchor;
        bool wrap, autoSize, ellipsis;
        bool operator==(const LinesKey&) const = default;
    };
    std::optional<LinesKey> linesKey;
    std::vector<PlacedLine> lines;
    float size = 0;

    struct MeshKey {
        float pixels; // to a unit of the label
        float outline;
        Color color, outlineColor;
        uint32_t edition;
        bool operator==(const MeshKey&) const = default;
    };
    std::optional<MeshKey> meshKey;
    std::vector<Sheet> sheets;

    mat4 matrix{0}; // in the last frame
    float scale = 0;
};

Label::Label() : work(std::make_unique<Work>()) {}
Label::~Label() = default;

Label::Work& Label::Read() const {
    auto& key = work->textKey;
    if (key && key->text == text && key->weight == weight && key->richText == richText) return *work;
    key = {text, weight, richText};
    work->text.emplace(text, weight, richText);
    work->width = 0;
    for (auto& line : work->text->Break(INFINITY)) work->width = std::max(work->width, line.width);
    work->linesKey.reset();
    return *work;
}

// The largest type that fits: with its lines unbroken if it can be, else broken. Only even sizes, lest every label
// needed letters of its own.
float Label::FittingSize(vec2 room) const {
    if (!autoSize || room.x <= 0) return size;
    // Size 38 may shrink to 30.4, size 30 to 28, and size 20 not at all. It is never above size,
    // which the clamp below needs.
    float least = std::min(size, minSize > 0 ? minSize : std::max(leastReadable, size * 0.8f));
    auto& read = *Read().text;
    auto fits = [&](float tried, float width) {
        auto lines = read.Break(width / tried).size();
        // A single line passes whatever its height; two lines of type 30 at line height 1.2 need
        // 72 units.
        return lines == 1 || float(lines) * lineHeight * tried <= room.y;
    };
    float unbroken = std::min(size, room.x / std::max(work->width, 1e-3f));
    // 33.7 becomes 32, but nothing goes below the least; the full size stays even when it is odd.
    auto even = [&](float most) { return most == size ? size : std::max(least, 2 * std::floor(most / 2)); };
    if (unbroken >= least && fits(unbroken, INFINITY)) return even(unbroken);
    if (!wrap) return least;
    float low = least, high = std::clamp(room.x / std::max(read.LongestWord(), 1e-3f), least, size);
    if (fits(high, room.x)) return even(high);
    // Halves the gap until it is 0.5 or less. Low has passed the test or is the least, which is
    // taken even if it runs over.
    while (high - low > 0.5f) {
        float middle = (low + high) / 2;
        (fits(middle, room.x) ? low : high) = middle;
    }
    return even(low);
}

// How long a line can be, for type of size 1. A rectangle without any width is just a place.
float Label::LineLimit(float type) const {
    float room = GetObject().GetRect()->Size().x;
    // The small extra keeps a line that fits exactly from breaking through rounding.
    return wrap && room > 0 ? room / type + 1e-3f : INFINITY;
}

Label::Work& Label::Arrange() const {
    auto& read = *Read().text;
    auto rect = GetObject().GetRect()->LocalRect();
    vec2 room = rect.Size();
    Work::LinesKey key{rect.min, room, size, minSize, lineHeight, align, anchor, wrap, autoSize, ellipsis};
    if (work->linesKey == key) return *work;
    work->linesKey = key;
    // Triangles hang on the lines, so new lines void them even if colour and scale are the same.
    work->meshKey.reset();
    float type = work->size = FittingSize(room), height = lineHeight * type;
    auto& font = Font::OfWeight(weight);

    auto& lines = work->lines;
    lines.clear();
    for (auto& line : read.Break(LineLimit(type))) lines.push_back({line});
    if (ellipsis) {
        // Whole lines that fit, but at least one; the 0.01 saves the last one from rounding: 91.2
        // over 45.6 gives 2.
        auto most = size_t(std::max(1.f, room.y / height + 0.01f));
        if (lines.size() > most) {
            lines.resize(most);
            lines.back().cut = true;
        }
        float dots = font.ShapeWord(ellipsisText)[0].advance, limit = room.x / type;
        for (auto& line : lines) {
            line.cut |= line.width > limit + 1e-3f;
            if (!line.cut) continue;
            while (line.end > line.first && line.width + dots > limit) line.width -= read.letters[--line.end].advance;
            line.width += dots;
        }
    }

    float block = float(lines.size()) * height;
    float top = anchor == TextAnchor::Top      ? rect.max.y
                : anchor == TextAnchor::Bottom ? rect.min.y + block
                                               : rect.Center().y + block / 2;
    float share = align == TextAlign::Left ? 0 : align == TextAlign::Right ? 1 : 0.5f;
    for (size_t i = 0; i < lines.size(); i++) {
        float middle = top - (float(i) + 0.5f) * height;
        lines[i].start = {rect.min.x + (room.x - lines[i].width * type) * share,
                          middle - (font.ascent - font.descent) / 2 * type};
    }
    return *work;
}

// Of a letter, before the label's own alpha: that changes too often.
Color Label::ColorOf(int named) const { return named < 0 ? color.WithAlpha(1) : work->text->colors[size_t(named)]; }

// Letters stand on whole pixels, counted from the label's pivot.
void Label::MakeTriangles(float pixels) const {
    auto& arranged = Arrange();
    // The colour goes in without its alpha, so a fading label keeps its triangles. The edition
    // makes them anew when the font's pages were emptied in between.
    Work::MeshKey key{pixels, outline, color.WithAlpha(1), outlineColor, Font::Edition()};
    if (work->meshKey == key) return;
    auto& read = *arranged.text;
    std::optional<RichText> ending;
    if (std::any_of(arranged.lines.begin(), arranged.lines.end(), [](auto& line) { return line.cut; }))
        ending.emplace(std::string(ellipsisText), weight, false);
    auto& sheets = work->sheets;
    auto add = [&](const Letter& letter, vec2 pen, float border, Color tint) {
        auto& picture = letter.font->PictureOf(letter.glyph, arranged.size * pixels, border * pixels);
        if (!picture.page) return;
        // Only the last sheet is looked at: going back to an earlier one would change what lies
        // over what. A page can thus have several sheets.
        if (sheets.empty() || sheets.back().page != picture.page) {
            sheets.push_back({picture.page, {}});
            if (sheets.size() == 1) sheets[0].vertices.reserve(read.letters.size() * (outline > 0 ? 8 : 4));
        }
        // Rounded in pixels and then divided back, so vertices are in label units yet fall on the
        // grid: 10.3 units at 2 pixels each are 20.6, so 21.
        vec2 place = glm::round((pen + letter.offset * arranged.size) * pixels);
        Rect area{(place + picture.area.min) / pixels, (place + picture.area.max) / pixels};
        Vertex vertex;
        vertex.SetColor(tint);
        auto corner = [&](float x, float y, float u, float v) {
            vertex.position = {x, y};
            vertex.uv = {u, v};
            return vertex;
        };
        auto& uv = picture.uv;
        auto& vertices = sheets.back().vertices;
        // Round the edge in this order, as QuadIndices joins 0, 1, 2 and 0, 2, 3.
        vertices.insert(vertices.end(), {corner(area.min.x, area.min.y, uv.min.x, uv.min.y),
                                         corner(area.min.x, area.max.y, uv.min.x, uv.max.y),
                                         corner(area.max.x, area.max.y, uv.max.x, uv.max.y),
                                         corner(area.max.x, area.min.y, uv.max.x, uv.min.y)});
    };
    auto addAll = [&](float border) {
        for (auto& line : arranged.lines) {
            vec2 pen = line.start;
            for (size_t i = line.first; i < line.end; i++) {
                auto& letter = read.letters[i];
                // Other kinds only move the pen here; DrawIcons sees to the icons.
                if (letter.kind == Letter::Ink)
                    add(letter, pen, border, border > 0 ? outlineColor : ColorOf(letter.color));
                pen.x += letter.advance * arranged.size;
            }
            if (!line.cut) continue;
            for (auto& dot : ending->letters) {
                add(dot, pen, border, border > 0 ? outlineColor : ColorOf(-1));
                pen.x += dot.advance * arranged.size;
            }
        }
    };
    do {
        // PictureOf may start a new edition halfway, which leaves earlier vertices pointing into
        // old pages; then all is collected again. The outlines of all letters go in first, so that
        // none covers a neighbour's face.
        key.edition = Font::Edition();
        sheets.clear();
        if (outline > 0) addAll(outline);
        addAll(0);
    } while (key.edition != Font::Edition()); // the pages were full
    work->meshKey = key;
}

void Label::DrawGraphic(float alpha) {
    alpha *= color.a;
    if (text.empty() || alpha <= 0) return;
    auto& arranged = Arrange();
    mat4 matrix = ScreenMatrix();
    float scale = glm::length(vec2(matrix[0])), density = Draw::PixelsPerUnit();
    if (scale <= 0) return;
    bool still = matrix == std::exchange(work->matrix, matrix);
    // A first drawing compares with scale 0, so it takes the rough scale; the exact one comes once
    // the scale has held for a frame.
    bool sameSize = std::abs(scale - std::exchange(work->scale, scale)) < scale * 1e-4f;
    float pixels = std::min(density * (sameSize ? scale : RoughScale(scale)), mostPixels / arranged.size);
    // Differences under a thousandth keep the old density, so that rounding does not rebuild the
    // triangles.
    if (work->meshKey && std::abs(work->meshKey->pixels - pixels) < pixels * 1e-3f) pixels = work->meshKey->pixels;
    MakeTriangles(pixels);
    // Whole screen pixels only for text that rests and is not turned; moving text would jump from
    // pixel to pixel. DrawIcons gets the same matrix and stays in line.
    if (still && matrix[0].y == 0) matrix[3] = glm::round(matrix[3] * density) / density;

    static std::vector<Vertex> placed;
    for (auto& sheet : arranged.sheets) {
        placed = sheet.vertices;
        for (auto& vertex : placed)
            vertex.position =
                vec2(matrix[0]) * vertex.position.x + vec2(matrix[1]) * vertex.position.y + vec2(matrix[3]);
        Look look;
        look.tint.a = alpha;
        Draw::Triangles(sheet.page, look, placed.data(), placed.size(), QuadIndices(placed.size() / 4),
                        placed.size() / 4 * 6);
    }
    if (!arranged.text->icons.empty()) DrawIcons(matrix, alpha);
}

// Relies on Arrange having run, as it reads lines and size straight from Work.
void Label::DrawIcons(const mat4& matrix, float alpha) const {
    auto& read = *work->text;
    float type = work->size;
    for (auto& line : work->lines) {
        vec2 pen = line.start;
        for (size_t i = line.first; i < line.end; i++) {
            auto& letter = read.letters[i];
            pen.x += letter.advance * type;
            if (letter.kind != Letter::Icon && letter.kind != Letter::TintedIcon) continue;
            auto& icon = read.icons[letter.glyph];
            if (!icon) continue;
            // The pen has already passed the icon, so half its advance leads back to its middle.
            vec2 middle = pen + vec2(-letter.advance / 2, letter.font->capHeight / 2) * type;
            // The longer side gets 1.05 of the type: 64x32 at type 40 becomes 42x21.
            vec2 half = icon->size * (iconSize * type / 2 / std::max(icon->size.x, icon->size.y));
            Look look;
            if (letter.kind == Letter::TintedIcon) look.tint = ColorOf(letter.color);
            look.tint.a *= alpha;
            Draw::Picture(icon.Get(), look, matrix, {middle - half, middle + half});
        }
    }
}

vec2 Label::PreferredSize() const {
    auto& read = *Read().text;
    // Lines are counted at the full size, even where autoSize shows a smaller one.
    size_t lines = read.Break(LineLimit(size)).size();
    return {std::ceil(work->width * size), float(lines) * lineHeight * size};
}

vec2 Label::CharacterPosition(size_t index) const {
    auto& arranged = Arrange();
    auto& letters = arranged.text->letters;
    for (auto& line : arranged.lines) {
        vec2 place = line.start;
        for (size_t i = line.first; i < line.end; i++) {
            if (letters[i].index >= index) return place;
            place.x += letters[i].advance * arranged.size;
        }
        // An index past this line's letters, but not past the letter that follows them, is shown
        // at this line's end. The last line is tested first, as no letter need follow it.
        if (&line == &arranged.lines.back() || letters[line.end].index >= index) return place;
    }
    return vec2(0);
}

size_t Label::CharacterAt(vec2 local) const {
    auto& arranged = Arrange();
    auto& letters = arranged.text->letters;
    auto& font = Font::OfWeight(weight);
    float middle = arranged.lines[0].start.y + (font.ascent - font.descent) / 2 * arranged.size;
    float below = std::round((middle - local.y) / (lineHeight * arranged.size));
    auto& line = arranged.lines[size_t(std::clamp(below, 0.f, float(arranged.lines.size() - 1)))];
    float x = line.start.x;
    for (size_t i = line.first; i < line.end; i++) {
        float next = x + letters[i].advance * arranged.size;
        // A letter from 10 to 20 is chosen left of 15; from there on the caret belongs before the
        // next.
        if (local.x < (x + next) / 2) return letters[i].index;
        x = next;
    }
    return line.end < letters.size() ? letters[line.end].index : text.size();
}

int Label::LineCount() const { return int(Arrange().lines.size()); }
float Label::ShownSize() const { return Arrange().size; }

template const ValueType typeOfValue<Ref<Label>>;
