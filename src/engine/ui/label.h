// Text of the interface, and in the world.
#pragma once

#include "engine/ui/graphic.h"

enum class TextAlign { Left, Center, Right };
enum class TextAnchor { Top, Middle, Bottom };
REFLECT_ENUM(TextAlign, Left, Center, Right)
REFLECT_ENUM(TextAnchor, Top, Middle, Bottom)

// A text in the rectangle of its object. It is laid out anew only after something changed, so
// all fields may be set at any time. Marks within the text:
//     <color=#FF7A45>fire</color>   <b>14</b>   <sprite name=coin>   <sprite name=icon:flame>
// An icon takes the colour of the text around it.
class Label : public Graphic {
public:
    REFLECTED_TYPE(Label)

    std::string text;
    float size = 38;  // of the type; with autoSize the most that it may be
    int weight = 600; // 500 sentences, 600 names and buttons, 700 numbers and titles
    TextAlign align = TextAlign::Left;
    TextAnchor anchor = TextAnchor::Middle;
    float lineHeight = 1.2f; // of the size
    float outline = 0;
    Color outlineColor = Color::Hex(0x2B1A40);
    bool wrap = true;      // breaks lines that are longer than the rectangle
    bool autoSize = false; // shrinks, down to minSize, before it breaks or runs over
    float minSize = 0;     // 0: four fifths of the size, but never under 28
    bool ellipsis = false; // ends in "..." where it would run over
    bool richText = true;  // off: shows marks as they are written

    void DrawGraphic(float alpha) override;
    // The width without breaking lines; the height at the rectangle's present width.
    vec2 PreferredSize() const override;

    Label();
    ~Label() override;

    // For carets and things that hang on a word. Positions are local; an index counts bytes of the text.
    vec2 CharacterPosition(size_t index) const; // the left end of its base line
    size_t CharacterAt(vec2 local) const;       // before which a caret lands nearest to the point
    int LineCount() const;
    float ShownSize() const; // of the type, after shrinking

private:
    struct Work; // what was worked out last time, and from what
    std::unique_ptr<Work> work;

    Work& Read() const;
    Work& Arrange() const;
    void MakeTriangles(float pixels) const;
    float FittingSize(vec2 room) const;
    float LineLimit(float type) const;
    Color ColorOf(int named) const;
    void DrawIcons(const mat4& matrix, float alpha) const;
};
extern template const ValueType typeOfValue<Ref<Label>>;
