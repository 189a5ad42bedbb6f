#include "engine/motion/tween.h"

#include <numbers>

#include "engine/log.h"
#include "engine/motion/channel.h"
#include "engine/motion/spline.h"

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

namespace {

struct Store {
    std::vector<std::unique_ptr<TweenState>> states;
    std::vector<int> free;
    std::vector<TweenState*> running; // in the order of their starts; null where one went into a sequence
};
Store& All() {
    static Store store;
    return store;
}

void Recycle(TweenState& state) {
    for (auto& step : state.steps) Recycle(*step.state);
    int slot = state.slot;
    unsigned generation = state.generation;
    state = TweenState();
    state.slot = slot;
    state.generation = generation + 1;
    All().free.push_back(slot);
}

quat Rotation(const vec4& value) { return quat(value.w, value.x, value.y, value.z); }
vec4 Numbers(const quat& value) { return {value.x, value.y, value.z, value.w}; }
quat FromDegrees(const vec3& angles) { return quat(glm::radians(angles)); }
vec3 Angles(const TweenValue& degrees) {
    return degrees.count == 1 ? vec3(0, 0, degrees.numbers.x) : vec3(degrees.numbers);
}

// From -1 to 1, the same for the same numbers.
float Chance(unsigned seed, int index) {
    unsigned x = seed * 0x9E3779B9u + unsigned(index) * 0x85EBCA6Bu;
    x = (x ^ x >> 16) * 0x7FEB352Du;
    x = (x ^ x >> 15) * 0x846CA68Bu;
    return float((x ^ x >> 16) >> 8) / float(1 << 23) - 1;
}

} // namespace

TweenState& TweenState::New(const TweenTarget& target, Component* moved, float duration) {
    if (!target.Get()) throw std::logic_error("a tween of nothing");
    auto& all = All();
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

void TweenState::Begin() {
    if (begun) return;
    begun = true;
    if (!set && way != Way::Nothing) from = channel.Get();
}

void TweenState::Play(double time) {
    if (time < double(delay) && !begun) return;
    time = std::max(time - double(delay), 0.0);
    int count = IsEndless() ? INT32_MAX : std::max(loops, 1);
    double passed = duration > 0 ? time / double(duration) : count;
    int loopIndex = int(std::min(passed, double(count - 1)));
    Show(loopIndex, float(std::min(passed - loopIndex, 1.0)));
}

void TweenState::Show(int loopIndex, float share) {
    bool back = loop == Loop::YoYo && loopIndex % 2 == 1;
    float progress = ease.Evaluate(back ? 1 - share : share);
    if (isSequence) return PlaySequence(loopIndex, double(progress) * double(duration));
    Begin();
    if (way == Way::Nothing) return;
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
    case Way::Turn: return Numbers(Rotation(from) * FromDegrees(vec3(to) * progress));
    case Way::Punch:
    case Way::Shake: {
        vec3 offset = vec3(to) * Swing(progress);
        return turns ? Numbers(Rotation(from) * FromDegrees(offset)) : from + vec4(offset, 0);
    }
    default: break;
    }
    vec4 value = from;
    for (int i = 0; i < given; i++) {
        float goal = relative ? from[i] + to[i] : to[i];
        value[i] = from[i] * (1 - progress) + goal * progress; // exactly there at the end
    }
    if (jumps) {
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
        float swing = std::sin(t * swings * std::numbers::pi_v<float>) * strength;
        return vec3(swing < 0 ? swing * elasticity : swing);
    }
    auto stop = [&](float index) {
        if (index < 1 || index > swings) return vec3(0);
        unsigned seed = generation * 31 + unsigned(slot);
        float stray = Chance(seed, int(index)) * randomness;
        float side = int(index) % 2 ? 1.f : -1.f;
        float angle = glm::radians(180 * Chance(seed, 0) + stray);
        float strength = side * (fadeOut ? 1 - (index - 1) / swings : 1);
        return vec3(std::cos(angle), std::sin(angle), 1 - std::abs(stray) / 180) * strength;
    };
    float place = t * (swings + 1), index = std::floor(place);
    return glm::mix(stop(index), stop(index + 1), glm::smoothstep(0.f, 1.f, place - index));
}

