/*
 * Steps the animators that are switched on, once per call of StepAll. Step spends the time of the
 * frame in Advance, which plays the clip, raises its events and takes transitions; Show then
 * writes the result into the bound fields. States are entered through Enter, which ties the clip's
 * tracks to fields and remembers what those hold at rest. Events call methods of components, and
 * these may play another state in the middle of a step, so the code that raises them compares the
 * entries counter before and after and stops if it has changed.
 */
#include "engine/motion/animator.h"

#include "engine/log.h"

REFLECTION_TYPE(Animator, Component, controller, speed, unscaled)

namespace {

// In the order in which they were switched on; one that is switched off leaves a gap until the
// end of the frame.
std::vector<Animator*>& Active() {
    static std::vector<Animator*> active;
    return active;
}

Component* FindComponent(const Object& object, const AnimationTrack& track) {
    auto field = track.field.substr(0, track.field.find('.'));
    for (auto& component : object.Components()) {
        // Without a component name the first one that has the field wins. With a name the base
        // types are searched too, so a track may name a base class.
        if (track.component.empty() && component->GetType().FindField(field)) return component.get();
        for (auto* type = &component->GetType(); type; type = type->Base())
            if (type->name == track.component) return component.get();
    }
    return nullptr;
}

} // namespace

void Animator::OnEnable() { Active().push_back(this); }

// Leaves a gap instead of erasing, because this may run inside StepAll, whose indices must stay
// valid.
void Animator::OnDisable() { std::replace(Active().begin(), Active().end(), this, static_cast<Animator*>(nullptr)); }

void Animator::StepAll() {
    auto& active = Active();
    // The count is taken beforehand, so what is switched on during the pass waits for the next
    // one. Access goes by index since the vector may grow meanwhile.
    for (size_t i = 0, count = active.size(); i < count; i++) {
        auto* animator = active[i];
        if (!animator) continue;
        try {
            animator->Step(animator->unscaled ? Clock::unscaledDeltaTime : Clock::deltaTime);
        } catch (...) {
            Log::ReportException(animator->GetObject().Path() + " Animator");
        }
    }
    std::erase(active, nullptr);
}

// ---- parameters

float Animator::GetFloat(std::string_view name) const {
    // A value that was set wins over the controller's first value; an unknown name gives 0.
    for (auto& [parameter, value] : parameters)
        if (parameter == name) return value;
    auto* parameter = controller ? controller->FindParameter(name) : nullptr;
    return parameter ? parameter->first : 0;
}

void Animator::Set(std::string_view name, float value) {
    if (!controller || !controller->FindParameter(name))
        return Log::Warning(GetObject().Path() + ": " + (controller ? controller->path : "no controller") +
                            " has no parameter \"" + std::string(name) + "\"");
    float before = GetFloat(name);
    if (before == value) return;
    auto found = std::find_if(parameters.begin(), parameters.end(), [&](auto& each) { return each.first == name; });
    if (found != parameters.end()) found->second = value;
    else parameters.emplace_back(name, value);
    // Wakes a settled animator, which Step would otherwise skip. Setting the same value again has
    // returned above and wakes nothing.
    stirred = true;
    // A changed offset moves the running clip by the difference: from 0.2 to 0.5 in a clip of 2
    // seconds is 0.6 seconds ahead. The added 1 is a whole round, which keeps the sum from going
    // negative when the offset falls by up to 1.
    if (state && clip && state->offsetBy == name && clip->Length() > 0)
        time = std::fmod(time + (value - before + 1) * clip->Length(), clip->Length());
}

bool Animator::Holds(const AnimatorCondition& condition) const {
    // A condition without parts holds, which the transitions made from a state's "then" rely on.
    return std::all_of(condition.parts.begin(), condition.parts.end(), [&](auto& part) {
        float value = GetFloat(part.parameter);
        switch (part.relation) {
        case '<': return value < part.limit;
        case '>': return value > part.limit;
        // '=' wants a value other than 0, '!' wants 0.
        default: return (value != 0) == (part.relation == '=');
        }
    });
}

// ---- states

