/*
 * Plays tweens and sequences. Their states live in reused slots, and a handle finds its state by
 * slot and generation. Step goes through the running states, turns the time of each into a loop
 * and a share of it, and sends the eased value to a channel or a setter. A sequence takes its
 * parts off the running list and plays them itself. Stopping a tween only clears its playing flag;
 * Step takes it off the list and recycles it after all have had their turn.
 */
#include "engine/motion/tween.h"

#include <numbers>

#include "engine/motion/tween_state.h"

namespace {

struct Store {
    // Each state is allocated on its own, so the pointers in running and in the steps of sequences
    // hold when this vector grows.
    std::vector<std::unique_ptr<TweenState>> states;
    std::vector<int> free;
    std::vector<TweenState*> running; // in the order of their starts; null where one went into a sequence
};
Store& All() {
    static Store store;
    return store;
}

// The parts of a sequence are not in the running list any more, so they are given back along with
// it. The higher generation makes old handles to the slot find nothing.
void Recycle(TweenState& state) {
    for (auto& step : state.steps) Recycle(*step.state);
    int slot = state.slot;
    unsigned generation = state.generation;
    state = TweenState();
    state.slot = slot;
    state.generation = generation + 1;
    All().free.push_back(slot);
}

// From -1 to 1, the same for the same numbers.
float Chance(unsigned seed, int index) {
    unsigned x = seed * 0x9E3779B9u + unsigned(index) * 0x85EBCA6Bu;
    x = (x ^ x >> 16) * 0x7FEB352Du;
    x = (x ^ x >> 15) * 0x846CA68Bu;
    // Keeps 24 bits, which a float holds exactly: 0 gives -1, and the greatest number stays just
    // below 1.
    return float((x ^ x >> 16) >> 8) / float(1 << 23) - 1;
}

} // namespace

TweenState& TweenState::New(const TweenTarget& target, Component* moved, float duration) {
    if (!target.Get()) throw std::logic_error("a tween of nothing");
    auto& all = All();
    // A new slot is put on the free list first, so that new and reused ones are taken the same way
    // below.
    if (all.free.empty()) {
        all.free.push_back(int(all.states.size()));
        all.states.emplace_back(std::make_unique<TweenState>())->slot = all.free.back();
    }
    auto& state = *all.states[size_t(all.free.back())];
    all.free.pop_back();
    all.running.push_back(&state);
    state.playing = true;
    state.object = target.Get();
    state.named = target.Named();
    state.hasNamed = target.Named();
    state.moved = moved;
    state.hasMoved = moved;
    state.duration = std::max(duration, 0.f);
    state.start = Clock::time;
    return state;
}

// The start value is read at the first showing and not at creation, so a tween with a delay or
// late in a sequence leaves from where things are by then.
void TweenState::Begin() {
    if (begun) return;
    begun = true;
    if (!set && way != Way::Nothing) from = channel.Get();
}

void TweenState::Play(double time) {
    // A tween that has begun is still shown at its start during the delay; one that hasn't leaves
    // its target alone.
    if (time < double(delay) && !begun) return;
    time = std::max(time - double(delay), 0.0);
    int count = IsEndless() ? INT32_MAX : std::max(loops, 1);
    // Without a duration all loops are over at once.
    double passed = duration > 0 ? time / double(duration) : count;
    // Three loops of 2 seconds at 5 seconds: 2.5 have passed, which is loop 2 at 0.5. At 6 seconds
    // the limit keeps it in loop 2 with a share of 1, instead of starting a loop 3.
    int loopIndex = int(std::min(passed, double(count - 1)));
    Show(loopIndex, float(std::min(passed - loopIndex, 1.0)));
}

void TweenState::Show(int loopIndex, float share) {
    bool back = loop == Loop::YoYo && loopIndex % 2 == 1;
    float progress = ease.Evaluate(back ? 1 - share : share);
    if (isSequence) return PlaySequence(loopIndex, double(progress) * double(duration));
    Begin();
    if (way == Way::Nothing) return;
    // Going from 0 to 10, the middle of the second loop has a progress of 1.5 and gives 15.
    if (loop == Loop::Incremental) progress += float(loopIndex);
    vec4 value = ValueAt(progress, share);
    if (set) set(value);
    else channel.Set(value);
}

