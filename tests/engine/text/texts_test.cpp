/*
 * Checks how texts are looked up, filled in, sorted and shown on labels, using a small table that
 * the fixture writes to a temporary folder. Each entry lists its translations by locale number,
 * here English and then Spanish. Folder and locale are shared by the whole program, so the fixture
 * sets both before each test and points the folder back to the game's own afterwards.
 */
#include "engine/text/texts.h"

#include <fstream>

#include <gtest/gtest.h>

#include "engine/assets.h"
#include "engine/frame.h"
#include "engine/json.h"
#include "engine/text/localized_label.h"
#include "engine/ui/label.h"

namespace {

class TextsTest : public testing::Test {
protected:
    void SetUp() override {
        std::filesystem::create_directories(folder);
        // The stream is a temporary, so the file is written and closed at the end of this
        // statement, before the folder is set.
        std::ofstream(folder / "Test.json") << R"({
            // the day's words
            "level": ["Level {0}", "Nivel {0}"],
            "days": ["{0} {0|day|days} left", "{0|Queda|Quedan} {0} {0|día|días}"],
            "fire": ["fire", "fuego"]})";
        Texts::SetFolder(folder);
        Texts::SetLocale(0);
    }
    void TearDown() override {
        Frame::End();
        Texts::SetFolder(AssetFolder() / "texts");
        std::filesystem::remove_all(folder);
    }
    const std::filesystem::path folder = testing::TempDir() + "gelmark_texts";
};

TEST_F(TextsTest, FillsInArgumentsAsTheLanguageAsks) {
    LocalizedText days{"Test", "days"}, fire{"Test", "fire"};
    // The number picks the form: 1 takes the first, 0 the second.
    EXPECT_EQ(days.With({1}).Text(), "1 day left");
    EXPECT_EQ(days.With({0}).Text(), "0 days left");
    Texts::SetLocale(1);
    EXPECT_EQ(days.With({1}).Text(), "Queda 1 día");
    EXPECT_EQ(days.With({1000000}).Text(), "Quedan 1000000 días");
    // Arguments may be used in any order, and a text given as one is itself translated.
    EXPECT_EQ(Texts::Format("{1}: {0}!", {12.5f, fire}), "fuego: 12.5!");
}

TEST_F(TextsTest, FormatsNumbers) {
    // 7.25 is exact in binary, so one decimal is a true tie, which comes out as 7.2 and not 7.3. A
    // # shows a digit only if there is one: 7.25, not 7.250.
    for (auto& [format, text] : std::map<std::string, std::string>{
             {"{0}", "7.25"}, {"{0:0}", "7"}, {"{0:0.0}", "7.2"}, {"{0:0.###}", "7.25"}, {"{0:00}", "07"}})
        EXPECT_EQ(Texts::Format(format, {7.25f}), text) << format;
    // Braces that name no given argument stay as they are, {1} too, as there is only one.
    EXPECT_EQ(Texts::Format("a { b {} {1} {x} }{", {7}), "a { b {} {1} {x} }{");
}

TEST_F(TextsTest, ARangeGoesWithItsLastNumber) {
    // From 1 to 1 is shown as a single number; from 1 to 2 takes the plural because of the 2.
    for (auto& [last, text] : std::map<int, std::string>{{1, "1 day"}, {2, "1–2 days"}})
        EXPECT_EQ(Texts::Format("{0} {0|day|days}", {TextArgument::Range(1, last)}), text);
}

TEST_F(TextsTest, ShowsAMissingTextByItsKey) {
    EXPECT_EQ(Texts::Get("Test", "unheard_of"), "unheard_of");
    EXPECT_EQ(Texts::Get("NoTable", "level"), "level");
    // Sorted, not in the order in which they were asked for.
    EXPECT_EQ(Texts::Missing(), (std::vector<std::string>{"NoTable/level", "Test/unheard_of"}));
    EXPECT_EQ(LocalizedText().Text(), "");
}

TEST_F(TextsTest, LabelsFollowTheLanguage) {
    auto* object = Object::Build(Json::parse(R"({"RectTransform": {}, "Label": {},
        "LocalizedLabel": {"text": "Test/fire"}})"),
                                 nullptr);
    auto* label = object->Get<Label>();
    EXPECT_EQ(label->text, "fire");
    LocalizedLabel::Show(*label, LocalizedText{"Test", "level"}.With({3}));
    EXPECT_EQ(label->text, "Level 3");
    Texts::SetLocale(1);
    // The label changes with the locale at once, without a frame, and still knows its argument.
    EXPECT_EQ(label->text, "Nivel 3");
}

TEST_F(TextsTest, SortsAsPeopleDo) {
    std::vector<std::string> names{"Room 10", "zoo", "Ñandú", "Room 9", "nube", "Árbol", "apio"};
    Texts::SetLocale(1);
    // Case doesn't count, Á sorts with a, Ñ is a letter of its own after n, so nube comes first,
    // and numbers go by value, 9 before 10.
    std::sort(names.begin(), names.end(), Texts::ComesBefore);
    EXPECT_EQ(names, (std::vector<std::string>{"apio", "Árbol", "nube", "Ñandú", "Room 9", "Room 10", "zoo"}));
}

TEST_F(TextsTest, FindsWhatTranslatorsForgot) {
    std::ofstream(folder / "Bad.json") << R"({"a": ["one"], "b": ["{0} of {1}", "{0}"], "c": ["x", ""]})";
    // One for each entry: a has no second language, b lost its {1}, and c is empty.
    EXPECT_EQ(Texts::Check().size(), 3u);
}

} // namespace