void Animator::SetController(Shared<AnimatorController> newController) {
    controller = std::move(newController);
    auto* same = controller && state ? controller->FindState(state->name) : nullptr;
    if (!same) return Rebind();
    // Must be read before Enter, which replaces the clip and the time that it is worked out from.
    float share = NormalizedTime();
    bool wasFresh = fresh;
    Enter(*same, share, 0);
    // Enter marks the moment as fresh; putting the old mark back keeps events that were already
    // raised here from being raised twice.
    fresh = wasFresh;
}

void Animator::Rebind() {
    for (auto& bound : bounds) bound.track = nullptr; // everything back to where it rests
    blendLength = 0;
    // With no tracks and no blend this writes the resting values, so it has to come before the
    // bounds that hold them are cleared.
    Show();
    bounds.clear();
    // Counts even if no state follows, so that a step in progress notices that its state is gone.
    entries++;
    state.reset();
    clip = nullptr;
    if (!controller) return;
    auto* first = controller->FindState(controller->Start());
    if (!first) return; // the controller's own error has been reported
    Enter(*first, 0, 0);
    Show();
}

void Animator::Play(std::string_view stateName, float normalizedTime) {
    auto* next = controller ? controller->FindState(stateName) : nullptr;
    if (!next)
        return Log::Error(GetObject().Path() + ": " + (controller ? controller->path : "no controller") +
                          " has no state \"" + std::string(stateName) + "\"");
    Enter(*next, normalizedTime, 0);
    // Starting further in skips the events at that very moment: played from 1, a clip that doesn't
    // loop stands at its end without raising its "end" event.
    fresh = normalizedTime <= 0;
    Show();
}

// A state without a clip or length counts as finished.
float Animator::NormalizedTime() const { return clip && clip->Length() > 0 ? time / clip->Length() : 1; }

float Animator::StateSpeed() const {
    return state->speedBy.empty() ? state->speed : state->speed * GetFloat(state->speedBy);
}

float Animator::Length() const {
    if (!clip) return 0;
    float rate = StateSpeed();
    // A clip of 2 seconds at a rate of 4 takes 0.5. At a rate of 0 or less the plain length is
    // given.
    return rate > 0 ? clip->Length() / rate : clip->Length();
}

void Animator::Enter(const AnimatorState& next, float share, float blendTime) {
    entries++;
    playing = controller;
    state = next;
    clip = controller->ClipOf(next);
    // Step compares this sum to find out whether the controller or the clip was read again.
    revision = controller->Revision() + (clip ? clip->Revision() : 0);
    time = 0;
    if (clip) {
        if (!next.offsetBy.empty()) share += GetFloat(next.offsetBy);
        // A loop keeps the fraction, so 1.25 starts at a quarter; other clips stop at either end.
        time = clip->Length() * (clip->Loops() ? share - std::floor(share) : std::clamp(share, 0.f, 1.f));
    }
    fresh = true;
    settled = false;
    blend = 0;
    blendLength = blendTime;

    for (auto& bound : bounds) {
        bound.track = nullptr;
        // Blending starts from what the field shows now, even in the middle of an earlier blend. A
        // field that the new clip doesn't move stays held without a track, and Show leads it back
        // to rest.
        if (bound.held && bound.component && !bound.field) bound.blendFrom = bound.channel.Get();
    }
    if (!clip) return;
    for (auto& track : clip->Tracks()) {
        auto* bound = Bind(track);
        if (!bound) continue;
        bound->track = &track;
        // A field that is still held keeps its old resting value; reading it now would take an
        // animated value for the state at rest.
        if (std::exchange(bound->held, true)) continue;
        if (bound->field) {
            // Values that aren't numbers have no channel, so the resting one is kept as JSON.
            // Clearing shown forces the first write.
            std::string text;
            bound->field->type->write(bound->field->at(bound->component.Get()), text, JsonForm::Data);
            bound->restValue = Json::parse(text);
            bound->shown = nullptr;
        } else bound->rest = bound->written = bound->blendFrom = bound->channel.Get();
    }
}

// ---- time

void Animator::Step(float seconds) {
    if (!state || (settled && !std::exchange(stirred, false))) return;
    if (revision != playing->Revision() + (clip ? clip->Revision() : 0)) Rebind(); // the files were read again
    // The blend runs at the animator's speed, not at that of the state.
    blend += seconds * speed;
    float left = seconds * speed;
    // States without length may lead on in circles: not more than a few in one frame.
    for (int i = 0; i < 20 && state && Advance(left); i++) {}
    if (!settled) Show();
}

