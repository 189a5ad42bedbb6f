// What can be moved, and how each of it is made.
#include "engine/motion/spline.h"
#include "engine/motion/tween_state.h"

// Turns a call such as "move there" or "fade to" into a filled TweenState. The helpers find the
// component and channel to drive, on the transform, the rectangle or a reflected field, and
// MakeFor stores the goal. Rotations, punches and shakes then adjust that state, mostly by another
// Way, while flights, free values and waits have no channel. The helpers return the state itself
// because Tween's constructor from it is protected; the members of Tween convert it on return. A
// target that is null or lacks what is to be moved throws at the call, before a state is made.
static TweenState& MakeFor(const TweenTarget& target, Component& component, const Channel& channel,
                           const TweenValue& to, float duration) {
    auto& state = TweenState::New(target, &component, duration);
    state.channel = channel;
    state.to = to.numbers;
    // A single number was copied into all four places of the TweenValue, so it counts for as many
    // as the channel has: 2 on a channel of three gives 2, 2, 2. Otherwise only the numbers named
    // are driven: a vec2 on that channel sets two and leaves the third as it is.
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
    // A null target ends up here too, as rect is then null.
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
    // The part keeps the single number to x. With the default of -1 it would be spread over all
    // axes.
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
    // The mutable state of one flight, kept inside the setter that the tween calls with its
    // progress. It holds the transform by reference, which relies on the tween ending with the
    // target's object.
    struct Flight {
        Transform& transform;
        Ref<Object> goal;
        vec3 control1, control2, to; // "to" stays when the goal is gone
        std::optional<vec3> from;
        void operator()(float t) {
            // Read at the first call and not when the tween is made, so a flight with a delay
            // leaves from where the object is by then. Later loops start from the same place.
            if (!from) from = transform.Position();
            // Followed at each call, so the curve bends towards a moving goal. Once the goal is
            // gone, its last known position remains the end.
            if (goal) to = goal->GetTransform().Position();
            transform.SetPosition(BezierPoint(*from, control1, control2, to, t));
        }
    };
    if (!target.Get() || !goal.Get()) throw std::logic_error("a flight of or to nothing");
    auto& transform = target.Get()->GetTransform();
    // The tween itself just runs from 0 to 1 and its ease shapes t. The last member given is the
    // object's own position, which serves as the end if the goal disappears before the first call.
    return Value<float>(target, 0, 1, duration,
                        Flight{transform, goal.Get(), control1, control2, transform.Position()});
}
Tween Tween::Scale(TweenTarget target, TweenValue to, float duration) {
    return MakePlace(target, Channel::scale, to, duration);
}

// Here "to" holds the four numbers of a quaternion, and the Way must say so, as it starts out as
// Straight.
static TweenState& MakeRotation(const TweenTarget& target, const Channel::Access& access, const quat& to,
                                float duration) {
    auto& state = MakePlace(target, access, Numbers(to), duration);
    state.way = TweenState::Way::Rotation;
    return state;
}
Tween Tween::Rotate(TweenTarget target, TweenValue degrees, float duration) {
    // The degrees become a quaternion at once, so whole turns are lost: from 0, 270 goes 90
    // degrees backwards and 360 goes nowhere. Turn is there for those.
    return MakeRotation(target, Channel::localRotation, FromDegrees(Angles(degrees)), duration);
}
Tween Tween::Rotate(TweenTarget target, quat to, float duration) {
    return MakeRotation(target, Channel::localRotation, to, duration);
}
Tween Tween::RotateWorld(TweenTarget target, quat to, float duration) {
    return MakeRotation(target, Channel::worldRotation, to, duration);
}
Tween Tween::Turn(TweenTarget target, TweenValue degrees, float duration) {
    // Unlike in Rotate, "to" stays in degrees, so 720 remains two full turns. Way::Turn is what
    // tells these numbers from a quaternion.
    auto& state = MakePlace(target, Channel::localRotation, Angles(degrees), duration);
    state.way = TweenState::Way::Turn;
    return state;
}

// Swings of position, rotation and scale differ in what a single number means.
static TweenState& MakeSwing(const TweenTarget& target, const Channel::Access& access, const TweenValue& strength,
                             float duration, int vibrato) {
    auto& state = MakePlace(target, access, strength, duration);
    // Compares addresses, which works because the access is passed on by reference all the way; a
    // copy of it would not be recognized.
    state.turns = &access == &Channel::localRotation;
    // Replaces what MakeFor stored: a single 15 was 15 in all places and becomes 0, 0, 15, a swing
    // around z. For a position the next line clears z, so 5 becomes 5, 5, 0; for a scale it stays
    // on all axes.
    if (state.turns) state.to = vec4(Angles(strength), 0);
    else if (strength.count == 1 && &access == &Channel::localPosition) state.to.z = 0;
    state.vibrato = float(vibrato);
    // In place of the OutQuad that a state has by default, so the swings run evenly in time unless
    // the caller sets another ease afterwards.
    state.ease = ::Ease::Linear;
    return state;
}
static TweenState& MakePunch(const TweenTarget& target, const Channel::Access& access, const TweenValue& strength,
                             float duration, int vibrato, float elasticity) {
    auto& state = MakeSwing(target, access, strength, duration, vibrato);
    state.way = TweenState::Way::Punch;
    // More than 1 counts as 1 and less than 0 as none.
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

// The component that was named if it has such a field, else the first of the object that has.
static Component* FindWith(const TweenTarget& target, std::string_view field) {
    if (!target.Get()) throw std::logic_error("a tween of nothing");
    // A named component without the field is no error: the search goes on over the whole object,
    // so a script can name itself and still move the image beside it.
    if (target.Named() && target.Named()->GetType().FindField(field)) return target.Named();
    for (auto& component : target.Get()->Components())
        if (component->GetType().FindField(field)) return component.get();
    return nullptr;
}
static TweenState& MakeField(const TweenTarget& target, std::string_view field, const TweenValue& to, float duration) {
    // Only the part before the dot is the name of a field: "color.a" is looked up as "color".
    // Without a dot the whole name is used.
    auto* component = FindWith(target, field.substr(0, field.find('.')));
    if (!component) throw std::logic_error(target.Get()->Path() + " has nothing with " + std::string(field));
    // The channel gets the full path, so that "color.a" drives the alpha and leaves the other
    // numbers alone.
    return MakeFor(target, *component, Channel(*component, field), to, duration);
}

Tween Tween::Tint(TweenTarget target, Color to, float duration) { return MakeField(target, "color", to, duration); }
Tween Tween::Fade(TweenTarget target, float alpha, float duration) {
    // Naming a component that has a colour fades just that one, even if something on the object
    // has an "alpha". Otherwise "alpha" goes first and the colour is the fallback.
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
    // A single number passed to the whole field would count for both axes, so it is sent to y
    // alone.
    return MakeField(target, to.count == 1 ? "scrolled.y" : "scrolled", to, duration);
}

Tween Tween::MakeValue(TweenTarget owner, TweenValue from, TweenValue to, float duration,
                       std::function<void(const vec4&)> set) {
    // No component is moved, so the tween depends on its owner and not on a thing it changes.
    auto& state = TweenState::New(owner, nullptr, duration);
    state.from = from.numbers;
    state.to = to.numbers;
    state.set = std::move(set);
    // The start is given by the caller and there is no channel to read one from.
    state.begun = true;
    return state;
}

Tween Tween::Wait(TweenTarget owner, float duration) {
    auto& state = TweenState::New(owner, nullptr, duration);
    // Nothing is written while it runs; it just takes up its duration.
    state.way = TweenState::Way::Nothing;
    return state;
}
