/*
 * Makes numbers by subtraction: each new one is the difference of two places in a ring of 55,
 * modulo 2147483647, and replaces the first of the two. A SeededRandom has a ring of its own,
 * while the functions of Chance share one that starts from random_device.
 */
#include "engine/random.h"

#include <cmath>
#include <random>
#include <stdexcept>

namespace {

constexpr int32_t modulus = 2147483647;

// The difference wraps around in 32 bits, as every number of a stream depends on it.
int32_t Subtract(int32_t from, int32_t what) {
    // Unsigned arithmetic wraps by definition, where a signed overflow would be undefined.
    auto difference = int32_t(uint32_t(from) - uint32_t(what));
    return difference < 0 ? difference + modulus : difference;
}

SeededRandom& Unseeded() {
    static SeededRandom random{int32_t(std::random_device{}())};
    return random;
}

} // namespace

SeededRandom::SeededRandom(int32_t seed) {
    // The absolute value of INT32_MIN doesn't fit in 32 bits. Seeds 5 and -5 give the same stream.
    int32_t size = seed == INT32_MIN ? modulus : std::abs(seed);
    state[55] = 161803398 - size;
    int32_t next = 1, last = state[55];
    // Steps of 21 modulo 55 (21, 42, 8, 29...) reach each place from 1 to 54 once, as the two have
    // no common divisor.
    for (int i = 1, place = 21; i < 55; i++, place = (place + 21) % 55) {
        state[place] = next;
        next = Subtract(last, next);
        last = state[place];
    }
    for (int pass = 0; pass < 4; pass++) {
        for (int i = 1; i < 25; i++) state[i] = Subtract(state[i], state[i + 31]);
        for (int i = 25; i < 56; i++) state[i] = Subtract(state[i], state[i - 24]);
    }
}

int SeededRandom::Next() {
    first = first == 55 ? 1 : first + 1;
    second = second == 55 ? 1 : second + 1;
    auto difference = int32_t(uint32_t(state[first]) - uint32_t(state[second]));
    // Without this NextDouble could return 1.
    if (difference == modulus) difference--;
    if (difference < 0) difference += modulus;
    return state[first] = difference;
}

int SeededRandom::Next(int min, int maxExclusive) {
    if (min > maxExclusive) throw std::invalid_argument("a random range that ends before it starts");
    // The width needs 64 bits: from -2000000000 to 2000000000 it is 4000000000. Equal bounds draw
    // a number too, so the stream moves on.
    return int(min + int64_t(NextDouble() * double(int64_t(maxExclusive) - min)));
}

double SeededRandom::NextDouble() { return double(Next()) / modulus; }

int Chance::Range(int min, int maxExclusive) { return Unseeded().Next(min, maxExclusive); }

float Chance::Range(float min, float max) {
    return std::lerp(min, max, float(double(Unseeded().Next()) / (modulus - 2)));
}

void Chance::Seed(int32_t seed) { Unseeded() = SeededRandom(seed); }