void TweenState::PlaySequence(int loopIndex, double newPosition) {
    for (; currentLoop < loopIndex && playing; currentLoop++) {
        bool back = loop == Loop::YoYo && currentLoop % 2 == 1;
        Seek(back ? 0 : double(duration));
        if (loop == Loop::Restart) Rewind();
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
        auto step = steps[forward ? i : steps.size() - 1 - i];
        auto& state = *step.state;
        bool passed = forward ? step.start <= before && step.end <= before : step.start >= before && step.end >= before;
        bool ahead = forward ? step.start > newPosition : step.end < newPosition;
        if (passed || ahead || !state.playing || !state.IsAlive()) continue;
        position = std::clamp(newPosition, double(step.start), double(step.end));
        state.Play(newPosition >= step.end ? state.Length() : position - double(step.start));
        bool isCall = step.start == step.end;
        if (isCall || (forward && newPosition >= step.end)) state.RaiseComplete();
    }
    if (playing) position = newPosition;
}

// Everything as it was at the start, without any calls.
void TweenState::Rewind() {
    position = -1;
    for (size_t i = steps.size(); i-- > 0;) {
        auto& state = *steps[i].state;
        if (!state.playing || !state.IsAlive()) continue;
        if (!state.isSequence) {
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
    if (std::exchange(finishing, true)) return;
    Play(Length());
    if (std::exchange(playing, false)) RaiseComplete();
}

// ---- the handle

static_assert(std::is_trivially_copyable_v<Tween>);

Tween::Tween(TweenState& state) : slot(state.slot), generation(state.generation) {}

TweenState* Tween::Get() const {
    if (slot < 0) return nullptr;
    auto& state = *All().states[size_t(slot)];
    return state.generation == generation && state.playing ? &state : nullptr;
}

bool Tween::IsPlaying() const {
    auto* state = Get();
    return state && state->IsAlive();
}

void Tween::Kill() const {
    if (auto* state = Get()) state->playing = false;
}

void Tween::Complete() const {
    auto* state = Get();
    if (!state) return;
    if (state->IsEndless() || !state->IsAlive()) state->playing = false;
    else if (!state->Try([&] { state->Finish(); })) state->playing = false;
}

static void ForEachOf(const TweenTarget& target, auto call) {
    auto& running = All().running;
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
    for (size_t i = 0, count = running.size(); i < count; i++) {
        if (!running[i] || !running[i]->playing) continue;
        auto& state = *running[i];
        if (!state.IsAlive()) {
            state.playing = false;
            continue;
        }
        auto play = [&] {
            double now = state.Now();
            if (!state.IsEndless() && now >= state.start + state.Length()) state.Finish();
            else state.Play(now - state.start);
        };
        if (!state.Try(play)) state.playing = false;
    }
    std::erase_if(running, [](TweenState* state) {
        if (!state || state->playing) return !state;
        Recycle(*state);
        return true;
    });
}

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
    state->from = state->set ? value : state->channel.Get();
    int count = turns || start.count == 1 ? 4 : start.count;
    for (int i = 0; i < count; i++) state->from[i] = value[i];
    state->begun = true;
    if (state->set) state->set(state->from);
    else state->channel.Set(state->from);
    return *this;
}

// Everything else that is said of a tween sets something of its state.
static const Tween& With(const Tween& tween, TweenState* state, auto change) {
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
        state.start = Clock::unscaledTime;
    });
}
Tween Tween::OnComplete(Referable* owner, std::function<void()> call) const {
    return With(*this, Get(), [&](auto& state) { state.onComplete.push_back({owner, std::move(call)}); });
}

// ---- what moves

static TweenState& MakeFor(const TweenTarget& target, Component& component, const Channel& channel,
                           const TweenValue& to, float duration) {
    auto& state = TweenState::New(target, &component, duration);
    state.channel = channel;
    state.to = to.numbers;
    state.given = to.count == 1 ? channel.Count() : std::min(to.count, channel.Count());
    return state;
}

// Of the transform; part: x, y or z alone, or -1.
static TweenState& MakePlace(const TweenTarget& target, const Channel::Access& access, const TweenValue& to,
                             float duration, int part = -1) {
    if (!target.Get()) throw std::logic_error("a tween of nothing");
    auto& transform = target.Get()->GetTransform();
    return MakeFor(target, transform, Channel(transform, &transform, access, part), to, duration);
}
static TweenState& MakeRect(const TweenTarget& target, const Channel::Access& access, const TweenValue& to,
                            float duration, int part = -1) {
    auto* rect = target.Get() ? target.Get()->GetRect() : nullptr;
    if (!rect) throw std::logic_error("a tween of a rectangle that isn't there");
    return MakeFor(target, *rect, Channel(*rect, rect, access, part), to, duration);
}

