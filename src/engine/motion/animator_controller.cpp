/*
 * Reads and writes conditions as text and prepares a controller for the animators that share it.
 * AfterRead gathers the parameters and brings the three ways to write a transition into one list,
 * checked so that an animator can follow it. A controller with a base has no states of its own: it
 * passes questions about states and parameters on and only puts other clips in place.
 */
#include "engine/motion/animator_controller.h"

#include <sstream>

#include "engine/json.h"

REFLECTION(AnimatorState, void, clip, speed, speedBy, offsetBy, on, then, blend)
REFLECTION(AnimatorTransition, void, from, to, when, exit, blend)
REFLECTION_TYPE(AnimatorController, Definition, base, clips, start, parameters, states, transitions)

void ReadCustom(const Json& json, AnimatorCondition& condition, JsonForm) {
    condition.parts.clear();
    std::istringstream words(json.get<std::string>());
    for (std::string word; words >> word;) {
        // Joins parts only after the first one. "walking and !hurt" gives walking with '=' and
        // hurt with '!'.
        if (!condition.parts.empty() && word == "and") continue;
        bool isNot = word.starts_with('!');
        auto& part = condition.parts.emplace_back(AnimatorCondition::Part{word.substr(isNot), isNot ? '!' : '='});
        // Looks past the blanks for a sign without taking it. Words are split at blanks, so one
        // has to stand before the sign.
        if ((words >> std::ws).peek() != '<' && words.peek() != '>') continue;
        words >> part.relation >> part.limit;
        // Refuses a sign without a number after it, and a '!' together with a comparison.
        if (!words || isNot) throw std::runtime_error("expected a condition such as \"speed > 0.5\"");
    }
}

// The reverse of ReadCustom: a part with '=' is written as the bare name, which reads back as the
// same.
void WriteCustom(const AnimatorCondition& condition, std::string& out, JsonForm) {
    std::ostringstream text;
    for (auto& part : condition.parts) {
        if (&part != &condition.parts.front()) text << " and ";
        if (part.relation == '!') text << '!';
        text << part.parameter;
        if (part.relation == '<' || part.relation == '>') text << ' ' << part.relation << ' ' << part.limit;
    }
    WriteText(text.str(), out);
}

const AnimatorState* AnimatorController::FindState(std::string_view stateName) const {
    if (base) return base->FindState(stateName);
    auto found = states.find(std::string(stateName));
    return found == states.end() ? nullptr : &found->second;
}

const AnimatorController::Parameter* AnimatorController::FindParameter(std::string_view parameterName) const {
    if (base) return base->FindParameter(parameterName);
    auto found = allParameters.find(parameterName);
    return found == allParameters.end() ? nullptr : &found->second;
}

const AnimationClip* AnimatorController::ClipOf(const AnimatorState& state) const {
    // The base answers first, with its own replacements made, and the name of that clip is then
    // looked up here. With bases in a row, the outer controller therefore replaces what the inner
    // one has chosen.
    auto* clip = base ? base->ClipOf(state) : state.clip.get();
    if (!clip) return nullptr;
    auto found = clips.find(clip->name);
    return found == clips.end() ? clip : found->second.get();
}

const AnimationClip* AnimatorController::FindClip(std::string_view clipName) const {
    // A replacement is found by its own name or by the one it stands in for, before the base is
    // asked. Without a base, the name of a state also finds its clip.
    for (auto& [replaced, clip] : clips)
        if (clip && (clip->name == clipName || replaced == clipName)) return clip.get();
    if (base) return base->FindClip(clipName);
    for (auto& [stateName, state] : states)
        if (state.clip && (state.clip->name == clipName || stateName == clipName)) return state.clip.get();
    return nullptr;
}

// A name is a trigger unless something shows that it is a truth or a number.
void AnimatorController::Mention(const AnimatorCondition& condition) {
    for (auto& part : condition.parts) {
        // A parameter that is already known keeps its value and kind; a new one starts at 0 as a
        // trigger.
        auto& parameter = allParameters.try_emplace(part.parameter, Parameter{0, true}).first->second;
        // One '<', '>' or '!' in some condition is enough, whatever the order in which they are
        // mentioned.
        if (part.relation != '=') parameter.trigger = false;
    }
}

void AnimatorController::AfterRead() {
    revision++;
    if (base) {
        if (!states.empty() || !transitions.empty())
            throw std::runtime_error("what has a base only names the clips that it replaces");
        // Asks the base by the same rules as FindClip, so the name of a state passes too.
        for (auto& [replaced, clip] : clips)
            if (!base->FindClip(replaced)) throw std::runtime_error("the base has no clip \"" + replaced + "\"");
        return;
    }
    allParameters.clear();
    // What is declared is no trigger, and being entered first it isn't changed by the names found
    // later.
    for (auto& [key, first] : parameters)
        allParameters[key] = {first.is_boolean() ? float(first.get<bool>()) : first.get<float>(), false};

    allTransitions.clear();
    for (auto& [stateName, state] : states) {
        state.name = stateName;
        // Starts at 1, so that a state runs at its own speed until the parameter is set.
        if (!state.speedBy.empty()) allParameters.try_emplace(state.speedBy, Parameter{1, false});
        if (!state.offsetBy.empty()) allParameters.try_emplace(state.offsetBy);
        // The order of the list decides which open transition is taken: first each state's "on",
        // which leads there from anywhere, then the written transitions, then each "then".
        if (!state.on.parts.empty()) allTransitions.push_back({"", stateName, state.on, {}, {}});
    }
    allTransitions.insert(allTransitions.end(), transitions.begin(), transitions.end());
    // An exit of 1 without a condition leaves when the clip has ended.
    for (auto& [stateName, state] : states)
        if (!state.then.empty()) allTransitions.push_back({stateName, state.then, {}, 1, {}});

    for (auto& transition : allTransitions) {
        // Enters each parameter that a condition names, which lets the animator use the result of
        // FindParameter here without checking it for null.
        Mention(transition.when);
        for (auto& name : {transition.from, transition.to})
            if (!name.empty() && !states.contains(name)) throw std::runtime_error("there is no state \"" + name + "\"");
        // With neither of them, the transition would be open all the time.
        if (transition.when.parts.empty() && !transition.exit)
            throw std::runtime_error("the way to \"" + transition.to + "\" has neither \"when\" nor \"exit\"");
    }
    if (!states.contains(start)) throw std::runtime_error("\"start\" names no state");
}