vec4 TweenState::ValueAt(float progress, float share) const {
    switch (way) {
    case Way::Rotation: {
        quat goal = relative ? Rotation(from) * Rotation(to) : Rotation(to);
        return Numbers(glm::slerp(Rotation(from), goal, progress));
    }
    // Scales the angles before they become a rotation, so 720 degrees are two whole turns; the
    // slerp above goes the short way.
    case Way::Turn: return Numbers(Rotation(from) * FromDegrees(vec3(to) * progress));
    case Way::Punch:
    case Way::Shake: {
        vec3 offset = vec3(to) * Swing(progress);
        return turns ? Numbers(Rotation(from) * FromDegrees(offset)) : from + vec4(offset, 0);
    }
    default: break;
    }
    vec4 value = from;
    // Numbers that weren't given keep their start value.
    for (int i = 0; i < given; i++) {
        float goal = relative ? from[i] + to[i] : to[i];
        value[i] = from[i] * (1 - progress) + goal * progress; // exactly there at the end
    }
    if (jumps) {
        // Hops go by the share and not by the eased progress, so they take equal times. With two
        // jumps, a share of 0.25 is the middle of the first hop, at full height.
        float hop = share * float(jumps);
        hop -= std::floor(hop);
        value.y += jumpHeight * 4 * hop * (1 - hop);
    }
    return value;
}

// Where a punch or shake has got to, as a share of its strength on each axis.
vec3 TweenState::Swing(float t) const {
    if (t <= 0 || t >= 1) return vec3(0);
    float swings = std::max(std::round(vibrato * duration), 1.f);
    if (way == Way::Punch) {
        // The first swing has the full strength, whatever their number.
        float strength = std::min((1 - t) / (1 - 0.5f / swings), 1.f);
        // With 4 swings the first peak is at t = 0.125, where the strength is 0.875 / 0.875 = 1.
        // From there it sinks to 0 at the end.
        float swing = std::sin(t * swings * std::numbers::pi_v<float>) * strength;
        // Only the swings to the other side are weakened by the elasticity.
        return vec3(swing < 0 ? swing * elasticity : swing);
    }
    // Where the shake is at a numbered stop. Stops alternate between the two sides of one angle,
    // each straying from it by up to randomness degrees. Those outside 1 to swings are at rest, so
    // the movement leaves from zero and returns to it.
    auto stop = [&](float index) {
        if (index < 1 || index > swings) return vec3(0);
        // The same for the whole life of a state, so every frame finds the same stops; a reused
        // slot has another generation and shakes differently.
        unsigned seed = generation * 31 + unsigned(slot);
        float stray = Chance(seed, int(index)) * randomness;
        float side = int(index) % 2 ? 1.f : -1.f;
        float angle = glm::radians(180 * Chance(seed, 0) + stray);
        // With 4 swings a fading shake has strengths of 1, 0.75, 0.5 and 0.25.
        float strength = side * (fadeOut ? 1 - (index - 1) / swings : 1);
        return vec3(std::cos(angle), std::sin(angle), 1 - std::abs(stray) / 180) * strength;
    };
    // There is one stretch more than there are swings, for the way back. With 4 swings, t = 0.5 is
    // place 2.5, halfway between stops 2 and 3.
    float place = t * (swings + 1), index = std::floor(place);
    return glm::mix(stop(index), stop(index + 1), glm::smoothstep(0.f, 1.f, place - index));
}

void TweenState::PlaySequence(int loopIndex, double newPosition) {
    // Plays every loop that was passed to its end before the new position is sought, so a long
    // frame doesn't skip the calls in between.
    for (; currentLoop < loopIndex && playing; currentLoop++) {
        bool back = loop == Loop::YoYo && currentLoop % 2 == 1;
        Seek(back ? 0 : double(duration));
        if (loop == Loop::Restart) Rewind();
        // The steps read their start values again in the next loop and go on from where this one
        // left them.
        if (loop == Loop::Incremental)
            for (auto& step : steps) step.state->begun = false;
        if (loop == Loop::Incremental) position = -1;
    }
    Seek(newPosition);
}

// Plays what lies between the last position and the new one, each step up to its own end, so
// that nothing is left half done and no call is lost when frames are long.
void TweenState::Seek(double newPosition) {
    double before = position;
    bool forward = newPosition >= before;
    for (size_t i = 0; i < steps.size() && playing; i++) {
        // Going back, the later steps are undone first.
        auto step = steps[forward ? i : steps.size() - 1 - i];
        auto& state = *step.state;
        // From 1 to 3, a step from 0 to 1 is passed, one from 1 to 2 plays to its end, one from
        // 2.5 to 4 plays to 0.5 of its own time, and one from 3.5 on is still ahead.
        bool passed = forward ? step.start <= before && step.end <= before : step.start >= before && step.end >= before;
        bool ahead = forward ? step.start > newPosition : step.end < newPosition;
        if (passed || ahead || !state.playing || !state.IsAlive()) continue;
        position = std::clamp(newPosition, double(step.start), double(step.end));
        // At the end the step gets its own full length, since a difference of rounded times could
        // fall just short of it.
        state.Play(newPosition >= step.end ? state.Length() : position - double(step.start));
        bool isCall = step.start == step.end;
        // A step without length is raised in both directions, any other only when its end is
        // reached going forward.
        if (isCall || (forward && newPosition >= step.end)) state.RaiseComplete();
    }
    // A call may have stopped the sequence in the meantime.
    if (playing) position = newPosition;
}

