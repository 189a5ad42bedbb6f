/*
 * Checks how numbers become texts and texts numbers.
 */
#include "engine/numbers.h"

#include <gtest/gtest.h>

namespace {

using Texts = std::vector<std::string>;

TEST(NumbersTest, ShowsNumbersAsShortAsTheyAre) {
    // Float noise and the sign of a zero vanish: 0.1f + 0.2f is "0.3".
    EXPECT_EQ((Texts{NumberText(12.0f), NumberText(12.5f), NumberText(0.1f + 0.2f), NumberText(-0.0f),
                     NumberText(99.99999f), NumberText(-1e-12f), NumberText(16777216.0f), NumberText(0.05f),
                     NumberText(10.0), NumberText(0.1 + 0.2), NumberText(1234.5678), NumberText(size_t(3))}),
              (Texts{"12", "12.5", "0.3", "0", "99.99999", "0", "16777216", "0.05", "10", "0.3", "1234.5678", "3"}));
    // Halves go to the even digit, so 1.25 becomes "1.2". NumberText drops zeros at the end,
    // FixedText keeps them.
    EXPECT_EQ((Texts{NumberText(-0.4, 0), NumberText(2.5, 0), NumberText(1.25, 1), NumberText(0.996, 2),
                     FixedText(2, 1), FixedText(-0.04, 1)}),
              (Texts{"0", "2", "1.2", "1", "2.0", "0.0"}));
    // The minus does not count towards the width.
    EXPECT_EQ((Texts{PaddedNumber(5, 2), PaddedNumber(123, 2), PaddedNumber(-5, 2)}), (Texts{"05", "123", "-05"}));
}

TEST(NumbersTest, RoundsHalvesToTheEvenNumber) {
    EXPECT_EQ((std::vector{Round(0.5f), Round(1.5f), Round(2.5f), Round(-2.5f), Round(2.51)}),
              (std::vector{0, 2, 2, -2, 3}));
}

TEST(NumbersTest, ReadsOnlyWholeTexts) {
    EXPECT_EQ(ParseNumber(" +12.5 "), 12.5f);
    EXPECT_EQ(ParseNumber("-1e2"), -100.0f);
    // A comma, a rest behind the number or a value too big for a float means no number at all.
    for (auto* text : {"", "  ", "12 x", "1,5", "nan", "inf", "1e99"}) EXPECT_FALSE(ParseNumber(text)) << text;
}

} // namespace
