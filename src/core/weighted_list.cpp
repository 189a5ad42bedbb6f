#include "core/weighted_list.h"

// Single precision and the order of the list are part of what a seed means.
int GetRandomRouletteWheelSelection(const std::vector<float>& weights, float value) {
    int last = int(weights.size()) - 1;
    for (int i = 0; i < last; i++) {
        value -= weights[size_t(i)];
        if (value <= 0) return i;
    }
    return last;
}

int GetRandomRouletteWheelSelection(const std::vector<float>& weights, SeededRandom* random) {
    float sum = 0;
    for (float weight : weights) sum += weight;
    float value = random ? sum * float(random->NextDouble()) : Chance::Range(0.f, sum);
    return GetRandomRouletteWheelSelection(weights, value);
}
