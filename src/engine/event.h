// Plain events: an object tells whoever listens.
#pragma once

#include <array>
#include <cstring>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/ref.h"

// Tells an object's method from any other; all zeros stand for a handler without one.
using HandlerKey = std::array<char, 3 * sizeof(void*)>;
template <class T, class Method> HandlerKey KeyOf(T* owner, Method method) {
    static_assert(sizeof owner + sizeof method <= sizeof(HandlerKey));
    HandlerKey key{};
    std::memcpy(key.data(), &owner, sizeof owner);
    std::memcpy(key.data() + sizeof owner, &method, sizeof method);
    return key;
}

// What an event does whatever it tells: compiled once.
class EventBase {
public:
    // Removes every handler that the owner has added.
    void RemoveAllOf(const Referable* owner);
    void Clear();

protected:
    struct Call { // the std::function of the event's own kind
        virtual ~Call() = default;
    };
    struct Handler {
        Ref<Referable> owner;
        HandlerKey key;
        std::shared_ptr<const Call> call;
    };
    using Handlers = std::vector<Handler>;

    EventBase() = default;
    EventBase(const EventBase&);
    EventBase& operator=(const EventBase&);
    ~EventBase();

    void Insert(Referable* owner, const HandlerKey& key, const Call* call); // owns the call
    void RemoveFirst(const HandlerKey& key);

    std::shared_ptr<const Handlers> handlers; // copied only when they change, so that a raise costs no copy
};

// Handlers run in the order in which they were added, on a snapshot: one added while the
// event is raised waits for the next time, one removed still runs. A handler whose owner
// is gone never runs.
template <class... Args> class Event : public EventBase {
    using Function = std::function<void(Args...)>;
    struct OwnCall : Call {
        explicit OwnCall(Function function) : function(std::move(function)) {}
        Function function;
    };

public:
    template <class T, class U> void Add(T* owner, void (U::*method)(Args...)) {
        U* target = owner;
        Insert(owner, KeyOf(target, method),
               new OwnCall([target, method](Args... args) { (target->*method)(args...); }));
    }
    void Add(Referable* owner, Function handler) { Insert(owner, {}, new OwnCall(std::move(handler))); }

    // Removes one registration of the method; nothing when there is none.
    template <class T, class U> void Remove(T* owner, void (U::*method)(Args...)) {
        RemoveFirst(KeyOf(static_cast<U*>(owner), method));
    }

    void Raise(Args... args) const {
        auto snapshot = handlers;
        if (!snapshot) return;
        for (auto& handler : *snapshot)
            if (handler.owner) static_cast<const OwnCall*>(handler.call.get())->function(args...);
    }
};
