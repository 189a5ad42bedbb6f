/*
 * Turns the touches of each frame into calls to the components under the finger. Step keeps a
 * Pointer for each finger from press to release; Follow finds what lies under it and goes on to
 * Press, BeginDrag, Hold or Release. Handlers may hide or destroy objects, so targets are kept as
 * Ref and asked for with IsThere before later use. lastTap outlives the fingers and tells a
 * repeated tap from one that hits something new by accident.
 */
#include "engine/ui/pointer_system.h"

#include "engine/draw/camera.h"
#include "engine/log.h"
#include "engine/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/selectable.h"

namespace {

constexpr double holdTime = 0.5;

// What one finger is doing.
struct Pointer {
    PointerEvent event;
    Ref<Object> front;                // what it came down on
    Ref<Object> clickable;            // what a release would click
    std::vector<Ref<Object>> hovered; // from the front one upwards
    double pressTime = 0;
    bool moved = false;  // farther than a finger that keeps still
    bool second = false; // of a double tap, see IsSecondTap
};
std::vector<std::unique_ptr<Pointer>> pointers;
// A count, not a flag: pauses may overlap, and touches return when the last one ends.
int pauses = 0;

// A time of -1 means no tap yet. After a drop the time lies a little ahead of the clock, and
// clicked may be null.
struct {
    Ref<Object> clicked;
    vec2 position{0};
    double time = -1;
} lastTap;

bool IsThere(const Ref<Object>& object) { return object && object->IsActiveInTree() && !object->IsDying(); }

std::vector<Object*> HitsAt(vec2 point) {
    std::vector<Object*> hits;
    for (auto& hit : Canvas::Raycast(point)) hits.push_back(hit.object);
    auto* camera = Camera::Main();
    // Colliders count only where no interface was hit, so a panel covers the world behind it.
    if (!hits.empty() || !camera) return hits;
    for (auto& hit : Rays::All(camera->RayThrough(point))) hits.push_back(&hit.collider->GetObject());
    return hits;
}

// What the finger means: mostly the front hit, or a small control close by.
Object* FrontAt(vec2 point, const std::vector<Object*>& hits) {
    auto* front = hits.empty() ? nullptr : hits[0];
    auto* control = Selectable::FindSmallNear(point, front);
    return control ? control : front;
}

// Enter and exit for what came under the finger and what didn't stay there.
void Hover(Pointer& pointer, Object* front) {
    std::vector<Ref<Object>> now;
    for (auto* object = front; object; object = object->Parent())
        if (PointerSystem::Takes<Hoverable>(*object)) now.push_back(object);
    // The new list is stored before any handler runs, and both loops walk local copies. A parent
    // that is in both lists gets neither exit nor enter when the finger moves between its
    // children. Exits come before enters.
    auto before = std::exchange(pointer.hovered, now);
    auto isIn = [](auto& list, auto& object) { return std::find(list.begin(), list.end(), object) != list.end(); };
    for (auto& object : before)
        if (IsThere(object) && !isIn(now, object))
            PointerSystem::Send(object.Get(), &Hoverable::OnPointerExit, pointer.event);
    for (auto& object : now)
        if (IsThere(object) && !isIn(before, object))
            PointerSystem::Send(object.Get(), &Hoverable::OnPointerEnter, pointer.event);
}

void Press(Pointer& pointer, Object* front) {
    // Asked at the press, while lastTap still holds the tap before; Release then withholds the
    // click.
    pointer.second = PointerSystem::IsSecondTap(pointer.event.position);
    pointer.front = front;
    pointer.clickable = PointerSystem::FindHandler<Clickable>(front);
    pointer.pressTime = Clock::unscaledTime;
    pointer.event.pressed = PointerSystem::FindHandler<Pressable>(front);
    PointerSystem::Send(front, &Pressable::OnPointerDown, pointer.event);
}

void LetGo(PointerEvent& event) {
    if (IsThere(event.pressed)) PointerSystem::Send(event.pressed.Get(), &Pressable::OnPointerUp, event);
}

void BeginDrag(Pointer& pointer) {
    auto& event = pointer.event;
    if (!IsThere(pointer.front)) return;
    // The way is measured from the press, not from the last frame, so slow fingers drag too: at 5
    // units a frame the default of 20 is passed in the fifth. Whoever refuses leaves the drag to a
    // parent.
    auto takes = [&](const Object& object) {
        return std::any_of(object.Components().begin(), object.Components().end(), [&](auto& component) {
            auto* draggable = component->IsActive() ? dynamic_cast<Draggable*>(component.get()) : nullptr;
            return draggable && draggable->TakesDrag(event.position - event.pressPosition);
        });
    };
    auto* object = pointer.front.Get();
    while (object && !takes(*object)) object = object->Parent();
    if (!object) return;
    event.used = true;
    // What is dragged keeps its own press until the release. Anything else gets its up now, and
    // clearing pressed keeps Release from sending a second one.
    if (!(event.pressed == object)) {
        LetGo(event);
        event.pressed = nullptr;
    }
    event.dragged = object;
    PointerSystem::Send(object, &Draggable::OnBeginDrag, event);
}

void Drop(Pointer& pointer) {
    auto& event = pointer.event;
    if (!IsThere(event.dragged)) return;
    // What is dragged mostly lies under the finger itself.
    auto below =
        std::find_if(event.hits.begin(), event.hits.end(), [&](auto* hit) { return !hit->IsBelow(*event.dragged); });
    // A cancelled drag skips OnDrop but still gets its OnEndDrag.
    if (!event.cancelled && below != event.hits.end() && PointerSystem::FindHandler<DropTarget>(*below)) {
        // A tap right after it means what lay there now, not a question that the drop opens. So do two taps.
        double withASecondTap = Clock::unscaledTime + 0.2;
        // Set before OnDrop, which may change what lies here. With the time 0.2 ahead, the 0.3
        // seconds of IsSecondTap last 0.5 after the drop, and the 0.7 of IsLateTap last 0.9.
        lastTap = {PointerSystem::FindHandler<Clickable>(*below), event.position, withASecondTap};
        PointerSystem::Send(*below, &DropTarget::OnDrop, event);
    }
    // Asked again, as OnDrop may have removed it.
    if (IsThere(event.dragged)) PointerSystem::Send(event.dragged.Get(), &Draggable::OnEndDrag, event);
    event.dragged = nullptr;
}

void Release(Pointer& pointer, Object* front) {
    auto& event = pointer.event;
    auto& clickable = pointer.clickable;
    // Settled before LetGo, whose handlers may change the event or the tree. The finger must still
    // be over the clickable it came down on. Then the order is up, click, drop, end of drag, exit.
    bool clicks = !event.cancelled && !event.used && event.button == MouseButton::Left &&
                  clickable == PointerSystem::FindHandler<Clickable>(front) && !pointer.second;
    LetGo(event);
    if (clicks && IsThere(clickable)) {
        lastTap = {clickable, event.position, Clock::unscaledTime};
        PointerSystem::Send(clickable.Get(), &Clickable::OnPointerClick, event);
    }
    Drop(pointer);
    Hover(pointer, nullptr);
}

void Cancel(Pointer& pointer) {
    // Set first, so that Release neither clicks nor drops, while up, end of drag and exit still
    // arrive.
    pointer.event.cancelled = true;
    Release(pointer, nullptr);
}

void Hold(Pointer& pointer) {
    auto& event = pointer.event;
    // Stays set: a finger that went away and came back no longer holds.
    pointer.moved |= glm::distance(event.position, event.pressPosition) > Draggable::dragDistance;
    bool longEnough = Clock::unscaledTime - pointer.pressTime >= holdTime;
    if (pointer.moved || event.dragged || !longEnough || !IsThere(pointer.front)) return;
    pointer.moved = true; // once is enough
    if (PointerSystem::Send(pointer.front.Get(), &Holdable::OnPointerHold, event)) event.used = true;
}

void Follow(Pointer& pointer, const Touch& touch) {
    auto& event = pointer.event;
    event.position = touch.position;
    event.delta = touch.delta;
    event.hits = HitsAt(event.position);
    auto* front = FrontAt(event.position, event.hits);
    bool began = touch.phase == Touch::Phase::Began;
    // What was hidden meanwhile is forgotten, even if it comes back under the finger.
    for (auto* target : {&event.pressed, &event.dragged, &pointer.front, &pointer.clickable})
        if (!IsThere(*target)) *target = nullptr;

    // Before Press, so that enter comes before down.
    Hover(pointer, front);
    if (began) return Press(pointer, front);
    // The frame that begins a drag also brings its first OnDrag, and a movement in the last frame
    // still counts before the release.
    if (touch.delta != vec2(0)) {
        for (auto& object : std::vector(pointer.hovered))
            if (IsThere(object)) PointerSystem::Send(object.Get(), &Hoverable::OnPointerMove, event);
        if (!event.dragged) BeginDrag(pointer);
        if (IsThere(event.dragged)) PointerSystem::Send(event.dragged.Get(), &Draggable::OnDrag, event);
    }
    if (touch.phase == Touch::Phase::Ended) return Release(pointer, front);
    Hold(pointer);
}

} // namespace

