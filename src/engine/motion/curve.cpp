/*
 * Evaluates curves and gradients between sorted keys, and reads and writes both as JSON. The
 * constructors throw when keys are missing or out of order, and the search for the stretch around
 * a place relies on that. A curve with keys is a cubic through values and slopes, without keys it
 * is an ease; a gradient mixes its colours evenly. Slopes that the data leaves out are worked out
 * once, while reading.
 */
#include "engine/motion/curve.h"

#include "engine/json.h"

namespace {

template <class Key> void RequireOrder(const std::vector<Key>& keys, auto place) {
    if (keys.empty()) throw std::runtime_error("expected at least one key");
    // Equal places are let through: two keys at the same time make a jump.
    for (size_t i = 1; i < keys.size(); i++)
        if (place(keys[i]) < place(keys[i - 1])) throw std::runtime_error("keys are out of order");
}

// The key that begins the stretch around a place.
template <class Key> size_t StretchAt(const std::vector<Key>& keys, float place, auto placeOf) {
    // Stops at the last key but one, so that a key follows. Of keys at 0, 1, 1 and 2, the place 1
    // gives index 2, past the jump, so callers that stay below the last key never divide by a
    // length of zero.
    size_t i = 0;
    while (i + 2 < keys.size() && placeOf(keys[i + 1]) <= place) i++;
    return i;
}

constexpr auto timeOf = [](auto& key) { return key.time; };
constexpr auto placeOf = [](auto& key) { return key.place; };

// Level at peaks and ends of a rise, so that the curve never leaves the range of its keys.
float SmoothSlope(const std::vector<AnimationCurve::Key>& keys, size_t i) {
    auto slope = [&](size_t from) {
        float time = keys[from + 1].time - keys[from].time;
        return time > 0 ? (keys[from + 1].value - keys[from].value) / time : 0;
    };
    if (keys.size() < 2) return 0;
    if (i == 0) return slope(0);
    if (i + 1 == keys.size()) return slope(i - 1);
    float before = slope(i - 1), after = slope(i);
    // The harmonic mean leans towards the flatter side: slopes of 1 and 3 give 1.5. Where the
    // direction turns or one side is level, it is 0.
    return before * after <= 0 ? 0 : 2 * before * after / (before + after);
}

} // namespace

AnimationCurve::AnimationCurve(std::vector<Key> newKeys) : keys(std::move(newKeys)) { RequireOrder(keys, timeOf); }

AnimationCurve AnimationCurve::EaseInOut() { return AnimationCurve({{0, 0, 0, 0}, {1, 1, 0, 0}}); }

float AnimationCurve::Evaluate(float time) const {
    // Without keys the time is taken as a share from 0 to 1.
    if (keys.empty()) return Apply(ease, std::clamp(time, 0.f, 1.f));
    // These two lines also answer for a curve of one key, so below there are at least two.
    if (time <= keys.front().time) return keys.front().value;
    if (time >= keys.back().time) return keys.back().value;
    size_t i = StretchAt(keys, time, timeOf);
    auto &from = keys[i], &to = keys[i + 1];
    float length = to.time - from.time;
    float t = (time - from.time) / length, rest = 1 - t;
    // A cubic Hermite curve. Slopes are per unit of time, hence the factor length. Halfway it
    // gives the mean of both values plus length * (out - in) / 8.
    return from.value * rest * rest * (1 + 2 * t) + to.value * t * t * (3 - 2 * t) +
           length * t * rest * (from.out * rest - to.in * t);
}

void ReadCustom(const Json& json, AnimationCurve& curve, JsonForm form) {
    if (json.is_string()) {
        ReadValue(json, curve.ease, form);
        // Keys would win over the ease in Evaluate, so old ones have to go.
        curve.keys.clear();
        return;
    }
    auto rows = json.get<std::vector<std::vector<float>>>();
    std::vector<AnimationCurve::Key> keys;
    for (auto& row : rows) {
        if (row.size() < 2 || row.size() > 4) throw std::runtime_error("a key is [time, value] and up to two slopes");
        keys.push_back({row[0], row[1], 0, 0});
    }
    // A second pass, since a smooth slope looks at the keys on both sides.
    for (size_t i = 0; i < rows.size(); i++) {
        keys[i].in = rows[i].size() > 2 ? rows[i][2] : SmoothSlope(keys, i);
        keys[i].out = rows[i].size() > 3 ? rows[i][3] : keys[i].in;
    }
    // The order is checked here, before the assignment, so bad data leaves the old curve as it
    // was.
    curve = AnimationCurve(std::move(keys));
}

void WriteCustom(const AnimationCurve& curve, std::string& out, JsonForm) {
    // Slopes that were worked out are written like given ones, so they are read back as fixed
    // numbers.
    if (curve.keys.empty()) return WriteText(NameOf(curve.ease), out);
    std::vector<std::array<float, 4>> rows;
    for (auto& key : curve.keys) rows.push_back({key.time, key.value, key.in, key.out});
    out += WriteValue(rows);
}

Gradient::Gradient(std::vector<Key> newKeys) : keys(std::move(newKeys)) { RequireOrder(keys, placeOf); }

Color Gradient::Evaluate(float place) const {
    if (place <= keys.front().place) return keys.front().color;
    if (place >= keys.back().place) return keys.back().color;
    size_t i = StretchAt(keys, place, placeOf);
    return Lerp(keys[i].color, keys[i + 1].color, (place - keys[i].place) / (keys[i + 1].place - keys[i].place));
}

void ReadCustom(const Json& json, Gradient& gradient, JsonForm form) {
    std::vector<Gradient::Key> keys;
    // Only an array that begins with an array is a list of keys. All else is read as one colour at
    // place 0, which Evaluate then gives everywhere.
    if (json.is_array() && !json.empty() && json[0].is_array()) {
        for (auto& row : json) {
            reflection::RequireArray(row, 2);
            auto& key = keys.emplace_back();
            ReadValue(row[0], key.place, form);
            ReadValue(row[1], key.color, form);
        }
    } else ReadValue(json, keys.emplace_back().color, form);
    gradient = Gradient(std::move(keys));
}

void WriteCustom(const Gradient& gradient, std::string& out, JsonForm) {
    out += '[';
    for (auto& key : gradient.keys) {
        // The last character is '[' before the first key and ']' after each one, so the comma
        // comes only between keys.
        if (out.back() == ']') out += ',';
        out += '[';
        WriteNumber(key.place, out);
        out += ',' + WriteValue(key.color) + ']';
    }
    out += ']';
}
