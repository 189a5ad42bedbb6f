// Plain events: an object tells whoever listens.
#pragma once

#include <cstring>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/ref.h"

// Handlers run in the order in which they were added, on a snapshot: one added while the
// event is raised waits for the next time, one removed still runs. A handler whose owner
// is gone never runs.
template <class... Args> class Event {
public:
    template <class T, class U> void Add(T* owner, void (U::*method)(Args...)) {
        U* target = owner;
        Insert(owner, Key(target, method), [target, method](Args... args) { (target->*method)(args...); });
    }
    void Add(Referable* owner, std::function<void(Args...)> handler) { Insert(owner, {}, std::move(handler)); }

    // Removes one registration of the method; nothing when there is none.
    template <class T, class U> void Remove(T* owner, void (U::*method)(Args...)) {
        U* target = owner;
        RemoveFirst([&, key = Key(target, method)](const Handler& handler) { return handler.key == key; });
    }
    // Removes every handler that the owner has added.
    void RemoveAllOf(const Referable* owner) {
        if (!handlers) return;
        auto left = std::make_shared<Handlers>();
        for (auto& handler : *handlers)
            if (!(handler.owner == owner)) left->push_back(handler);
        handlers = std::move(left);
    }
    void Clear() { handlers = nullptr; }

    void Raise(Args... args) const {
        auto snapshot = handlers;
        if (!snapshot) return;
        for (auto& handler : *snapshot)
            if (handler.owner) handler.call(args...);
    }

    bool HasListeners() const {
        return handlers &&
               std::any_of(handlers->begin(), handlers->end(), [](auto& handler) { return !!handler.owner; });
    }

private:
    struct Handler {
        Ref<Referable> owner;
        std::string key;
        std::function<void(Args...)> call;
    };
    using Handlers = std::vector<Handler>;

    template <class U> static std::string Key(U* owner, void (U::*method)(Args...)) {
        std::string key(sizeof owner + sizeof method, '\0');
        std::memcpy(key.data(), &owner, sizeof owner);
        std::memcpy(key.data() + sizeof owner, &method, sizeof method);
        return key;
    }

    // Handlers are copied only when they change, so that a raise costs no copy.
    void Insert(Referable* owner, std::string key, std::function<void(Args...)> call) {
        auto longer = std::make_shared<Handlers>();
        if (handlers)
            for (auto& handler : *handlers)
                if (handler.owner) longer->push_back(handler);
        longer->push_back({owner, std::move(key), std::move(call)});
        handlers = std::move(longer);
    }
    template <class Test> void RemoveFirst(Test test) {
        if (!handlers) return;
        auto found = std::find_if(handlers->begin(), handlers->end(), test);
        if (found == handlers->end()) return;
        auto left = std::make_shared<Handlers>(*handlers);
        left->erase(left->begin() + (found - handlers->begin()));
        handlers = std::move(left);
    }

    std::shared_ptr<const Handlers> handlers;
};
