/*
 * Pins a seeded number generator to fixed sequences, and checks the ranges it draws from and the
 * shared generator behind Chance. A change to the arithmetic breaks the listed numbers, even if
 * the results are just as random.
 */
#include "engine/random.h"

#include <gtest/gtest.h>

namespace {

TEST(SeededRandomTest, GivesTheNumbersThatSeedsPromise) {
    struct Case {
        int32_t seed;
        std::vector<int> numbers;
    };
    for (auto& [seed, numbers] : std::vector<Case>{{0, {1559595546, 1755192844, 1649316166}},
                                                   {42, {1434747710, 302596119, 269548474}},
                                                   {-42, {1434747710, 302596119, 269548474}},
                                                   {2000000000, {224431583, 2141996799}}}) {
        SeededRandom random(seed);
        for (int number : numbers) EXPECT_EQ(random.Next(), number) << "seed " << seed;
    }
    // The sign of a seed doesn't count, as with 42 and -42 above. INT32_MIN has no positive
    // counterpart in an int and is treated as INT32_MAX.
    EXPECT_EQ(SeededRandom(INT32_MIN).Next(), SeededRandom(INT32_MAX).Next());

    SeededRandom random(42);
    // The same draws as for seed 42 above, scaled to the range: 1434747710 / 2147483647 * 10 is
    // 6.68, cut to 6.
    for (int number : {6, 1, 1, 5, 1, 2, 7, 5, 1, 7}) EXPECT_EQ(random.Next(0, 10), number);
}

TEST(SeededRandomTest, KeepsToItsRanges) {
    SeededRandom random(7), same(7);
    EXPECT_EQ(random.Next(5, 5), 5);
    EXPECT_EQ(random.Next(0), 0);
    same.Next(), same.Next();
    EXPECT_EQ(random.Next(), same.Next()) << "an empty range takes a number all the same";
    EXPECT_THROW(random.Next(1, 0), std::invalid_argument);
    int least = 0, most = 0;
    for (int i = 0; i < 1000; i++) {
        // This range is wider than an int can express, so a width computed in int would overflow.
        int number = random.Next(INT32_MIN, INT32_MAX);
        least = std::min(least, number);
        most = std::max(most, number);
    }
    EXPECT_LT(least, -2100000000);
    EXPECT_GT(most, 2100000000);
}

TEST(ChanceTest, RepeatsItselfOnlyWhenSeeded) {
    auto draw = [] { return Chance::Range(0, INT32_MAX); };
    Chance::Seed(5);
    int first = draw();
    EXPECT_NE(draw(), first);
    Chance::Seed(5);
    EXPECT_EQ(draw(), first);
    for (int i = 0; i < 1000; i++) {
        float number = Chance::Range(0.8f, 1.1f);
        EXPECT_TRUE(number >= 0.8f && number <= 1.1f);
    }
}

} // namespace
