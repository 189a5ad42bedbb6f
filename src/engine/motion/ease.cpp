#include "engine/motion/ease.h"

#include <numbers>

namespace {

constexpr float pi = std::numbers::pi_v<float>;

template <int Power> float PowerOf(float t) {
    float result = t;
    for (int i = 1; i < Power; i++) result *= t;
    return result;
}
float Sine(float t) { return 1 - std::cos(t * pi / 2); }
float Expo(float t) { return t <= 0 ? 0 : std::exp2(10 * (t - 1)); }
float Circ(float t) { return 1 - std::sqrt(std::max(1 - t * t, 0.f)); }

// Draws back by a tenth of the way first.
float Back(float t) {
    constexpr float pull = 1.70158f;
    return t * t * ((pull + 1) * t - pull);
}

float Elastic(float t) {
    if (t <= 0 || t >= 1) return t;
    return -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * pi / 0.3f);
}

// Four hops, each half as long as the one that it leads up to.
float Bounce(float t) {
    float left = 1 - t;
    if (left < 4 / 11.f) return 1 - 7.5625f * left * left;
    float middle = left < 8 / 11.f ? 6 / 11.f : left < 10 / 11.f ? 9 / 11.f : 21 / 22.f;
    float floor = left < 8 / 11.f ? 0.75f : left < 10 / 11.f ? 0.9375f : 0.984375f;
    return 1 - (7.5625f * (left - middle) * (left - middle) + floor);
}

// Every family in the order of the enumeration, given by its "in".
constexpr float (*families[])(float) = {Sine, PowerOf<2>, PowerOf<3>, PowerOf<4>, PowerOf<5>,
                                        Expo, Circ,       Back,       Elastic,    Bounce};

} // namespace

float Apply(Ease ease, float t) {
    if (ease == Ease::Linear) return t;
    int index = int(ease) - 1;
    auto in = families[index / 3];
    switch (index % 3) {
    case 0: return in(t);
    case 1: return 1 - in(1 - t);
    default: return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
    }
}
