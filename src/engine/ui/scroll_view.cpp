/*
 * Moves a content rectangle behind a viewport, by finger, wheel, bars or code. Every move goes
 * through Shift, and Excess gives the way back from beyond an end. While a finger drags, OnDrag
 * places the content and LateUpdate measures its speed; after that Roll carries the speed on and
 * brings the content back. LateUpdate also updates the bars and raises OnScrolled when the
 * position differs from the one last told.
 */
#include "engine/ui/scroll_view.h"

#include "engine/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer_system.h"

REFLECTION_TYPE(ScrollView, Component, viewport, content, horizontal, vertical, elastic, inertia, horizontalBar,
                verticalBar, scrolled)

namespace {

// How far beyond its end something gives way to a pull of this length.
float Yield(float pull, float room) {
    // Grows ever more slowly and stays below room: in a viewport of 400 a pull of 200 gives way by
    // about 86.
    return std::copysign((1 - 1 / (std::abs(pull) * 0.55f / room + 1)) * room, pull);
}

} // namespace

RectTransform& ScrollView::Viewport() const { return viewport ? *viewport : *GetObject().GetRect(); }

// Not by way of the world: a dialog grows from nothing, and nothing can't be measured.
Rect ScrollView::ContentArea() const {
    vec2 place(content->LocalPosition()), scale(content->LocalScale());
    Rect area = content->LocalRect();
    return {place + area.min * scale, place + area.max * scale};
}

vec2 ScrollView::Room() const { return glm::max(ContentArea().Size() - Viewport().Size(), vec2(0)); }

vec2 ScrollView::Excess() const {
    Rect area = ContentArea(), view = Viewport().LocalRect();
    vec2 back(0);
    for (int axis : {0, 1}) {
        if (!(axis ? vertical : horizontal)) continue;
        float spare = view.Size()[axis] - area.Size()[axis];
        // What fits lies where its pivot says.
        if (spare >= 0) back[axis] = view.min[axis] + spare * content->Pivot()[axis] - area.min[axis];
        else if (area.min[axis] > view.min[axis]) back[axis] = view.min[axis] - area.min[axis];
        else if (area.max[axis] < view.max[axis]) back[axis] = view.max[axis] - area.max[axis];
    }
    return back;
}

void ScrollView::Shift(vec2 way) {
    if (way != vec2(0)) content->SetAnchoredPosition(content->AnchoredPosition() + way);
}

vec2 ScrollView::Position() const {
    if (!content) return {0, 1};
    vec2 room = Room(), hidden = Viewport().LocalRect().min - ContentArea().min;
    // An axis without room has no share to measure, and the division would be by zero; it reports
    // its resting value.
    return {room.x > 0 ? std::clamp(hidden.x / room.x, 0.f, 1.f) : 0,
            room.y > 0 ? std::clamp(hidden.y / room.y, 0.f, 1.f) : 1};
}

void ScrollView::SetPosition(vec2 position) {
    Stop();
    if (!content) return;
    // With content of 1000 in a viewport of 400 the room is 600: 0.25 puts the lower edge of the
    // content 150 below that of the viewport, and 1 puts it 600 below, so that the tops meet.
    vec2 goal = Viewport().LocalRect().min - glm::clamp(position, vec2(0), vec2(1)) * Room();
    vec2 way = goal - ContentArea().min;
    Shift({horizontal ? way.x : 0, vertical ? way.y : 0});
    Shift(Excess()); // of what fits
}

void ScrollView::Changed() {
    vec2 wanted = scrolled;
    if (wanted == Position()) return;
    SetPosition(wanted);
    OnScrolled.Raise(wanted);
}

void ScrollView::Stop() { velocity = vec2(0); }

bool ScrollView::TakesDrag(vec2 moved) const {
    if (!content) return false;
    vec2 room = Room(), way = glm::abs(moved);
    // When both axes scroll, enough movement along one is all it takes. When only one does, the
    // finger must also go at least as far along it as across.
    bool alongX = horizontal && room.x > 0 && way.x > dragDistance && (vertical || way.x >= way.y);
    bool alongY = vertical && room.y > 0 && way.y > dragDistance && (horizontal || way.y >= way.x);
    return alongX || alongY;
}

void ScrollView::OnBeginDrag(PointerEvent& event) {
    if (!content) return;
    dragging = true;
    loose = true;
    // Keeps the distance between finger and content, so that nothing jumps when the drag begins.
    grip = ContentArea().min - vec2(Viewport().ToLocal(vec3(event.position, 0)));
    last = ContentArea().min;
}

