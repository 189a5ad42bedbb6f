// The typeface, and the pictures of its letters on the graphics card.
#pragma once

#include <memory>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/draw/texture.h"

struct FT_FaceRec_;
struct hb_font_t;

// One weight of the typeface. Measures are those of type of size 1, y pointing up.
class Font {
public:
    static Font& OfWeight(int weight); // the next one that there is
    ~Font();

    struct Letter {
        uint32_t glyph;
        size_t index;  // of its first byte in the text
        vec2 offset;   // from where its turn comes
        float advance; // to the next one
    };
    // Texts that change from frame to frame repeat their words: the last ones are remembered. A word has its space
    // before it, since that depends on what follows.
    const std::vector<Letter>& ShapeWord(std::string_view word);

    float ascent = 0, descent = 0; // above and below the base line
    float capHeight = 0;           // of an H

    // White pixels in a texture that many letters share.
    struct Picture {
        const Texture* page; // none for a blank
        Rect uv;
        Rect area; // in pixels, from the letter's place on the base line
    };
    // outline: wider on all sides, with a little drop below; in pixels, as the height of the type.
    const Picture& PictureOf(uint32_t glyph, float pixels, float outline);

    // When the pages are full, all pictures are made anew: what came before has another edition.
    static uint32_t Edition();
    static void Release(); // frees the graphics card; what is drawn again comes back on its own

private:
    explicit Font(int weight);
    std::vector<Letter> Shape(std::string_view text) const;

    FT_FaceRec_* face = nullptr;
    hb_font_t* shaper = nullptr;
    std::vector<uint8_t> file;
    std::unordered_map<std::string, std::vector<Letter>> words;
};