// Everything as it was at the start, without any calls.
void TweenState::Rewind() {
    // Lies before a step at 0. With 0 itself, a call at the very beginning would count as passed.
    position = -1;
    // Last to first: where several steps move the same thing, the start value of the earliest is
    // written last and stays.
    for (size_t i = steps.size(); i-- > 0;) {
        auto& state = *steps[i].state;
        if (!state.playing || !state.IsAlive()) continue;
        if (!state.isSequence) {
            // A step that hasn't begun has changed nothing and has no start value to show.
            if (state.begun) state.Show(0, 0);
            continue;
        }
        state.Rewind();
        state.currentLoop = 0;
    }
}

void TweenState::RaiseComplete() {
    for (size_t i = 0; i < onComplete.size(); i++)
        if (onComplete[i].owner) Try(onComplete[i].call);
}

void TweenState::Finish() {
    // A call made while this plays may complete the same tween again; the flag lets only the first
    // one through.
    if (std::exchange(finishing, true)) return;
    Play(Length());
    // Playing is cleared before the calls, so handles used in them already find the tween ended.
    // If it was killed while playing, no calls are raised.
    if (std::exchange(playing, false)) RaiseComplete();
}

// ---- the handle

static_assert(std::is_trivially_copyable_v<Tween>);

Tween::Tween(TweenState& state) : slot(state.slot), generation(state.generation) {}

TweenState* Tween::Get() const {
    if (slot < 0) return nullptr;
    auto& state = *All().states[size_t(slot)];
    // A stopped state counts as gone at once, even though its slot is recycled later.
    return state.generation == generation && state.playing ? &state : nullptr;
}

bool Tween::IsPlaying() const {
    auto* state = Get();
    return state && state->IsAlive();
}

void Tween::Kill() const {
    // No completion calls are raised, and values stay where they are.
    if (auto* state = Get()) state->playing = false;
}

void Tween::Complete() const {
    auto* state = Get();
    if (!state) return;
    // An endless tween has no end to go to, so it just stops, as does one that is no longer alive.
    if (state->IsEndless() || !state->IsAlive()) state->playing = false;
    else if (!state->Try([&] { state->Finish(); })) state->playing = false;
}

static void ForEachOf(const TweenTarget& target, auto call) {
    auto& running = All().running;
    // Goes by index up to the count at the start: calls may add tweens, which can move the list,
    // and those new ones aren't visited.
    for (size_t i = 0, count = running.size(); i < count; i++)
        if (running[i] && running[i]->playing && running[i]->IsOf(target)) call(*running[i]);
}

void Tween::KillAll(TweenTarget target) {
    ForEachOf(target, [](TweenState& state) { state.playing = false; });
}
void Tween::CompleteAll(TweenTarget target) {
    ForEachOf(target, [](TweenState& state) { Tween(state).Complete(); });
}
bool Tween::IsAnyPlaying(TweenTarget target) {
    bool any = false;
    ForEachOf(target, [&](TweenState&) { any = true; });
    return any;
}

void Tween::Step() {
    auto& running = All().running;
    // Tweens started by calls during this pass have their first turn in the next one.
    for (size_t i = 0, count = running.size(); i < count; i++) {
        if (!running[i] || !running[i]->playing) continue;
        auto& state = *running[i];
        if (!state.IsAlive()) {
            state.playing = false;
            continue;
        }
        auto play = [&] {
            double now = state.Now();
            // Finish shows the exact end, however far the frame has gone past it, and then raises
            // the calls.
            if (!state.IsEndless() && now >= state.start + state.Length()) state.Finish();
            else state.Play(now - state.start);
        };
        if (!state.Try(play)) state.playing = false;
    }
    std::erase_if(running, [](TweenState* state) {
        // Null entries are dropped without recycling, since their states belong to a sequence now.
        if (!state || state->playing) return !state;
        Recycle(*state);
        return true;
    });
}

// Ends everything without completion calls.
void Tween::Clear() {
    for (auto* state : std::exchange(All().running, {}))
        if (state) Recycle(*state);
}

