/*
 * Measures text through Label: widths with and without marks, sizes and line breaks in a given
 * room, and the places of characters. Make creates a new label for each measurement. The questions
 * follow right after the fields are set, with no frame in between, so the answers have to reflect
 * the fields as they stand. Characters are addressed by byte index into UTF-8 text, which matters
 * for accented letters.
 */
#include "engine/ui/label.h"

#include <gtest/gtest.h>

#include "engine/frame.h"
#include "engine/text/unicode.h"

namespace {

class LabelTest : public testing::Test {
protected:
    void TearDown() override { Frame::End(); }

    static Label& Make(std::string text, vec2 room, float size = 40) {
        auto& object = *Object::CreateRect("Text");
        object.GetRect()->SetSize(room);
        auto& label = object.Add<Label>();
        label.text = std::move(text);
        label.size = size;
        return label;
    }
};

TEST_F(LabelTest, MarksColourAndEmbolden) {
    vec2 wide{2000, 100};
    float plain = Make("gain 4 shield", wide).PreferredSize().x;
    EXPECT_EQ(Make("gain <color=#FF0000>4</color> shield", wide).PreferredSize().x, plain);
    // Bold letters may differ in width, hence the slack of 10; a colour changes no width at all.
    EXPECT_NEAR(Make("<b>gain 4 shield</b>", wide).PreferredSize().x, plain, 10);
    EXPECT_GT(Make("gain <sprite name=coin>4 shield", wide).PreferredSize().x, plain + 30);

    // What is no mark is a text like any other, and so is everything without marks.
    EXPECT_GT(Make("gain 4 shield <3", wide).PreferredSize().x, plain + 30);
    EXPECT_GT(Make("gain 4 shield <color=what>", wide).PreferredSize().x, plain + 30);
    // Without richText the seven characters of <b> and </b> are shown and take up room.
    auto& typed = Make("<b>gain 4 shield</b>", wide);
    typed.richText = false;
    EXPECT_GT(typed.PreferredSize().x, plain + 60);
}

TEST_F(LabelTest, ShrinksBeforeItBreaks) {
    struct Case {
        const char* text;
        vec2 room;
        float size, shown;
        int lines;
    };
    // "Settings" goes down to 44 to stay on one line, although a height of 200 has room for more
    // lines. Two lines in 130 have 65 each and keep size 50; in 96 they have 48 each and go down
    // to 40. At the smallest size a single word is broken too.
    for (auto& [text, room, size, shown, lines] : {
             Case{"Back", {300, 50}, 50, 50, 1}, Case{"Settings", {160, 200}, 50, 44, 1}, // a little smaller is enough
             Case{"Choose another land", {300, 130}, 50, 50, 2}, // two lines have room in full size
             Case{"Choose another land", {300, 96}, 50, 40, 2},  // they haven't
             Case{"Settings", {60, 50}, 30, 28, 2},              // no type is smaller than 28
         }) {
        auto& label = Make(text, room, size);
        label.autoSize = true;
        EXPECT_NEAR(label.ShownSize(), shown, 1) << text;
        EXPECT_EQ(label.LineCount(), lines) << text << " " << label.ShownSize();
    }
}

TEST_F(LabelTest, NoLineBeginsWithASign) {
    for (std::string text : {"Te curas un 12 % por turno", "El Muro · Mañana", "Pagar 5 de oro  ·  Una carta"}) {
        // \xC2 is the first UTF-8 byte of the middle dot, so this finds either sign; ñ begins with
        // another byte.
        size_t sign = text.find_first_of("%\xC2");
        for (float width = 140; width < 500; width += 10) {
            auto& label = Make(text, {width, 400});
            float line = label.CharacterPosition(sign).y;
            // Steps back over the spaces to the last character before the sign. The same y means
            // the same line.
            EXPECT_EQ(label.CharacterPosition(text.find_last_not_of(' ', sign - 1)).y, line) << text << " in " << width;
        }
    }
}

TEST_F(LabelTest, CaretsFindTheirCharacters) {
    auto& label = Make("¿Qué tal, ñandú?\nBien", {200, 400});
    // One break comes from the newline, the other from the width of 200.
    EXPECT_EQ(label.LineCount(), 3);
    // Includes size(), the caret behind the last character. Indexes inside a multi-byte character
    // are skipped, as no caret belongs there: ¿ takes bytes 0 and 1, so 1 is left out.
    for (size_t i = 0; i <= label.text.size(); i++) {
        if (IsInsideCharacter(label.text[i])) continue;
        if (i == label.text.find("ñ")) continue; // where a line is broken, both ends are the same place
        EXPECT_EQ(label.CharacterAt(label.CharacterPosition(i)), i) << i;
    }
}

TEST_F(LabelTest, FollowsItsFields) {
    auto& label = Make("One", {400, 100});
    vec2 left = label.CharacterPosition(0);
    label.align = TextAlign::Right;
    vec2 right = label.CharacterPosition(3);
    // Positions count from the middle of the rect, so a width of 400 has its edges at -200 and
    // 200. Index 3 is the caret behind the last letter.
    EXPECT_NEAR(left.x, -200, 0.1f);
    EXPECT_NEAR(right.x, 200, 0.1f);
    label.text = "One more\nline";
    EXPECT_EQ(label.LineCount(), 2);
    EXPECT_GT(label.CharacterPosition(0).y, right.y);
}

} // namespace
