// A state machine of animations, as data: which clip plays in which state, and what leads from
// one state to the next.
//
//     {"type": "AnimatorController", "start": "idle",
//      "states": {"idle":   {"clip": "Animations/Slime/Idle"},
//                 "walk":   {"clip": "Animations/Slime/Hop"},
//                 "attack": {"clip": "Animations/Slime/Attack", "on": "attack", "then": "idle"}},
//      "transitions": [{"from": "idle", "to": "walk", "when": "walking", "blend": 0.1},
//                      {"from": "walk", "to": "idle", "when": "!walking", "blend": 0.1}]}
//
// docs/animation.md tells all of it.
#pragma once

#include "engine/motion/animation_clip.h"

// "attack", "!walking", "speed > 0.5", or several of them with "and" between.
struct AnimatorCondition {
    struct Part {
        std::string parameter;
        char relation; // '=' (holds), '!' (doesn't), '<' or '>'
        float limit = 0;
    };
    std::vector<Part> parts;
};
void ReadCustom(const Json& json, AnimatorCondition& condition, JsonForm form);
void WriteCustom(const AnimatorCondition& condition, std::string& out, JsonForm form);

struct AnimatorState {
    std::string name;
    Shared<AnimationClip> clip;
    float speed = 1;
    std::string speedBy;                  // a number that speed is multiplied by
    std::string offsetBy;                 // a number from 0 to 1: the share of the clip by which this one is ahead
    AnimatorCondition on;                 // leads here from anywhere
    std::string then;                     // the state that follows at the clip's end
    float blend = 0;                      // seconds of coming here, unless a transition tells its own
    static constexpr size_t unlisted = 1; // the name, the key of the list

    REFLECTED(AnimatorState)
};

struct AnimatorTransition {
    std::string from, to; // from: empty for any state
    AnimatorCondition when;
    std::optional<float> exit; // the share of the clip that has to be over
    std::optional<float> blend;

    REFLECTED(AnimatorTransition)
};

class AnimatorController : public Definition {
public:
    struct Parameter {
        float first = 0;      // its value at the beginning; truths are 0 or 1
        bool trigger = false; // goes out as soon as it has led somewhere
    };
    const std::string& Start() const { return base ? base->Start() : start; }
    const AnimatorState* FindState(std::string_view stateName) const;
    const std::vector<AnimatorTransition>& Transitions() const { return base ? base->Transitions() : allTransitions; }
    const Parameter* FindParameter(std::string_view parameterName) const;

    // What plays in a state here: the clip of the base, or the one that stands in for it.
    const AnimationClip* ClipOf(const AnimatorState& state) const;
    // By its own name, by the name that it stands in for, or by that of its state.
    const AnimationClip* FindClip(std::string_view clipName) const;

    int Revision() const { return revision + (base ? base->Revision() : 0); } // changes when a file is read again

    // clips: what plays instead of the base's clips, by their names. parameters: truths and
    // numbers, where they begin with something else than false and 0, or nothing else shows
    // that a name in a condition is no trigger.
    REFLECTED_TYPE(AnimatorController)
    void AfterRead();

private:
    void Mention(const AnimatorCondition& condition);

    int revision = 0;
    Shared<AnimatorController> base;
    std::map<std::string, Shared<AnimationClip>> clips;
    std::string start;
    std::map<std::string, Json> parameters;
    std::map<std::string, AnimatorState> states;
    std::vector<AnimatorTransition> transitions;
    std::vector<AnimatorTransition> allTransitions; // with those that states tell themselves
    std::map<std::string, Parameter, std::less<>> allParameters;
};
