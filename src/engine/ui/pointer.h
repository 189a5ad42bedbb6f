// How components are touched: they implement one of the classes below and are told of it.
//
// Each event goes to the nearest object that takes it, from the one under the finger upwards,
// and there to all of its components that do. Objects of the world with a collider are
// touched the same way where no interface lies before them.
#pragma once

#include "engine/input.h"
#include "engine/object.h"

struct PointerEvent {
    int finger = 0; // the mouse is 0
    MouseButton button = MouseButton::Left;
    vec2 position{0};          // in screen units
    vec2 delta{0};             // since the last frame
    vec2 pressPosition{0};     // where the finger came down
    Ref<Object> pressed;       // what took the press
    Ref<Object> dragged;       // what is being dragged, if anything
    bool cancelled = false;    // an up or end that the player didn't make: the game lost the focus, say
    bool used = false;         // set by who has taken the touch for something else: no click follows
    std::vector<Object*> hits; // what lies under the finger, front to back; good for this frame

    bool IsFirst() const { return finger == 0 && button == MouseButton::Left; } // first touch or left button

    // The first hit that has such a component, itself or in a parent.
    template <class T> T* Find() const {
        for (auto* hit : hits)
            if (auto* found = hit->GetInParents<T>()) return found;
        return nullptr;
    }
};

class Pressable {
public:
    virtual void OnPointerDown(PointerEvent&) {}
    virtual void OnPointerUp(PointerEvent&) {} // goes to what was pressed, wherever the finger is now

protected:
    ~Pressable() = default;
};

// Pressed and released on the same object, by a finger or the left button, without a drag or a
// long hold in between.
class Clickable {
public:
    virtual void OnPointerClick(PointerEvent&) = 0;

protected:
    ~Clickable() = default;
};

// Told of the finger over it or over anything below it, pressed here or elsewhere. Unlike other
// events these go to every object on the way up.
class Hoverable {
public:
    virtual void OnPointerEnter(PointerEvent&) {}
    virtual void OnPointerMove(PointerEvent&) {}
    virtual void OnPointerExit(PointerEvent&) {}

protected:
    ~Hoverable() = default;
};

// Pressed for longer than half a second without moving away. No click follows.
class Holdable {
public:
    virtual void OnPointerHold(PointerEvent&) = 0;

protected:
    ~Holdable() = default;
};

// While something is dragged, whatever else was pressed is let go.
class Draggable {
public:
    // Whether a finger that has moved this far from its press drags this. A parent is asked next.
    virtual bool TakesDrag(vec2 moved) const { return glm::length(moved) > dragDistance; }
    virtual void OnBeginDrag(PointerEvent&) {}
    virtual void OnDrag(PointerEvent&) = 0; // each frame in which the finger moves
    virtual void OnEndDrag(PointerEvent&) {}

    static constexpr float dragDistance = 20; // a finger is never quite still

protected:
    ~Draggable() = default;
};

// Something that was dragged is let go above it; before OnEndDrag. event.dragged says what.
class DropTarget {
public:
    virtual void OnDrop(PointerEvent&) = 0;

protected:
    ~DropTarget() = default;
};