Tween Tween::Move(TweenTarget target, TweenValue to, float duration) {
    return MakePlace(target, Channel::worldPosition, to, duration);
}
Tween Tween::MoveLocal(TweenTarget target, TweenValue to, float duration) {
    return MakePlace(target, Channel::localPosition, to, duration);
}
Tween Tween::MoveLocalX(TweenTarget target, float to, float duration) {
    return MakePlace(target, Channel::localPosition, to, duration, 0);
}
Tween Tween::MoveLocalY(TweenTarget target, float to, float duration) {
    return MakePlace(target, Channel::localPosition, to, duration, 1);
}
Tween Tween::MoveLocalZ(TweenTarget target, float to, float duration) {
    return MakePlace(target, Channel::localPosition, to, duration, 2);
}
Tween Tween::MoveAnchored(TweenTarget target, vec2 to, float duration) {
    return MakeRect(target, Channel::anchoredPosition, to, duration);
}
Tween Tween::MoveAnchoredX(TweenTarget target, float to, float duration) {
    return MakeRect(target, Channel::anchoredPosition, to, duration, 0);
}
Tween Tween::MoveAnchoredY(TweenTarget target, float to, float duration) {
    return MakeRect(target, Channel::anchoredPosition, to, duration, 1);
}
Tween Tween::Size(TweenTarget target, vec2 to, float duration) { return MakeRect(target, Channel::size, to, duration); }
Tween Tween::Fly(TweenTarget target, TweenTarget goal, vec3 control1, vec3 control2, float duration) {
    struct Flight {
        Transform& transform;
        Ref<Object> goal;
        vec3 control1, control2, to; // "to" stays when the goal is gone
        std::optional<vec3> from;
        void operator()(float t) {
            if (!from) from = transform.Position();
            if (goal) to = goal->GetTransform().Position();
            transform.SetPosition(BezierPoint(*from, control1, control2, to, t));
        }
    };
    if (!target.Get() || !goal.Get()) throw std::logic_error("a flight of or to nothing");
    auto& transform = target.Get()->GetTransform();
    return Value<float>(target, 0, 1, duration,
                        Flight{transform, goal.Get(), control1, control2, transform.Position()});
}
Tween Tween::Scale(TweenTarget target, TweenValue to, float duration) {
    return MakePlace(target, Channel::scale, to, duration);
}

static TweenState& MakeRotation(const TweenTarget& target, const Channel::Access& access, const quat& to,
                                float duration) {
    auto& state = MakePlace(target, access, Numbers(to), duration);
    state.way = TweenState::Way::Rotation;
    return state;
}
Tween Tween::Rotate(TweenTarget target, TweenValue degrees, float duration) {
    return MakeRotation(target, Channel::localRotation, FromDegrees(Angles(degrees)), duration);
}
Tween Tween::Rotate(TweenTarget target, quat to, float duration) {
    return MakeRotation(target, Channel::localRotation, to, duration);
}
Tween Tween::RotateWorld(TweenTarget target, quat to, float duration) {
    return MakeRotation(target, Channel::worldRotation, to, duration);
}
Tween Tween::Turn(TweenTarget target, TweenValue degrees, float duration) {
    auto& state = MakePlace(target, Channel::localRotation, Angles(degrees), duration);
    state.way = TweenState::Way::Turn;
    return state;
}

// Swings of position, rotation and scale differ in what a single number means.
static TweenState& MakeSwing(const TweenTarget& target, const Channel::Access& access, const TweenValue& strength,
                             float duration, int vibrato) {
    auto& state = MakePlace(target, access, strength, duration);
    state.turns = &access == &Channel::localRotation;
    if (state.turns) state.to = vec4(Angles(strength), 0);
    else if (strength.count == 1 && &access == &Channel::localPosition) state.to.z = 0;
    state.vibrato = float(vibrato);
    state.ease = ::Ease::Linear;
    return state;
}
static TweenState& MakePunch(const TweenTarget& target, const Channel::Access& access, const TweenValue& strength,
                             float duration, int vibrato, float elasticity) {
    auto& state = MakeSwing(target, access, strength, duration, vibrato);
    state.way = TweenState::Way::Punch;
    state.elasticity = std::clamp(elasticity, 0.f, 1.f);
    return state;
}
static TweenState& MakeShake(const TweenTarget& target, const Channel::Access& access, const TweenValue& strength,
                             float duration, int vibrato, float randomness, bool fadeOut) {
    auto& state = MakeSwing(target, access, strength, duration, vibrato);
    state.way = TweenState::Way::Shake;
    state.randomness = randomness;
    state.fadeOut = fadeOut;
    return state;
}

