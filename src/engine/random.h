// Chance: seeded streams for everything that decides play, and one unseeded source for the rest.
#pragma once

#include <array>
#include <cstdint>

// A stream of numbers that is the same on every machine for the same seed. Seeds of runs are
// shared between players and saved, so its numbers may never change.
class SeededRandom {
public:
    explicit SeededRandom(int32_t seed = 0);

    int Next(); // from 0 to 2147483645
    int Next(int maxExclusive) { return Next(0, maxExclusive); }
    int Next(int min, int maxExclusive); // min when both are equal; throws when min is the greater one
    double NextDouble();                 // from 0 to below 1

private:
    std::array<int32_t, 56> state{}; // the first one is unused
    int first = 0, second = 21;
};

// For looks and sounds: nothing that a seed promises may draw from it.
namespace Chance {
int Range(int min, int maxExclusive);
float Range(float min, float max); // both may come
void Seed(int32_t seed);           // makes pictures and tests repeatable
template <class List> auto& Of(List& list) { return list.at(size_t(Range(0, int(list.size())))); }
} // namespace Chance
