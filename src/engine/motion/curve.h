// Curves and gradients that authors draw and code reads at a point.
#pragma once

#include "engine/motion/ease.h"

// A value over time. In data files it is the name of an ease, or a list of keys: [time, value]
// for a smooth one, [time, value, slope], or [time, value, slope before, slope after].
class AnimationCurve {
public:
    struct Key {
        float time, value, in, out; // in and out: the slopes before and after
    };
    AnimationCurve(Ease ease = Ease::Linear) : ease(ease) {}
    explicit AnimationCurve(std::vector<Key> keys);
    static AnimationCurve EaseInOut(); // from (0, 0) to (1, 1), flat at both ends

    float Evaluate(float time) const; // before the first key and after the last one it stays level
    float Length() const { return keys.empty() ? 1 : keys.back().time; }

    friend void ReadCustom(const Json& json, AnimationCurve& curve, JsonForm form);
    friend void WriteCustom(const AnimationCurve& curve, std::string& out, JsonForm form);

private:
    std::vector<Key> keys; // without any it is the ease
    Ease ease = Ease::Linear;
};

// A colour from 0 to 1. In data files: a colour, or a list of [place, colour].
class Gradient {
public:
    struct Key {
        float place;
        Color color;
    };
    Gradient(Color color = {}) : keys{{0, color}} {}
    explicit Gradient(std::vector<Key> keys);

    Color Evaluate(float place) const;

    friend void ReadCustom(const Json& json, Gradient& gradient, JsonForm form);
    friend void WriteCustom(const Gradient& gradient, std::string& out, JsonForm form);

private:
    std::vector<Key> keys; // never empty
};