Tween Tween::PunchPosition(TweenTarget target, TweenValue strength, float duration, int vibrato, float elasticity) {
    return MakePunch(target, Channel::localPosition, strength, duration, vibrato, elasticity);
}
Tween Tween::PunchRotation(TweenTarget target, TweenValue degrees, float duration, int vibrato, float elasticity) {
    return MakePunch(target, Channel::localRotation, degrees, duration, vibrato, elasticity);
}
Tween Tween::PunchScale(TweenTarget target, TweenValue strength, float duration, int vibrato, float elasticity) {
    return MakePunch(target, Channel::scale, strength, duration, vibrato, elasticity);
}
Tween Tween::ShakePosition(TweenTarget target, TweenValue strength, float duration, int vibrato, float randomness,
                           bool fadeOut) {
    return MakeShake(target, Channel::localPosition, strength, duration, vibrato, randomness, fadeOut);
}
Tween Tween::ShakeRotation(TweenTarget target, TweenValue degrees, float duration, int vibrato, float randomness,
                           bool fadeOut) {
    return MakeShake(target, Channel::localRotation, degrees, duration, vibrato, randomness, fadeOut);
}
Tween Tween::ShakeScale(TweenTarget target, TweenValue strength, float duration, int vibrato, float randomness,
                        bool fadeOut) {
    return MakeShake(target, Channel::scale, strength, duration, vibrato, randomness, fadeOut);
}

// The component that was named if it has such a field, else the first of the object that has.
static Component* FindWith(const TweenTarget& target, std::string_view field) {
    if (!target.Get()) throw std::logic_error("a tween of nothing");
    if (target.Named() && target.Named()->GetType().FindField(field)) return target.Named();
    for (auto& component : target.Get()->Components())
        if (component->GetType().FindField(field)) return component.get();
    return nullptr;
}
static TweenState& MakeField(const TweenTarget& target, std::string_view field, const TweenValue& to, float duration) {
    auto* component = FindWith(target, field.substr(0, field.find('.')));
    if (!component) throw std::logic_error(target.Get()->Path() + " has nothing with " + std::string(field));
    return MakeFor(target, *component, Channel(*component, field), to, duration);
}

Tween Tween::Field(Component& component, std::string_view field, TweenValue to, float duration) {
    return MakeFor(component, component, Channel(component, field), to, duration);
}
Tween Tween::Tint(TweenTarget target, Color to, float duration) { return MakeField(target, "color", to, duration); }
Tween Tween::Fade(TweenTarget target, float alpha, float duration) {
    bool isPicture = target.Named() && target.Named()->GetType().FindField("color");
    return MakeField(target, !isPicture && FindWith(target, "alpha") ? "alpha" : "color.a", alpha, duration);
}
Tween Tween::Fill(TweenTarget target, float amount, float duration) {
    return MakeField(target, "fillAmount", amount, duration);
}
Tween Tween::FlexibleSize(TweenTarget target, vec2 to, float duration) {
    return MakeField(target, "flexibleSize", to, duration);
}
Tween Tween::Scroll(TweenTarget target, TweenValue to, float duration) {
    return MakeField(target, to.count == 1 ? "scrolled.y" : "scrolled", to, duration);
}

Tween Tween::MakeValue(TweenTarget owner, TweenValue from, TweenValue to, float duration,
                       std::function<void(const vec4&)> set) {
    auto& state = TweenState::New(owner, nullptr, duration);
    state.from = from.numbers;
    state.to = to.numbers;
    state.set = std::move(set);
    state.begun = true;
    return state;
}

Tween Tween::Wait(TweenTarget owner, float duration) {
    auto& state = TweenState::New(owner, nullptr, duration);
    state.way = TweenState::Way::Nothing;
    return state;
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
    std::replace(All().running.begin(), All().running.end(), part, static_cast<TweenState*>(nullptr));
    TweenState::Step step{time, time + float(part->Length()), part};
    auto after = [](float start, const TweenState::Step& other) { return start < other.start; };
    state->steps.insert(std::upper_bound(state->steps.begin(), state->steps.end(), step.start, after), step);
    state->lastStart = time;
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
    if (auto* state = Get()) state->duration += seconds;
    return *this;
}
Sequence Sequence::Call(Referable* owner, std::function<void()> call) const {
    auto* state = Get();
    return state ? Append(Tween::Wait(*state->object, 0).OnComplete(owner, std::move(call))) : *this;
}
