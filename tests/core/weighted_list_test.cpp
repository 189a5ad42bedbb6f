/*
 * Tests drawing by weight and the bag that is built on it. A bag keeps what can be drawn in list
 * and what is out for now in usedList; draws, RunFilter and ResetWeights move marbles between
 * them, and validators decide who may be drawn or come back.
 */
#include "core/weighted_list.h"

#include <gtest/gtest.h>

namespace {

struct Marble {
    char name = ' ';
    float weight = 1;
    float Weight() const { return weight; }
    REFLECT(Marble, void, name, weight)
};
using Bag = WeightedList<Marble>;

Bag Of(std::string_view names) {
    Bag bag;
    for (char name : names) bag.Add(std::make_shared<Marble>(Marble{name, 1}));
    return bag;
}
std::string Names(const std::vector<std::shared_ptr<Marble>>& marbles) {
    std::string names;
    for (auto& marble : marbles) names += marble->name;
    return names;
}

// Rejects some for now; the ones it forgets at a reset may come again.
struct Rule : IValidator<Marble> {
    // Names in seen are rejected until Reset clears them; names in never can't be recycled, and
    // Reset leaves them as they are.
    std::string seen, never;
    int resets = 0;
    bool IsAValidInstance(const Marble& marble) override { return seen.find(marble.name) == seen.npos; }
    bool CanBeRecycled(const Marble& marble) override { return never.find(marble.name) == never.npos; }
    void Reset() override {
        resets++;
        seen.clear();
    }
};

TEST(WeightedList, SelectsInProportionAndTheEarlierOneOnABoundary) {
    // The weights 1, 1, 2 add up to 1, 2, 4, and the first sum that reaches the value wins: 1
    // gives index 0, 2 gives index 1 and 3.96 gives index 2. A value beyond the total gives the
    // last index, and an empty list gives -1.
    struct {
        std::vector<float> weights;
        float value;
        int expected;
    } cases[] = {{{1, 1, 2}, 0, 0}, {{1, 1, 2}, 1, 0},    {{1, 1, 2}, 2, 1}, {{1, 1, 2}, 3.96f, 2},
                 {{0, 5}, 0, 0},    {{0, 5}, 0.0001f, 1}, {{1, 1}, 9, 1},    {{}, 0, -1}};
    for (auto& [weights, value, expected] : cases) EXPECT_EQ(GetRandomRouletteWheelSelection(weights, value), expected);
}

TEST(WeightedList, FillsAgainWhenItIsEmpty) {
    SeededRandom random(7), same(7);
    auto bag = Of("abc"), twin = Of("abc");
    std::string drawn, again;
    // Six draws empty a bag of three twice. The first three must be a, b and c in some order, and
    // a twin with an equal seed must draw the same.
    for (int i = 0; i < 6; i++) {
        drawn += bag.GetAndRemove(&random)->name;
        again += twin.GetAndRemove(&same)->name;
    }
    EXPECT_EQ(drawn, again);
    std::sort(drawn.begin(), drawn.begin() + 3);
    EXPECT_EQ(drawn.substr(0, 3), "abc");
    // The bag is full again right after the sixth draw and doesn't wait for a seventh.
    EXPECT_EQ(bag.list.size(), 3u);
    EXPECT_THROW(Bag().Get(), std::out_of_range);
}

TEST(WeightedList, FollowsItsRules) {
    auto bag = Of("abc");
    auto rule = std::make_shared<Rule>();
    bag.Validators.push_back(rule);
    rule->seen = "b";
    bag.RunFilter();
    EXPECT_EQ(Names(bag.list) + "|" + Names(bag.usedList), "ac|b");
    bag.ResetWeights(); // b is seen and could come back: the history stays, b goes
    EXPECT_EQ(Names(bag.list) + std::to_string(rule->resets), "ac0");

    rule->never = "a";
    rule->seen = "a";
    bag.RunFilter();
    bag.ResetWeights(); // nothing waits for its history: it is forgotten, but a never comes back
    EXPECT_EQ(Names(bag.list) + std::to_string(rule->resets), "c1");
}

} // namespace
