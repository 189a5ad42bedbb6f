/*
 * Turns the JSON of a clip into tracks of keys and a sorted list of events whenever the definition
 * is read. A track's constructor splits its target into object, component and field and checks the
 * name before it reads the keys. Sampling works on the finished keys: Numbers blends between two
 * of them, while LastKey answers the one reached, for values that can't be blended.
 */
#include "engine/motion/animation_clip.h"

REFLECTION_TYPE(AnimationClip, Definition, length, loop, tracks, events)

namespace {

AnimationTrack::Key MakeKey(float time, const Json& value) {
    AnimationTrack::Key key;
    key.time = time;
    key.value = value;
    if (value.is_number()) {
        // One number fills all four, so that it can drive a whole vector: 1.2 on a scale means 1.2
        // on each axis.
        key.numbers = vec4(value.get<float>());
        key.count = 1;
    } else if (value.is_array()) {
        key.count = int(std::min<size_t>(value.size(), 4));
        reflection::ReadFloats(value, "xyzw", &key.numbers.x, 4, 2);
    } else if (value.is_string()) {
        // It may be a colour; what it is meant for decides that.
        try {
            // Text that is no colour throws and keeps its count of 0; the animator can then write
            // it only as a whole value.
            Color color;
            ReadValue(value, color);
            key.numbers = {color.r, color.g, color.b, color.a};
            key.count = 4;
        } catch (const std::exception&) {}
    }
    return key;
}

// A wrong name is found when the file is read, not when it is first played.
void CheckField(const std::string& component, const std::string& field) {
    // Only the part before the first dot is looked up: "color.a" asks for "color". A component
    // type that isn't found passes unchecked.
    auto* type = TypeInfo::Find(component);
    if (type && !type->FindField(field.substr(0, field.find('.'))))
        throw std::runtime_error(component + " has no field \"" + field + "\"");
}

} // namespace

AnimationTrack::AnimationTrack(const std::string& target, const Json& json) : target(target) {
    std::string_view left = target;
    if (left.starts_with('+')) meaning = Meaning::Added;
    if (left.starts_with('*')) meaning = Meaning::Multiplied;
    if (meaning != Meaning::Value) left.remove_prefix(1);
    if (auto colon = left.find(':'); colon != left.npos) {
        object = left.substr(0, colon);
        left.remove_prefix(colon + 1);
        optional = object.ends_with('?');
        if (optional) object.pop_back();
    }
    bool squash = left == "squash";
    if (squash) {
        meaning = Meaning::Multiplied;
        left = "Transform.scale";
    }
    // A capital letter begins a component: "Label.color.a" splits into "Label" and "color.a".
    // Otherwise the component stays empty.
    if (left[0] >= 'A' && left[0] <= 'Z') {
        component = left.substr(0, left.find('.'));
        left.remove_prefix(std::min(component.size() + 1, left.size()));
    }
    field = left;
    if (field.empty()) throw std::runtime_error("expected \"object:Component.field\"");
    CheckField(component, field);
    ReadKeys(json);
    if (!squash) return;
    for (auto& key : keys) {
        if (key.count != 1) throw std::runtime_error("a squash is a height, 1 at rest");
        // A height of 0.8 gives a width of 1.2; the count of 2 leaves z at rest.
        key.numbers = {2 - key.numbers.x, key.numbers.x, 1, 1}; // the volume stays
        key.count = 2;
    }
}

void AnimationTrack::ReadKeys(const Json& json) {
    if (!json.is_array() || json.empty() || !json[0].is_array()) { // one value all the time
        keys.push_back(MakeKey(0, json));
        return;
    }
    for (auto& row : json) {
        if (!row.is_array() || row.size() < 2 || row.size() > 3)
            throw std::runtime_error("a key is [time, value] or [time, value, ease]");
        auto& key = keys.emplace_back(MakeKey(row[0].get<float>(), row[1]));
        if (row.size() > 2) ReadValue(row[2], key.ease);
        // The first key is compared with itself. Equal times pass and make a jump.
        if (key.time < keys[std::max<size_t>(keys.size(), 2) - 2].time)
            throw std::runtime_error("keys are out of order");
        if (key.count != keys[0].count && !key.value.is_string())
            throw std::runtime_error("keys are of different kinds");
    }
}

const AnimationTrack::Key& AnimationTrack::LastKey(float time) const {
    size_t i = 0;
    while (i + 1 < keys.size() && keys[i + 1].time <= time) i++;
    return keys[i];
}

vec4 AnimationTrack::Numbers(float time) const {
    auto& from = LastKey(time);
    // The value holds before the first key and after the last. In between, LastKey has gone past
    // all keys of equal time, so the divisor below is above 0.
    if (&from == &keys.back() || time <= from.time) return from.numbers;
    auto& to = *(&from + 1);
    return glm::mix(from.numbers, to.numbers, Apply(to.ease, (time - from.time) / (to.time - from.time)));
}

void AnimationClip::AfterRead() {
    // Tells a playing animator that the tracks it points to have been rebuilt.
    revision++;
    end = length;
    readTracks.clear();
    readEvents.clear();
    for (auto& [target, keys] : tracks.items()) {
        try {
            readTracks.emplace_back(target, keys);
        } catch (const std::exception& error) {
            throw std::runtime_error("track \"" + target + "\": " + error.what());
        }
        end = std::max(end, readTracks.back().Length());
    }
    for (auto& [method, times] : events.items())
        for (auto& time : times.is_array() ? times : Json::array({times})) {
            if (!time.is_number() && time != "end")
                throw std::runtime_error("event " + method + ": expected a time or \"end\"");
            // A later time is pulled back to the end: in a clip that ends at 0.3, an event at 0.5
            // would otherwise not be reached.
            readEvents.push_back({time == "end" ? end : std::min(time.get<float>(), end), method});
        }
    std::stable_sort(readEvents.begin(), readEvents.end(), [](auto& a, auto& b) { return a.time < b.time; });
}
