// An animation as an author writes it: which fields move when, and which methods are called.
//
//     {"type": "AnimationClip",
//      "tracks": {"Transform.scale": [[0, 0.8], [0.28, 1, "OutBack"]],
//                 "Panel/Title:Label.color.a": [[0.1, 0], [0.3, 1]],
//                 "+RectTransform.at.y": [[0, -900], [0.35, 0, "OutCubic"]]},
//      "events": {"AnimatorInvokeOpen": "end"}}
//
// docs/animation.md tells all of it.
#pragma once

#include "engine/definition.h"
#include "engine/json.h"
#include "engine/motion/ease.h"

// One field over time.
class AnimationTrack {
public:
    enum class Meaning {
        Value,
        Added,     // "+": to what the field is without the animation
        Multiplied // "*"
    };
    struct Key {
        float time = 0;
        Json value;
        vec4 numbers{0};             // the value, where it is made of numbers
        int count = 0;               // of them
        Ease ease = Ease::InOutSine; // on the way to this key
    };
    AnimationTrack(const std::string& target, const Json& keys);

    std::string target;    // as the file has it
    std::string object;    // a path below the animator's object, or empty for that one
    bool optional = false; // "Hat?:...": not every figure has one
    std::string component; // empty for whichever has such a field
    std::string field;
    Meaning meaning = Meaning::Value;

    float Length() const { return keys.back().time; }
    int Count() const { return keys.front().count; }
    vec4 Numbers(float time) const;
    const Key& LastKey(float time) const; // that was reached by then

private:
    void ReadKeys(const Json& json);

    std::vector<Key> keys; // never empty
};

class AnimationClip : public Definition {
public:
    struct Event {
        float time;
        std::string method;
    };
    float Length() const { return end; }
    bool Loops() const { return loop; }
    const std::vector<AnimationTrack>& Tracks() const { return readTracks; }
    const std::vector<Event>& Events() const { return readEvents; } // by their time
    int Revision() const { return revision; }                       // changes when the file is read again

    REFLECTED_TYPE(AnimationClip)
    void AfterRead();

private:
    float length = 0; // where it is more than that of the longest track
    bool loop = false;
    Json tracks = Json::object(), events = Json::object();
    std::vector<AnimationTrack> readTracks;
    std::vector<Event> readEvents;
    float end = 0;
    int revision = 0;
};
