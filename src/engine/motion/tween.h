// Tweens: something moves from here to there by itself.
//
//     Tween::Scale(icon, 1.2f, 0.3f).From(0).Ease(Ease::OutBack).Delay(0.1f);
//     Tween::Fade(note, 0, 0.5f).OnComplete(this, &Shop::HideNote);
//     co_await Tween::MoveLocal(token, {0, 0}, 0.2f);
//
// A tween starts by itself and ends by itself: at its time, with its target, or when it is
// killed. Its first value is what it finds at its start, unless From names another. It moves
// with the game's clock after the Updates of a frame, before tasks go on and LateUpdate runs.
#pragma once

#include "engine/motion/curve.h"
#include "engine/object.h"

class Channel;
class Tween;
struct TweenState;

enum class Loop {
    Restart,    // from the start again
    YoYo,       // there and back; each way counts as a loop
    Incremental // on from where the last one ended
};
REFLECT_ENUM(Loop, Restart, YoYo, Incremental)

constexpr int Endless = -1;

// Whose tweens are meant: all of an object, or those of one component of it.
class TweenTarget {
public:
    TweenTarget(Object& object) : object(&object) {}
    TweenTarget(Object* object) : object(object) {}
    TweenTarget(Component& component) : object(&component.GetObject()), component(&component) {}
    TweenTarget(Component* component) : object(component ? &component->GetObject() : nullptr), component(component) {}
    template <class T> TweenTarget(const Ref<T>& target) : TweenTarget(target.Get()) {}

    Object* Get() const { return object; }
    Component* Named() const { return component; }

private:
    Object* object;
    Component* component = nullptr;
};

// Numbers of any kind; a single one stands for all of them.
struct TweenValue {
    vec4 numbers{0};
    int count; // how many of them are given

    template <class T>
        requires std::is_arithmetic_v<T>
    TweenValue(T number) : numbers(float(number)), count(1) {}
    TweenValue(float x, float y) : numbers(x, y, 0, 0), count(2) {}
    TweenValue(float x, float y, float z) : numbers(x, y, z, 0), count(3) {}
    TweenValue(vec2 value) : numbers(value, 0, 0), count(2) {}
    TweenValue(vec3 value) : numbers(value, 0), count(3) {}
    TweenValue(vec4 value) : numbers(value), count(4) {}
    TweenValue(Color value) : numbers(value.r, value.g, value.b, value.a), count(4) {}
};

// A handle: copy it, keep it, ask it. Once the tween has ended all it does is nothing.
class Tween {
public:
    Tween() = default;

    // ---- places. With a vec2 the depth stays as it is.
    static Tween Move(TweenTarget target, TweenValue to, float duration); // in the world
    static Tween MoveLocal(TweenTarget target, TweenValue to, float duration);
    static Tween MoveLocalX(TweenTarget target, float to, float duration);
    static Tween MoveLocalY(TweenTarget target, float to, float duration);
    static Tween MoveLocalZ(TweenTarget target, float to, float duration);
    static Tween MoveAnchored(TweenTarget target, vec2 to, float duration);
    static Tween MoveAnchoredX(TweenTarget target, float to, float duration);
    static Tween MoveAnchoredY(TweenTarget target, float to, float duration);
    static Tween Size(TweenTarget target, vec2 to, float duration);
    // Along a Bezier curve in the world to something that may move meanwhile; see spline.h.
    static Tween Fly(TweenTarget target, TweenTarget goal, vec3 control1, vec3 control2, float duration);

    // ---- scale and rotation. A single number is the scale on all axes, or degrees around z.
    static Tween Scale(TweenTarget target, TweenValue to, float duration);
    static Tween Rotate(TweenTarget target, TweenValue degrees, float duration); // local, the shortest way
    static Tween Rotate(TweenTarget target, quat to, float duration);
    static Tween RotateWorld(TweenTarget target, quat to, float duration);
    static Tween Turn(TweenTarget target, TweenValue degrees, float duration); // on from here, any number of turns

    // ---- looks
    static Tween Tint(TweenTarget target, Color to, float duration);    // of an image, a label ...
    static Tween Fade(TweenTarget target, float alpha, float duration); // of a canvas group, else of the picture
    static Tween Fill(TweenTarget target, float amount, float duration);
    static Tween FlexibleSize(TweenTarget target, vec2 to, float duration); // of a layout element
    static Tween Scroll(TweenTarget target, TweenValue to,
                        float duration); // of a scroll view, 0 to 1; a single number is the height

