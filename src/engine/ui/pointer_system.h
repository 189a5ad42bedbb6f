// Turns the fingers of each frame into pointer events.
#pragma once

#include "engine/ui/pointer.h"

class PointerSystem {
public:
    // As long as one of these lives nothing is touched, and what was pressed is let go; the rest of the
    // game goes on. A finger that comes down meanwhile stays without effect until it is lifted.
    // Held by a task it ends with it, whatever happens:
    //     PointerSystem::Pause pause;
    //     co_await Seconds(2);
    class Pause {
    public:
        Pause();
        Pause(const Pause&) = delete;
        ~Pause();
    };
    static bool IsEnabled();

    // Whether a finger that comes down there now is the second of a double tap whose first one closed or opened
    // something. It clicks nothing: both taps meant what isn't there any more.
    static bool IsSecondTap(vec2 position);

    // Whether a finger that comes down there now may still mean what it has tapped away.
    static bool IsLateTap(vec2 position);

    static bool IsOverInterface(); // the first finger, or the mouse

    // An event from code, to the nearest object from target upwards that takes it:
    //     PointerSystem::Send(card, &Pressable::OnPointerUp, event);
    // Answers that object, or none. An error in one component is logged; the others get theirs.
    template <class Handler>
    static Object* Send(Object* target, void (Handler::*method)(PointerEvent&), PointerEvent& event);
    template <class Handler> static Object* FindHandler(Object* target);
    template <class Handler> static bool Takes(const Object& object); // itself

private:
    friend class Frame;
    static void Step(); // at the start of a frame
    static void Clear();
    static void Guard(Component& component, const std::function<void()>& handler);
};

template <class Handler> bool PointerSystem::Takes(const Object& object) {
    return std::any_of(object.Components().begin(), object.Components().end(), [](auto& component) {
        return component->IsActive() && dynamic_cast<Handler*>(component.get());
    });
}

template <class Handler> Object* PointerSystem::FindHandler(Object* target) {
    while (target && !Takes<Handler>(*target)) target = target->Parent();
    return target;
}

template <class Handler>
Object* PointerSystem::Send(Object* target, void (Handler::*method)(PointerEvent&), PointerEvent& event) {
    auto* object = FindHandler<Handler>(target);
    if (!object) return nullptr;
    // An index walk: a handler may add components.
    for (size_t i = 0; i < object->Components().size(); i++) {
        auto& component = *object->Components()[i];
        auto* handler = component.IsActive() ? dynamic_cast<Handler*>(&component) : nullptr;
        if (handler) Guard(component, [&] { (handler->*method)(event); });
    }
    return object;
}