PointerSystem::Pause::Pause() { pauses++; }
PointerSystem::Pause::~Pause() { pauses--; }
bool PointerSystem::IsEnabled() { return pauses == 0; }

static bool IsNearLastTap(vec2 position, double pause) {
    constexpr float distance = 50;
    return lastTap.time >= 0 && Clock::unscaledTime - lastTap.time < pause &&
           glm::distance(position, lastTap.position) < distance;
}

// True when something else now lies where the last tap was, such as a dialog which that tap
// opened. Quick taps on the same button all count, since there the clickable is unchanged.
bool PointerSystem::IsSecondTap(vec2 position) {
    return IsNearLastTap(position, 0.3) &&
           !(lastTap.clicked == FindHandler<Clickable>(FrontAt(lastTap.position, HitsAt(lastTap.position))));
}

// Waits longer than IsSecondTap, but only when what was clicked is hidden or gone.
bool PointerSystem::IsLateTap(vec2 position) { return IsNearLastTap(position, 0.7) && !IsThere(lastTap.clicked); }

bool PointerSystem::IsOverInterface() { return !Canvas::Raycast(Input::PointerPosition()).empty(); }

// An exception ends only this handler: it is logged with the object's path and the component's
// type, and the caller goes on.
void PointerSystem::Guard(Component& component, const std::function<void()>& handler) {
    try {
        handler();
    } catch (...) {
        Log::ReportException(component.GetObject().Path() + " " + std::string(component.GetType().name));
    }
}

void PointerSystem::Step() {
    for (auto& touch : Input::Touches()) {
        auto found = std::find_if(pointers.begin(), pointers.end(),
                                  [&](auto& pointer) { return pointer->event.finger == touch.finger; });
        if (found == pointers.end()) {
            // Only a fresh press makes a Pointer. A finger that came down during a pause is
            // ignored until it is lifted and pressed again.
            if (pauses > 0 || touch.phase != Touch::Phase::Began) continue;
            found = pointers.insert(found, std::make_unique<Pointer>());
            (*found)->event.finger = touch.finger;
            (*found)->event.button = touch.button;
            (*found)->event.pressPosition = touch.position;
        }
        auto& pointer = **found;
        if (pauses > 0 || touch.phase == Touch::Phase::Cancelled) Cancel(pointer);
        else Follow(pointer, touch);
        if (pauses > 0 || touch.IsOver()) std::erase_if(pointers, [&](auto& each) { return each.get() == &pointer; });
    }
}

// Forgets all fingers without sending up, end of drag or exit.
void PointerSystem::Clear() {
    pointers.clear();
    lastTap = {};
}
