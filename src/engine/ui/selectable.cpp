/*
 * Keeps the look of a control in step with its state, and finds small controls near a finger.
 * Presses, SetInteractable and OnDisable change the state and call Refresh, which chooses the
 * sprite, fades the content through a CanvasGroup and has Sink move it down or up. FindSmallNear
 * stands apart: it searches the whole scene for a small target around a point.
 */
#include "engine/ui/selectable.h"

#include "engine/scenes.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/pointer_system.h"

Event<> Selectable::OnRefused;

REFLECTION(Selectable, Component, interactable, picture, pressedSprite, disabledSprite, content)

void Selectable::SetInteractable(bool on) {
    if (interactable == on) return;
    interactable = on;
    Refresh();
}

bool Selectable::IsUsable() const { return interactable && IsActive() && CanvasGroup::IsInteractable(GetObject()); }

void Selectable::OnPointerDown(PointerEvent&) {
    if (!interactable) {
        // Ends a shake that is still going, so that quick taps don't start from a picture that is
        // half turned.
        Tween::CompleteAll(picture);
        if (picture) Tween::PunchRotation(picture, 4, 0.25f);
        OnRefused.Raise();
    }
    // A control may also be unusable because of its CanvasGroup; then it ignores the press without
    // the shake or OnRefused.
    if (!IsUsable()) return;
    pressed = true;
    Refresh();
}

void Selectable::OnPointerUp(PointerEvent&) {
    if (std::exchange(pressed, false)) Refresh();
}

void Selectable::OnDisable() {
    pressed = false;
    Refresh();
    // Refresh has just started the way back up; completing it puts the content in its place at
    // once. This has to come after Refresh.
    sinking.Complete();
}

void Selectable::Refresh() {
    auto& sprite = interactable ? pressedSprite : disabledSprite;
    if (picture) picture->ShowInstead(pressed || !interactable ? sprite.Get() : nullptr);
    if (!content) return;
    // The old pale equals interactable just when it has to change, so a group is looked up or
    // added only then.
    if (std::exchange(pale, !interactable) == interactable) {
        auto* group = content->Get<CanvasGroup>();
        if (!group) group = &content->GetObject().Add<CanvasGroup>();
        group->alpha = pale ? 0.85f : 1;
    }
    Sink(pressed);
}

// Only the difference is applied: a layout may move the content at any time.
void Selectable::Sink(bool down) {
    constexpr float distance = 12;
    float goal = down ? distance : 0;
    // The old movement stops where it is, and depth remembers how far that was, so a quick release
    // starts from there.
    sinking.Kill();
    if (depth == goal) return;
    sinking = Tween::Value(this, depth, goal, down ? 0.06f : 0.18f,
                           [this](float now) {
                               if (content)
                                   content->SetAnchoredPosition(content->AnchoredPosition() - vec2(0, now - depth));
                               depth = now;
                           })
                  .Ease(down ? Ease::OutQuad : Ease::OutBack)
                  .Unscaled();
}

Object* Selectable::FindSmallNear(vec2 point, Object* front) {
    struct Small {
        Component* part;
        bool isControl;
    };
    static std::vector<Small> all;
    static uint32_t version = UINT32_MAX;
    // The list is shared by all calls and holds bare pointers; it is gathered anew whenever the
    // version of the tree has changed.
    if (std::exchange(version, Object::TreeVersion()) != Object::TreeVersion()) {
        all.clear();
        for (auto* each : Scenes::FindAll<Pressable>()) {
            bool isControl = dynamic_cast<Selectable*>(each);
            bool isOnlyPressed = !dynamic_cast<Clickable*>(each) && !dynamic_cast<Draggable*>(each);
            if (isControl || isOnlyPressed) all.push_back({dynamic_cast<Component*>(each), isControl});
        }
    }

    auto takesPress = [](const Object& object) {
        return PointerSystem::Takes<Pressable>(object) || PointerSystem::Takes<Clickable>(object);
    };
    auto* taker = front;
    while (taker && !takesPress(*taker)) taker = taker->Parent();

    Object* nearest = nullptr;
    float least = leastTouchSize;
    for (auto [part, isControl] : all) {
        auto& object = part->GetObject();
        auto* rect = object.GetRect();
        if (!rect || !part->IsActive()) continue;
        // If something already takes the press, only controls inside it compete, and other small
        // parts only when the taker has no rectangle. If nothing does, all of them count.
        if (taker && !(isControl ? object.IsBelow(*taker) : !taker->GetRect())) continue;
        Rect bounds = rect->WorldBounds();
        // With a leastTouchSize of 100, a button of 40 by 120 gains 30 on the left and right and
        // nothing above or below.
        vec2 missing = glm::max(vec2(leastTouchSize) - bounds.Size(), vec2(0)) * 0.5f;
        if (!Rect{bounds.min - missing, bounds.max + missing}.Contains(point)) continue;
        // The nearest point one unit within the edges, so that the raycast below doesn't ask right
        // at the border.
        vec2 inside = glm::clamp(point, bounds.min + 1.f, glm::max(bounds.max - 1.f, bounds.min + 1.f));
        float distance = glm::distance(point, inside);
        if (distance >= least || &object == taker) continue;
        // It counts only where it can be seen; a slider's track is lower than its knob.
        auto isSeen = [&object](vec2 at) {
            auto hits = Canvas::Raycast(at);
            return !hits.empty() && hits[0].object->IsBelow(object);
        };
        if (!isSeen(inside) && !isSeen({inside.x, bounds.Center().y})) continue;
        nearest = &object;
        least = distance;
    }
    return nearest;
}