// ---- how it moves

Tween Tween::From(TweenValue start) const {
    auto* state = Get();
    if (!state) return *this;
    using Way = TweenState::Way;
    if (state->way == Way::Nothing) throw std::logic_error("a wait or a sequence has no start value");
    bool turns = state->way == Way::Rotation || state->way == Way::Turn;
    vec4 value = turns ? Numbers(FromDegrees(Angles(start))) : start.numbers;
    // The present numbers come first, so those that the start value doesn't give are kept. With a
    // setter there is nothing to read.
    state->from = state->set ? value : state->channel.Get();
    int count = turns || start.count == 1 ? 4 : start.count;
    for (int i = 0; i < count; i++) state->from[i] = value[i];
    // Keeps Begin from reading over this start value. It is also shown right away, without waiting
    // for the next Step or the delay.
    state->begun = true;
    if (state->set) state->set(state->from);
    else state->channel.Set(state->from);
    return *this;
}

// Everything else that is said of a tween sets something of its state.
static const Tween& With(const Tween& tween, TweenState* state, auto change) {
    // On a tween that has ended, settings do nothing and the chain goes on.
    if (state) change(*state);
    return tween;
}

Tween Tween::Relative() const {
    return With(*this, Get(), [](auto& state) { state.relative = true; });
}
Tween Tween::Ease(::Ease ease) const { return Ease(AnimationCurve(ease)); }
Tween Tween::Ease(AnimationCurve curve) const {
    return With(*this, Get(), [&](auto& state) { state.ease = std::move(curve); });
}
Tween Tween::Delay(float seconds) const {
    return With(*this, Get(), [&](auto& state) { state.delay = seconds; });
}
Tween Tween::Loops(int count, Loop loop) const {
    return With(*this, Get(), [&](auto& state) {
        state.loops = count;
        state.loop = loop;
    });
}
Tween Tween::Jump(float height, int count) const {
    return With(*this, Get(), [&](auto& state) {
        state.jumpHeight = height;
        state.jumps = count;
    });
}
Tween Tween::Unscaled() const {
    return With(*this, Get(), [](auto& state) {
        state.unscaled = true;
        // New took the start from the scaled clock; kept, the gap between the two clocks would
        // count as time played.
        state.start = Clock::unscaledTime;
    });
}
Tween Tween::OnComplete(Referable* owner, std::function<void()> call) const {
    return With(*this, Get(), [&](auto& state) { state.onComplete.push_back({owner, std::move(call)}); });
}

// ---- sequences

Sequence::Sequence(TweenTarget owner) : Tween(TweenState::New(owner, nullptr, 0)) {
    auto& state = *Get();
    state.way = TweenState::Way::Nothing;
    state.isSequence = true;
    state.ease = ::Ease::Linear;
}

Sequence Sequence::Insert(float time, const Tween& tween) const {
    auto *state = Get(), *part = tween.Get();
    if (!state || !part) return *this;
    if (part->IsEndless()) throw std::logic_error("an endless tween in a sequence");
    // Put to null instead of erased, because Step or ForEachOf may be going through the list by
    // index right now.
    std::replace(All().running.begin(), All().running.end(), part, static_cast<TweenState*>(nullptr));
    TweenState::Step step{time, time + float(part->Length()), part};
    auto after = [](float start, const TweenState::Step& other) { return start < other.start; };
    // Goes after steps with the same start, so the list stays sorted and equal ones play in the
    // order they were added.
    state->steps.insert(std::upper_bound(state->steps.begin(), state->steps.end(), step.start, after), step);
    state->lastStart = time;
    // The end of the longest step counts: after an Append of 1 second and a Join of 2, the next
    // Append starts at 2.
    state->duration = std::max(state->duration, step.end);
    return *this;
}

Sequence Sequence::Append(const Tween& tween) const {
    auto* state = Get();
    return state ? Insert(state->duration, tween) : *this;
}
Sequence Sequence::Join(const Tween& tween) const {
    auto* state = Get();
    return state ? Insert(state->lastStart, tween) : *this;
}
Sequence Sequence::Wait(float seconds) const {
    // The last start stays as it is, so a Join after a Wait still goes beside the last tween and
    // not after the pause.
    if (auto* state = Get()) state->duration += seconds;
    return *this;
}
Sequence Sequence::Call(Referable* owner, std::function<void()> call) const {
    auto* state = Get();
    // A wait of 0 seconds starts and ends at the same time, which is how Seek knows a call.
    return state ? Append(Tween::Wait(*state->object, 0).OnComplete(owner, std::move(call))) : *this;
}