void ScrollView::OnDrag(PointerEvent& event) {
    if (!dragging || !content) return;
    // First to where the finger alone would put it, from the grip and not from the last move;
    // otherwise the give of each event would add to that of the one before.
    vec2 way = vec2(Viewport().ToLocal(vec3(event.position, 0))) + grip - ContentArea().min;
    Shift({horizontal ? way.x : 0, vertical ? way.y : 0});
    vec2 excess = Excess(), size = Viewport().Size();
    // Excess points back: pulled 200 too far in a viewport of 400, the content returns by 200 - 86
    // = 114 and stays 86 beyond its end.
    Shift(elastic ? excess - vec2(Yield(excess.x, size.x), Yield(excess.y, size.y)) : excess);
}

void ScrollView::OnEndDrag(PointerEvent&) {
    dragging = false;
    if (!inertia) Stop();
}

// A finger on it holds it. One that stops it on its way means nothing else.
void ScrollView::OnPointerEnter(PointerEvent& event) {
    // Has to be read before Stop clears the velocity.
    event.used |= glm::length(velocity) > 200;
    Stop();
}

void ScrollView::OnDisable() {
    dragging = false;
    Stop();
}

void ScrollView::Start() {
    for (auto [bar, axis] : {std::pair(horizontalBar.Get(), 0), std::pair(verticalBar.Get(), 1)})
        if (bar)
            bar->OnChanged.Add(this, [this, axis = axis](float value) {
                // The other axis keeps its place. OnScrolled isn't raised here; LateUpdate notices
                // the difference from scrolled.
                vec2 position = Position();
                position[axis] = value;
                SetPosition(position);
            });
}

// A list that only scrolls sideways follows the ordinary wheel, too.
vec2 ScrollView::WheelWay() const {
    constexpr float notch = 140;
    if (!content || Input::Wheel() == vec2(0)) return vec2(0);
    vec2 way = -Input::Wheel() * notch, room = Room();
    if (!vertical) way.x -= way.y;
    return {horizontal && room.x > 0 ? way.x : 0, vertical && room.y > 0 ? way.y : 0};
}

bool ScrollView::IsUnderWheel() const {
    if (WheelWay() == vec2(0) || !PointerSystem::IsEnabled()) return false;
    auto hits = Canvas::Raycast(Input::PointerPosition());
    // Goes up from the frontmost object only. A view without room for this turn of the wheel is
    // passed over, so an inner list that fits leaves the wheel to the one around it.
    for (auto* object = hits.empty() ? nullptr : hits[0].object; object; object = object->Parent())
        if (auto* view = object->Get<ScrollView>(); view && view->IsActive() && view->WheelWay() != vec2(0))
            return view == this;
    return false;
}

void ScrollView::LateUpdate() {
    float seconds = Clock::unscaledDeltaTime;
    // The speed is a distance divided by this time, so a frame without any is left out.
    if (!content || seconds <= 0) return;
    if (dragging) {
        vec2 now = ContentArea().min;
        // Blends in the new speed, at 0.02 seconds a fifth of it. A finger that rests before it
        // lifts therefore leaves little speed behind.
        velocity = glm::mix(velocity, (now - last) / seconds, std::min(seconds * 10, 1.f));
        last = now;
    } else if (IsUnderWheel()) {
        Stop();
        Shift(WheelWay());
        Shift(Excess());
    } else Roll(seconds);

    vec2 position = Position(), seen = Viewport().Size() / glm::max(ContentArea().Size(), vec2(1));
    for (auto [bar, axis] : {std::pair(horizontalBar.Get(), 0), std::pair(verticalBar.Get(), 1)}) {
        if (!bar) continue;
        bar->GetObject().SetActive(Room()[axis] > 0.5f); // not for what rounding leaves over
        // With SetValue the bar would raise OnChanged, and the handler from Start would call
        // SetPosition, which stops the rolling.
        bar->Show(position[axis], seen[axis]);
    }
    if (std::exchange(scrolled, position) != position) OnScrolled.Raise(position);
}

void ScrollView::Roll(float seconds) {
    Shift(velocity * seconds);
    // As a power of the time it doesn't depend on the frame rate: two steps of half a second leave
    // as much as one of a second.
    velocity *= std::pow(0.135f, seconds); // of the speed is left after a second
    vec2 excess = Excess();
    // A finger's pull comes back softly; when the content itself has changed it is just put right.
    if (!elastic || !loose) {
        Shift(excess);
        // Only the axis that met its end stops; the other rolls on.
        for (int axis : {0, 1})
            if (excess[axis] != 0) velocity[axis] = 0;
        return;
    }
    for (int axis : {0, 1})
        if (excess[axis] != 0) velocity[axis] *= std::exp(-20 * seconds);
    bool nearlyThere = glm::length(excess) < 0.5f;
    // Covers a share of what is left, at 60 frames a second about 18 percent a frame. The last
    // half unit is done at once, as shares alone would never arrive.
    Shift(nearlyThere ? excess : excess * (1 - std::exp(-12 * seconds)));
    if (glm::length(velocity) > 5) return;
    Stop();
    // Loose ends only when the content is both slow and in place. From then on a change of its
    // size is put right without the soft return.
    loose = !nearlyThere;
}
