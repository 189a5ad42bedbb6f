/*
 * Types into one text field and checks its text, its caret and the events it sends. The tests put
 * text and keys into the input and step a frame, in which the field takes them if it has the
 * keyboard. A tap or Focus gives it the keyboard. Enter, or a tap elsewhere, takes it away.
 */
#include "engine/ui/text_input.h"

#include "engine/ui/touch_fixture.h"

namespace {

class TextInputTest : public TouchTest {
protected:
    void SetUp() override {
        auto& canvas = Build(R"({"name": "Field", "RectTransform": {"size": [400, 80]}, "Image": {},
            "TextInput": {"label": "Text", "placeholder": "Hint", "caret": "Caret"}, "children": [
                {"name": "Hint"}, {"name": "Text", "RectTransform": {"size": [380, 60]},
                 "Label": {"wrap": false, "raycastTarget": false}},
                {"name": "Caret", "Image": {"raycastTarget": false}}]})");
        field = canvas.Find("Field")->Get<TextInput>();
    }
    void Type(std::string_view text) {
        Input::Type(text);
        Step();
    }
    void Keys(std::initializer_list<Key> keys) {
        // All keys go down within one frame, so the field has to work them off in the order given.
        for (auto key : keys) Input::KeyDown(key);
        Step();
    }
    Object& Part(const char* name) { return *field->GetObject().Find(name); }

    TextInput* field = nullptr;
};

TEST_F(TextInputTest, TakesWhatIsTypedWhileItHasTheKeyboard) {
    std::string told;
    field->OnChanged.Add(field, [&](const std::string& text) { told += text + "|"; });
    field->OnSubmit.Add(field, [&](const std::string& text) { told += "sent " + text + "|"; });
    field->OnEnd.Add(field, [&] { told += "end"; });
    // Without the keyboard the field must drop what is typed, or it would turn up in the told
    // string below.
    Type("nobody listens");
    EXPECT_TRUE(Part("Hint").IsActive());
    EXPECT_FALSE(Part("Caret").IsActive());

    Tap(At(0, 0));
    EXPECT_TRUE(Part("Caret").IsActive());
    Type("ñu\n");
    // The caret is behind two letters. Three steps left stop at 0, one right leads behind the
    // first letter, and Erase removes that one, leaving "u". The next letter goes in at the front.
    Keys({Key::Left, Key::Left, Key::Left, Key::Right, Key::Erase});
    Type("Ñ");
    EXPECT_EQ(Part("Text").Get<Label>()->text, "Ñu");
    EXPECT_FALSE(Part("Hint").IsActive());
    Keys({Key::Enter});
    Type("nobody listens");
    // The line break typed above is not part of any text. Enter sends the text first and then ends
    // the input.
    EXPECT_EQ(told, "ñu|u|Ñu|sent Ñu|end");
}

TEST_F(TextInputTest, TheLimitCountsAsServicesDo) {
    // The limit counts UTF-16 units, in which the face takes two: "ab" and one face make 4 of 5.
    field->limit = 5;
    field->Focus();
    Type("ab🙂");
    Keys({Key::Left});
    // The caret steps over the face as a whole. What comes behind a sign that doesn't fit is
    // dropped with it, so not even the c gets in. Typed alone, c takes the last unit and d is left
    // out.
    Type("🙂cd"); // one unit is left: not enough for the face
    EXPECT_EQ(field->Text(), "ab🙂");
    Type("cd");
    EXPECT_EQ(field->Text(), "abc🙂");
    // Three faces are 6 units. The cut falls between signs, never through one, so two faces with 4
    // units stay.
    field->SetText("🙂🙂🙂");
    EXPECT_EQ(field->Text(), "🙂🙂");
}

TEST_F(TextInputTest, AListenerMaySetTheTextAgain) {
    std::string told;
    field->OnChanged.Add(field, [&](const std::string& text) {
        told += text + "|";
        std::string clean = text;
        std::erase(clean, '#');
        // This calls the listener again from within itself. It ends because setting the text it
        // already has tells nobody: "a#b" leads to "ab", and there it stops.
        field->SetText(clean);
    });
    field->Focus();
    Type("a#b");
    Type("c#");
    EXPECT_EQ(field->Text(), "abc");
    EXPECT_EQ(told, "a#b|ab|abc#|abc|");
    Type("d");
    EXPECT_EQ(field->Text(), "abcd"); // the caret is still at the end
}

TEST_F(TextInputTest, AFingerElsewhereEndsIt) {
    Tap(At(0, 0));
    EXPECT_TRUE(field->IsFocused());
    Tap(At(0, 0));
    EXPECT_TRUE(field->IsFocused());
    Tap(At(0, 400));
    EXPECT_FALSE(field->IsFocused());
    field->SetInteractable(false);
    Tap(At(0, 0));
    EXPECT_FALSE(field->IsFocused());
}

TEST_F(TextInputTest, ALongTextMovesWithTheCaret) {
    // The caret's distance from the middle of the field, whose right edge is at 200.
    auto caret = [&] { return Part("Caret").GetRect()->Position().x - At(0, 0).x; };
    Tap(At(0, 0));
    Type("a long text that certainly needs more room than there is in the field");
    Step();
    EXPECT_NEAR(caret(), 196, 1);
    Keys({Key::Left, Key::Left});
    // Two steps back move the caret within the field rather than the text under it, so it leaves
    // the right edge.
    EXPECT_LT(caret(), 190);
    field->SetText("short");
    Step();
    // A text that fits again has to undo the shift that the long one needed.
    EXPECT_NEAR(Part("Text").GetRect()->AnchoredPosition().x, 0, 0.01f);
}

} // namespace
