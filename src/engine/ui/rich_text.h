// Parses a label's markup into letters and icons, ready to be broken into lines.
#pragma once

#include "engine/ui/font.h"

struct RichText {
    RichText(const std::string& text, int weight, bool readMarks);

    // Measures are those of type of size 1.
    struct Letter {
        enum Kind : uint8_t { Ink, Space, FixedSpace, LineEnd, Icon, TintedIcon }; // a line ends at no fixed one
        Kind kind = Ink;
        Font* font = nullptr;
        uint32_t glyph = 0; // or the number of the icon
        size_t index = 0;   // of its first byte in the text
        vec2 offset{0};
        float advance = 0;
        int color = -1; // the number of one that the text names; -1: none
    };
    std::vector<Letter> letters;
    std::vector<Color> colors;
    std::vector<SpriteRef> icons;

    struct Line {
        size_t first, end; // the spaces at which lines are broken belong to none
        float width;
    };
    std::vector<Line> Break(float limit) const; // for type of size 1
    float LongestWord() const;

private:
    struct Style {
        bool bold = false;
        int color = -1;
    };
    void AddText(std::string_view all, size_t from, size_t to, int weight, Style style);
    bool ReadMark(std::string_view mark, std::vector<Style>& styles, std::optional<Letter>& icon);
};
