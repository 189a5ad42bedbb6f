// What tween.cpp plays and tween_kinds.cpp makes; nothing else needs it.
#pragma once

#include "engine/log.h"
#include "engine/motion/channel.h"
#include "engine/motion/tween.h"

// What a tween is made of. They are kept and used again: while tweens run nothing is allocated.
struct TweenState {
    enum class Way {
        Straight,
        Rotation, // between two quaternions, the shortest way
        Turn,     // from a quaternion by so many degrees
        Punch,
        Shake,
        Nothing // waits
    };
    struct Call {
        Ref<Referable> owner;
        std::function<void()> call;
    };
    // A tween of a sequence.
    struct Step {
        float start, end;
        TweenState* state;
    };

    int slot = -1;
    unsigned generation = 0; // counts the tweens that have used this
    bool playing = false;
    bool finishing = false;

    // It ends with these. named: the component that the caller spoke of, moved: the one that changes.
    Ref<Object> object;
    Ref<Component> named, moved;
    bool hasNamed = false, hasMoved = false;

    Channel channel;
    std::function<void(const vec4&)> set; // in place of a channel
    Way way = Way::Straight;
    vec4 from{0}, to{0};
    int given = 4;      // how many numbers of "to" are; the others stay
    bool begun = false; // "from" is known
    bool relative = false;
    bool turns = false; // a punch or shake of a rotation

    float vibrato = 0, elasticity = 0, randomness = 0;
    bool fadeOut = true;
    float jumpHeight = 0;
    int jumps = 0;

    float duration = 0, delay = 0;
    int loops = 1;
    Loop loop = Loop::Restart;
    AnimationCurve ease = Ease::OutQuad;
    bool unscaled = false;
    double start = 0;
    std::vector<Call> onComplete;

    std::vector<Step> steps; // of a sequence, by their start
    bool isSequence = false;
    double position = -1; // in its current loop; before the first step at first
    int currentLoop = 0;
    float lastStart = 0; // of the one put in last

    static TweenState& New(const TweenTarget& target, Component* moved, float duration);
    double Now() const { return unscaled ? Clock::unscaledTime : Clock::time; }
    bool IsEndless() const { return loops == Endless && duration > 0; }
    double Length() const { return double(delay) + double(duration) * std::max(loops, 1); }
    bool IsAlive() const { return object && (!hasNamed || named) && (!hasMoved || moved); }
    bool IsOf(const TweenTarget& target) const {
        return object == target.Get() && (!target.Named() || named == target.Named() || moved == target.Named());
    }

    void Begin();
    void Play(double time); // since its start
    void Show(int loopIndex, float share);
    vec4 ValueAt(float progress, float share) const;
    vec3 Swing(float t) const;
    void PlaySequence(int loopIndex, double newPosition);
    void Seek(double newPosition);
    void Rewind();
    void Finish();
    void RaiseComplete();
    bool Try(const auto& call) const { // an error is logged, the others go on
        try {
            call();
            return true;
        } catch (...) {
            Log::ReportException("tween of " + (object ? object->Path() : "nothing"));
            return false;
        }
    }
};

inline quat Rotation(const vec4& value) { return quat(value.w, value.x, value.y, value.z); }
inline vec4 Numbers(const quat& value) { return {value.x, value.y, value.z, value.w}; }
inline quat FromDegrees(const vec3& angles) { return quat(glm::radians(angles)); }
inline vec3 Angles(const TweenValue& degrees) {
    return degrees.count == 1 ? vec3(0, 0, degrees.numbers.x) : vec3(degrees.numbers);
}
