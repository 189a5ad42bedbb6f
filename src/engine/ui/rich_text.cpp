/*
 * Turns a label's text into a flat row of letters, and that into lines. The constructor cuts the
 * text at its marks: ReadMark makes them styles on a stack or icons, and AddText shapes the
 * stretches between them. Break and LongestWord need only the kinds and advances of the letters,
 * so another width can be tried without shaping the text again.
 */
#include "engine/ui/rich_text.h"

#include "engine/json.h"
#include "engine/reflect.h"

static constexpr float iconSpace = 1.25f; // of the size of the type

RichText::RichText(const std::string& text, int weight, bool readMarks) {
    letters.reserve(text.size());
    std::vector<Style> styles{{}};
    size_t start = 0;
    for (size_t at = 0; readMarks && (at = text.find('<', at)) != text.npos;) {
        auto end = text.find('>', at);
        if (end == text.npos) break;
        // Copied before ReadMark changes the stack: the text in front of a mark still has the old
        // style.
        auto before = styles.back();
        std::optional<Letter> icon;
        if (!ReadMark(std::string_view(text).substr(at + 1, end - at - 1), styles, icon)) {
            // The start stays where it is, so an unknown mark is shown as part of the text around
            // it.
            at++; // a plain "<"
            continue;
        }
        AddText(text, start, at, weight, before);
        if (icon) {
            icon->index = at;
            icon->font = &Font::OfWeight(weight);
            letters.push_back(*icon);
        }
        start = at = end + 1;
    }
    AddText(text, start, text.size(), weight, styles.back());
}

bool RichText::ReadMark(std::string_view mark, std::vector<Style>& styles, std::optional<Letter>& icon) {
    constexpr std::string_view colorMark = "color=", spriteMark = "sprite name=";
    auto style = styles.back();
    if (mark == "/b" || mark == "/color") {
        // Either closing mark ends the style opened last. The first style stays, so one closing
        // mark too many does no harm.
        if (styles.size() > 1) styles.pop_back();
        return true;
    }
    if (mark.starts_with(spriteMark)) {
        auto name = mark.substr(spriteMark.size());
        icons.emplace_back(name);
        icon.emplace();
        icon->kind = name.starts_with("icon:") ? Letter::TintedIcon : Letter::Icon;
        icon->glyph = uint32_t(icons.size() - 1);
        icon->advance = iconSpace;
        icon->color = style.color;
        return true;
    }
    if (mark == "b") style.bold = true;
    else if (mark.starts_with(colorMark)) {
        auto name = mark.substr(colorMark.size());
        if (name.starts_with('#')) name.remove_prefix(1);
        Color color;
        try {
            ReadValue(Json(std::string(name)), color);
        } catch (const std::exception&) {
            // Nothing has been stored yet, so a color that can't be read leaves the mark as plain
            // text.
            return false;
        }
        style.color = int(colors.size());
        colors.push_back(color);
    } else return false;
    styles.push_back(style);
    return true;
}

// No line begins with the signs of "12 %" and "The Storm Loft · Midnight".
static bool IsBeforeSign(std::string_view text, size_t space) {
    text.remove_prefix(std::min(text.find_first_not_of(' ', space), text.size()));
    return text.starts_with('%') || text.starts_with("·");
}

void RichText::AddText(std::string_view all, size_t from, size_t to, int weight, Style style) {
    auto& font = Font::OfWeight(weight + (style.bold ? 100 : 0));
    while (from < to) {
        if (all[from] == '\n') {
            letters.push_back({Letter::LineEnd, &font, 0, from++});
            continue;
        }
        // The search starts one further on, so a space goes along with the word behind it: "The
        // Storm" is shaped as "The" and " Storm".
        auto end = std::min(all.find_first_of(" \n", from + 1), to);
        for (auto& shaped : font.ShapeWord(all.substr(from, end - from))) {
            size_t index = from + shaped.index;
            auto kind = all[index] != ' ' ? Letter::Ink : IsBeforeSign(all, index) ? Letter::FixedSpace : Letter::Space;
            letters.push_back({kind, &font, shaped.glyph, index, shaped.offset, shaped.advance, style.color});
        }
        from = end;
    }
}

std::vector<RichText::Line> RichText::Break(float limit) const {
    std::vector<Line> lines;
    size_t first = 0, space = SIZE_MAX; // the last one of this line
    float width = 0, widthToSpace = 0;
    auto endLine = [&](size_t end, float lineWidth, size_t next) {
        lines.push_back({first, end, lineWidth});
        first = next;
        space = SIZE_MAX;
        width = 0;
    };
    for (size_t i = 0; i < letters.size(); i++) {
        auto& letter = letters[i];
        if (letter.kind == Letter::LineEnd) {
            endLine(i, width, i + 1);
            continue;
        }
        if (letter.kind == Letter::Space) {
            space = i;
            // A plain space never overflows a line. The check against first gives each line at
            // least one letter, so that the loop gets on even when the limit is narrower than a
            // letter.
            widthToSpace = width;
        } else if (width + letter.advance > limit && i > first) {
            // A word that is wider than a whole line is cut.
            size_t next = space == SIZE_MAX ? i : space + 1;
            // With letters 1 wide and a limit of 5, "ab cdef" overflows at the e: the line ends
            // before the space with a width of 2, and the next begins at the c.
            endLine(space == SIZE_MAX ? i : space, space == SIZE_MAX ? width : widthToSpace, next);
            // The loop adds one again; what came after the space is measured anew for the new
            // line.
            i = next - 1;
            continue;
        }
        width += letter.advance;
    }
    // The rest is a line even when it is empty, so there is at least one.
    endLine(letters.size(), width, letters.size());
    return lines;
}

float RichText::LongestWord() const {
    float longest = 0, word = 0;
    for (auto& letter : letters) {
        // Fixed spaces and icons count as part of the word, as no line ends at them by choice.
        word = letter.kind == Letter::Space || letter.kind == Letter::LineEnd ? 0 : word + letter.advance;
        longest = std::max(longest, word);
    }
    return longest;
}