bool Animator::IsOpen(const AnimatorTransition& transition) const {
    if (!transition.from.empty() && transition.from != state->name) return false;
    if (!Holds(transition.when)) return false;
    if (!transition.from.empty() || transition.to != state->name) return true;
    // From anywhere into itself: only anew for each trigger, not all the time.
    return std::any_of(transition.when.parts.begin(), transition.when.parts.end(),
                       [&](auto& part) { return playing->FindParameter(part.parameter)->trigger; });
}

void Animator::Take(const AnimatorTransition& transition) {
    // Triggers are used up by the transition that they open; other parameters keep their values.
    for (auto& part : transition.when.parts)
        if (playing->FindParameter(part.parameter)->trigger) Set(part.parameter, 0);
    auto& next = *playing->FindState(transition.to);
    Enter(next, 0, transition.blend.value_or(next.blend));
}

// Transitions with an exit are tried first, because they can cut the frame at an exact time and
// leave the rest of it to the next state. Those without one are tried after the frame has been
// played. Within each group the first open one wins.
bool Animator::Advance(float& seconds) {
    int entry = entries;
    float rate = std::max(StateSpeed(), 0.f), length = clip ? clip->Length() : 0;
    auto kept = playing; // a call may set another one
    for (auto& transition : kept->Transitions()) {
        if (!transition.exit || !IsOpen(transition)) continue;
        // How much of the clip is left before the exit: at 1.2 of 2 seconds, an exit of 0.75 is
        // 0.3 away. At 1.8 it has been passed by 0.3, so a loop waits 1.7 for the next round and
        // any other clip leaves at once.
        float wait = *transition.exit * length - time;
        if (wait < 0 && clip && clip->Loops()) wait += length;
        wait = std::max(wait, 0.f);
        if (wait > seconds * rate) continue;
        PlayClip(wait);
        if (entry != entries) return true;
        // The wait is clip time and seconds is frame time: at a rate of 2, a wait of 0.3 uses up
        // 0.15. A wait above 0 that fits into the frame implies a rate above 0.
        if (wait > 0) seconds -= wait / rate;
        Take(transition);
        return true;
    }
    PlayClip(seconds * rate);
    // A state entered below still gets its turn with no time left, which raises its events at the
    // start.
    seconds = 0;
    if (entry != entries) return true;
    for (auto& transition : kept->Transitions()) {
        if (transition.exit || !IsOpen(transition)) continue;
        Take(transition);
        return true;
    }
    return false;
}

// Every event on the way is raised, however long the frame was.
void Animator::PlayClip(float duration) {
    if (!clip) {
        fresh = false;
        return;
    }
    int entry = entries;
    float length = clip->Length(), until = time + duration;
    // From 1.8 in a loop of 2 seconds, a duration of 0.5 plays to 2 and then from 0 to 0.3. A
    // length of 0 would go round without end.
    while (clip->Loops() && length > 0 && until >= length) {
        RaiseEvents(length);
        if (entry != entries) return;
        until -= length;
        time = 0;
        // Events at 0 are due again in each new round.
        fresh = true;
    }
    RaiseEvents(std::min(until, length));
}

void Animator::RaiseEvents(float until) {
    int entry = entries;
    // The time moves on before the calls, so a method that plays another state doesn't have its
    // new time overwritten.
    float from = std::exchange(time, until);
    bool alsoNow = std::exchange(fresh, false);
    for (auto& event : clip->Events()) {
        // Takes what lies after from, up to and including until. An event exactly at from belongs
        // to the last call, unless the moment is fresh.
        if (event.time < from || (event.time == from && !alsoNow) || event.time > until) continue;
        Call(event.method);
        if (entry != entries) return;
    }
}

void Animator::Call(std::string name) {
    bool found = name.ends_with('?'); // it's all the same if nobody listens
    if (found) name.pop_back();
    auto& components = GetObject().Components();
    // Goes by index and asks for the size each time, as a method may change the list. Each
    // component with such a method is called, and one that throws doesn't stop the others.
    for (size_t i = 0; i < components.size(); i++) {
        auto* method = components[i]->GetType().FindMethod(name);
        if (!method) continue;
        found = true;
        Log::Guard(GetObject().Path() + " " + name, [&] { method->call(components[i].get()); });
    }
    if (!found)
        Log::Error(clip->path + ", state \"" + state->name + "\": nothing at " + GetObject().Path() + " has a method " +
                   name);
}

