// Plays the animations of an object as its controller says, and tells the components beside it
// when a clip calls for them.
#pragma once

#include "engine/motion/animator_controller.h"
#include "engine/motion/channel.h"

// Its fields are its own as long as something moves them. Once a clip has ended and holds still,
// code and tweens may change them; what was set meanwhile counts as the state without animation.
class Animator : public Component {
public:
    REFLECTED_TYPE(Animator)
    ~Animator() override { Animator::OnDisable(); }

    Shared<AnimatorController> controller; // set another one with SetController
    float speed = 1;                       // 0 stands still
    bool unscaled = false;                 // doesn't follow the time scale

    // A trigger stays set until it leads somewhere or is cleared.
    void SetTrigger(std::string_view name) { Set(name, 1); }
    void ResetTrigger(std::string_view name) { Set(name, 0); }
    void SetBool(std::string_view name, bool value) { Set(name, value ? 1.f : 0.f); }
    void SetFloat(std::string_view name, float value) { Set(name, value); }
    float GetFloat(std::string_view name) const;
    bool GetBool(std::string_view name) const { return GetFloat(name) != 0; }

    void Play(std::string_view state, float normalizedTime = 0); // at once
    std::string_view CurrentState() const { return state ? std::string_view(state->name) : ""; }
    float NormalizedTime() const; // of the current state, 0 to 1
    float Length() const;         // of the current state in seconds, at the speed that it has now

    // The state goes on where it is if the new one has it too.
    void SetController(Shared<AnimatorController> newController);
    // Begins anew with the first state. After children were swapped it finds the fields of the new ones.
    void Rebind();

    static void StepAll(); // of a frame

protected:
    void Awake() override {
        if (!state) Rebind(); // unless told to play something while it slept
    }
    void OnEnable() override;
    void OnDisable() override;

private:
    // A field that clips of this animator move: numbers, or any other kind of value.
    struct Bound {
        std::string key; // object, component and field
        Ref<Component> component;
        Channel channel;
        const ::Field* field = nullptr;        // of another kind of value
        const AnimationTrack* track = nullptr; // that moves it now
        bool held = false;                     // by the current clip, or on its way back from the last one
        vec4 rest{0}, written{0}, blendFrom{0};
        Json restValue;
        const Json* shown = nullptr;
    };

    void Set(std::string_view parameter, float value);
    void Step(float seconds);
    bool Advance(float& seconds); // answers whether another state was entered, with time left for it
    void PlayClip(float duration);
    void RaiseEvents(float until);
    void Call(std::string method);
    bool Holds(const AnimatorCondition& condition) const;
    bool IsOpen(const AnimatorTransition& transition) const;
    void Take(const AnimatorTransition& transition);

    void Enter(const AnimatorState& next, float share, float blendTime);
    void Show();
    void ShowNumbers(Bound& bound, float weight);
    void ShowValue(Bound& bound);
    float StateSpeed() const;
    Bound* Bind(const AnimationTrack& track);

    Shared<AnimatorController> playing;  // as it was when the state was entered
    int revision = 0;                    // of what is playing
    std::optional<AnimatorState> state;  // a copy: the files may be read again at any time
    const AnimationClip* clip = nullptr; // none in an empty state
    float time = 0;                      // in the clip
    bool fresh = true;                   // events at this very time are still to come
    bool settled = false;                // nothing moves any more
    bool stirred = false;                // a parameter was set: something may lead on
    int entries = 0;                     // of states: tells whether a call has led elsewhere
    float blend = 0, blendLength = 0;

    std::vector<std::pair<std::string, float>> parameters; // that were set
    std::vector<Bound> bounds;
};