    // ---- anything else
    // T: a number, a vector or a colour.
    template <class T> static Tween Value(TweenTarget owner, T from, std::type_identity_t<T> to, float duration,
                                          std::type_identity_t<std::function<void(T)>> set);
    static Tween Wait(TweenTarget owner, float duration);

    // ---- swings around the present state and back to it. vibrato: swings in a second;
    // elasticity: how far it also swings to the other side, 0 to 1. A single number is the
    // strength on all axes (of a position: x and y; of a rotation: z).
    static Tween PunchPosition(TweenTarget target, TweenValue strength, float duration, int vibrato = 10,
                               float elasticity = 1);
    static Tween PunchRotation(TweenTarget target, TweenValue degrees, float duration, int vibrato = 10,
                               float elasticity = 1);
    static Tween PunchScale(TweenTarget target, TweenValue strength, float duration, int vibrato = 10,
                            float elasticity = 1);
    // randomness: by how many degrees each swing may leave the line of the last, 0 to 180.
    static Tween ShakePosition(TweenTarget target, TweenValue strength, float duration, int vibrato = 10,
                               float randomness = 90, bool fadeOut = true);
    static Tween ShakeRotation(TweenTarget target, TweenValue degrees, float duration, int vibrato = 10,
                               float randomness = 90, bool fadeOut = true);

    // ---- how it moves. Say it in the frame in which the tween was made.
    Tween From(TweenValue start) const; // applied at once, also before a delay
    Tween Relative() const;             // the goal is counted from the start
    Tween Ease(::Ease ease) const;      // OutQuad unless told
    Tween Ease(AnimationCurve curve) const;
    Tween Delay(float seconds) const;                        // before the first loop
    Tween Loops(int count, Loop loop = Loop::Restart) const; // or Endless
    Tween Jump(float height, int count = 1) const;           // hops on its way, upwards
    Tween Unscaled() const;                                  // doesn't follow the time scale
    // When it has come to its end; not when it was killed. Never runs once its owner is gone.
    Tween OnComplete(Referable* owner, std::function<void()> call) const;
    template <class T, class U> Tween OnComplete(T* owner, void (U::*method)()) const {
        U* target = owner;
        return OnComplete(static_cast<Referable*>(owner), [target, method] { (target->*method)(); });
    }

    // ---- while it runs
    bool IsPlaying() const; // also during the delay
    void Kill() const;      // stays where it is
    void Complete() const;  // jumps to its end; an endless one is killed

    static void KillAll(TweenTarget target);
    static void CompleteAll(TweenTarget target); // and endless ones are killed
    static bool IsAnyPlaying(TweenTarget target);

    // co_await tween: until it has ended, in whatever way.
    Until operator co_await() const {
        return Until([tween = *this] { return !tween.IsPlaying(); });
    }

    static void Step(); // of a frame
    static void Clear();

protected:
    Tween(TweenState& state);
    friend class Sequence;
    static Tween MakeValue(TweenTarget owner, TweenValue from, TweenValue to, float duration,
                           std::function<void(const vec4&)> set);
    TweenState* Get() const; // none once it has ended

    int slot = -1;
    unsigned generation = 0;
};

// Tweens, calls and waits one after another, as one tween: with its own loops, delay, ease and
// end. What is put into it belongs to it from then on.
//
//     Sequence(this).Append(Tween::Scale(star, 1, 0.2f)).Wait(0.5f).Call(this, &Badge::Shine);
class Sequence : public Tween {
public:
    explicit Sequence(TweenTarget owner);

    Sequence Append(const Tween& tween) const; // after all that is there
    Sequence Join(const Tween& tween) const;   // together with the one appended last
    Sequence Insert(float time, const Tween& tween) const;
    Sequence Wait(float seconds) const;
    Sequence Call(Referable* owner, std::function<void()> call) const;
    template <class T, class U> Sequence Call(T* owner, void (U::*method)()) const {
        U* target = owner;
        return Call(static_cast<Referable*>(owner), [target, method] { (target->*method)(); });
    }
};

template <class T> Tween Tween::Value(TweenTarget owner, T from, std::type_identity_t<T> to, float duration,
                                      std::type_identity_t<std::function<void(T)>> set) {
    return MakeValue(owner, from, to, duration, [set = std::move(set)](const vec4& value) {
        if constexpr (std::is_arithmetic_v<T>) set(T(value.x));
        else if constexpr (std::is_same_v<T, Color>) set(Color{value.x, value.y, value.z, value.w});
        else set(T(value));
    });
}