// ---- fields

Animator::Bound* Animator::Bind(const AnimationTrack& track) {
    // Leaves out the meaning, so "+at.y" and "at.y" share one bound and one resting value. The
    // pointer that is returned holds until the next call, which may grow the vector.
    std::string key = track.object + ":" + track.component + "." + track.field;
    auto found = std::find_if(bounds.begin(), bounds.end(), [&](auto& each) { return each.key == key; });
    if (found != bounds.end() && found->component) return &*found;
    // It may have come, or come anew, since the last time: a hat was put on. What is missing is told once.
    bool isNew = found == bounds.end();
    auto& bound = isNew ? bounds.emplace_back() : *found;
    bound = {};
    bound.key = key;
    auto fail = [&](const std::string& what) {
        if (isNew)
            Log::Error(clip->path + ", state \"" + state->name + "\", track \"" + track.target +
                       "\": " + GetObject().Path() + " " + what);
        return nullptr;
    };
    auto* object = track.object.empty() ? &GetObject() : GetObject().Find(track.object);
    if (!object) return track.optional ? nullptr : fail("has no object \"" + track.object + "\"");
    auto* component = FindComponent(*object, track);
    if (!component) return track.optional ? nullptr : fail("has nothing fitting there");
    bound.component = component;
    try {
        // Numbers are tried first. If no channel can be made, the catch below binds the field as a
        // whole value.
        bound.channel = Channel(*component, track.field);
        if (track.Count() > 0) return &bound;
        fail("wants numbers there");
    } catch (const std::exception& error) {
        bound.field = component->GetType().FindField(track.field);
        if (bound.field) return &bound;
        fail(error.what());
    }
    // The entry stays without a component: Show passes over it, and the next state with this track
    // looks again but doesn't repeat the error.
    bound.component = nullptr;
    return nullptr;
}

void Animator::Show() {
    float weight = blend < blendLength ? Apply(Ease::OutCubic, blend / blendLength) : 1;
    for (auto& bound : bounds) {
        if (!bound.held || !bound.component) continue;
        if (bound.field) ShowValue(bound);
        else ShowNumbers(bound, weight);
        // Back at rest, the field is let go, and code may change it without the animator writing
        // over it.
        if (!bound.track && weight == 1) bound.held = false;
    }
    bool moves = clip && (clip->Loops() || time < clip->Length());
    settled = weight == 1 && !moves && !fresh;
}

void Animator::ShowNumbers(Bound& bound, float weight) {
    vec4 current = bound.channel.Get();
    // Something else has set the field since the last write, and that becomes the new rest: if
    // code sets 8 where 5 was written, a "+" track of 2 now gives 10.
    if (current != bound.written) bound.rest = current;
    vec4 value = bound.rest;
    if (auto* track = bound.track) {
        vec4 numbers = track->Numbers(time);
        bool single = track->Count() == 1, isRoll = single && bound.channel.Turns();
        // A single number goes to all four places, but on a channel that turns only to index 2.
        // With more numbers, the places beyond the count stay at rest.
        for (int i = isRoll ? 2 : 0; i < (isRoll ? 3 : single ? 4 : track->Count()); i++) {
            if (track->meaning == AnimationTrack::Meaning::Added) value[i] += numbers[i];
            else if (track->meaning == AnimationTrack::Meaning::Multiplied) value[i] *= numbers[i];
            else value[i] = numbers[i];
        }
    }
    if (weight < 1) value = glm::mix(bound.blendFrom, value, weight);
    if (value != current) bound.channel.Set(value);
    bound.written = bound.channel.Get(); // what it made of it: angles come back in another form
}

void Animator::ShowValue(Bound& bound) {
    auto* value = bound.track ? &bound.track->LastKey(time).value : &bound.restValue;
    // Compares addresses, not contents: the field is written only when another key is reached, or
    // when it goes back to rest.
    if (std::exchange(bound.shown, value) == value) return;
    bound.field->type->read(bound.field->at(bound.component.Get()), *value, JsonForm::Data);
    bound.component->Changed();
}
