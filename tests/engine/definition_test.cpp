/*
 * Reads small definition files from a temporary folder and checks what is left after mistakes,
 * after a reload and when something is missing. Wick and Candle exist only for this and cover the
 * kinds of fields: plain values, an owned object, a shared reference and lists. Each test writes
 * its JSON through Read, which returns the problems, and then looks at the objects themselves.
 */
#include "engine/definition.h"

#include <fstream>

#include "engine/json.h"

namespace {

struct Wick : Polymorphic {
    REFLECT_TYPE(Wick, void, length, wax)
    int length = 0;
    std::string wax;
};

struct Candle : Definition {
    REFLECT_TYPE(Candle, Definition, wick, colours, next, others, height)
    Owned<Wick> wick;
    std::vector<int> colours;
    Shared<Candle> next;
    std::vector<Shared<Candle>> others;
    int height = 0;
};

class DefinitionTest : public testing::Test {
protected:
    DefinitionTest() : folder(testing::TempDir() + "definition_test") { std::filesystem::create_directories(folder); }
    // The root is let go first, so that Definitions no longer points at a folder that is being
    // removed.
    ~DefinitionTest() override {
        Definitions::SetRoot("");
        std::filesystem::remove_all(folder);
    }
    std::vector<std::string> Read(std::string_view candles) {
        // The stream is a temporary and closes at the end of this line, so the file is complete
        // before Definitions reads it.
        std::ofstream(folder / "Candles.json") << candles;
        Definitions::SetRoot(folder);
        return Definitions::Check();
    }

    const std::filesystem::path folder;
};

} // namespace

TEST_F(DefinitionTest, AMistakeCostsNothingElse) {
    auto problems = Read(R"({
        "Red": {"type": "Candle", "wick": {"type": "Wick", "length": "long", "wax": "bees"}, "colours": [1, "blue", 3],
                "next": "Candles/Blue", "others": ["Candles/Gone", "Candles/Red"], "smell": 4, "height": 7}})");
    std::string all;
    for (auto& problem : problems) all += problem + "\n";
    for (auto* told : {"Candle.wick: Wick.length: expected a whole number", "Candle.colours: expected a whole number",
                       "Candle.next: no definition \"Candles/Blue\"", "Candle.others: no definition \"Candles/Gone\"",
                       "Candle has no field \"smell\""})
        EXPECT_NE(all.find("Candles.json, Candles/Red: " + std::string(told)), all.npos) << told << "\n" << all;

    auto red = Definitions::Find<Candle>("Candles/Red");
    EXPECT_EQ(red->wick->wax, "bees");
    // A number that cannot be read keeps its place as 0, while a reference that leads nowhere is
    // dropped from its list, as the next lines show.
    EXPECT_EQ(red->colours, (std::vector{1, 0, 3}));
    ASSERT_EQ(red->others.size(), 1u); // without a gap
    EXPECT_EQ(red->others[0], red);
    EXPECT_EQ(red->height, 7);
}

// As an author does it, while the game runs: whoever has a definition has the new one then.
TEST_F(DefinitionTest, ReadsEverythingAnew) {
    EXPECT_TRUE(Read(R"({"Red": {"type": "Candle", "height": 7, "colours": [1], "wick": {"type": "Wick", "length": 2}},
                         "Blue": {"type": "Candle", "next": "Candles/Red"}})")
                    .empty());
    auto red = Definitions::Find<Candle>("Candles/Red"), blue = Definitions::Find<Candle>("Candles/Blue");
    std::ofstream(folder / "Candles.json") << R"({"Red": {"type": "Candle", "others": ["Candles/White"]},
                                                  "White": {"type": "Candle", "height": 3}})";
    Definitions::Reload();
    // The same object as before, filled anew: what the new file leaves out falls back to its
    // default, so height goes from 7 to 0 and the wick is gone.
    EXPECT_EQ(Definitions::Find<Candle>("Candles/Red"), red);
    EXPECT_EQ(red->height, 0);
    EXPECT_TRUE(red->colours.empty());
    EXPECT_FALSE(red->wick);
    EXPECT_EQ(red->others.at(0)->height, 3);
    EXPECT_FALSE(Definitions::Find<Candle>("Candles/Blue"));
    EXPECT_EQ(blue->next, red); // still there for whoever has it
}

TEST_F(DefinitionTest, UsingWhatIsMissingThrows) {
    EXPECT_TRUE(Read(R"({"Red": {"type": "Candle"}})").empty());
    auto red = Definitions::Find<Candle>("Candles/Red");
    // An empty reference throws when it is followed, instead of reading through a null pointer.
    EXPECT_THROW(std::ignore = red->next->height, std::logic_error);
    EXPECT_THROW(std::ignore = red->wick->wax, std::logic_error);
    EXPECT_THROW(std::ignore = Definitions::Find<Candle>("Candles/Blue")->height, std::logic_error);
}
