// The typed event bus: components tell each other what happened without knowing each other.
// One lives as long as the application, each scene has one of its own.
//
//     bus.AddEventListener(this, &Shop::OnRunRestarted);      void OnRunRestarted(const ::OnRunRestarted&);
//     bus.AddEventListener<OnStateModificatedEvent>(this, &Shop::Refresh);    void Refresh();
//     bus.Dispatch(OnRunCompleted{.won = true});
#pragma once

#include <map>
#include <set>
#include <typeindex>

#include "engine/event.h"

struct GameEvent {};

// Handlers of an event's very class run in the order of their registration, as often as they
// were registered. Removing one marks it: marks made while a dispatch runs take effect once
// the outermost one has ended. A handler whose owner is gone never runs.
class GameEventSystem {
public:
    template <class T, class Owner, class Class> void AddEventListener(Owner* owner, void (Class::*handler)(const T&)) {
        Class* target = owner;
        AddInvoker(typeid(T), owner, KeyOf(target, handler),
                   [target, handler](const GameEvent& event) { (target->*handler)(static_cast<const T&>(event)); });
    }
    template <class T, class Owner, class Class> void AddEventListener(Owner* owner, void (Class::*handler)()) {
        Class* target = owner;
        AddInvoker(typeid(T), owner, KeyOf(target, handler),
                   [target, handler](const GameEvent&) { (target->*handler)(); });
    }

    // Marks the first registration of this handler; a second mark before it is dropped changes nothing.
    template <class T, class Owner, class Class>
    void RemoveEventListener(Owner* owner, void (Class::*handler)(const T&)) {
        Mark(typeid(T), KeyOf(static_cast<Class*>(owner), handler));
    }
    template <class T, class Owner, class Class> void RemoveEvent(Owner* owner, void (Class::*handler)()) {
        Mark(typeid(T), KeyOf(static_cast<Class*>(owner), handler));
    }

    // Answers whether anybody was told.
    template <class T> bool Dispatch(const T& event) { return Tell(typeid(T), event); }

    void Clear();

    bool isOfScene = false; // then the persistent bus hears everything too, afterwards

private:
    struct Invoker {
        Ref<Referable> owner;
        HandlerKey target;
        std::function<void(const GameEvent&)> invoke;
    };
    using Invokers = std::vector<std::shared_ptr<const Invoker>>;

    void AddInvoker(std::type_index type, Referable* owner, HandlerKey target,
                    std::function<void(const GameEvent&)> invoke);
    void Mark(std::type_index type, const HandlerKey& target);
    bool Tell(std::type_index type, const GameEvent& event);
    bool DispatchAs(std::type_index type, const GameEvent& event);
    void RemoveInvokers();

    std::map<std::type_index, std::shared_ptr<Invokers>> handlers;
    std::map<std::type_index, std::shared_ptr<std::set<const Invoker*>>> toRemove;
    int dispatchingCounter = 0;
};
