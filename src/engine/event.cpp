#include "engine/event.h"

#include <algorithm>

EventBase::EventBase(const EventBase&) = default;
EventBase& EventBase::operator=(const EventBase&) = default;
EventBase::~EventBase() = default;

void EventBase::Clear() { handlers = nullptr; }

void EventBase::RemoveAllOf(const Referable* owner) {
    if (!handlers) return;
    auto left = std::make_shared<Handlers>();
    for (auto& handler : *handlers)
        if (!(handler.owner == owner)) left->push_back(handler);
    handlers = std::move(left);
}

bool EventBase::HasListeners() const {
    return handlers && std::any_of(handlers->begin(), handlers->end(), [](auto& handler) { return !!handler.owner; });
}

void EventBase::Insert(Referable* owner, const HandlerKey& key, const Call* call) {
    std::shared_ptr<const Call> owned(call);
    auto longer = std::make_shared<Handlers>();
    if (handlers)
        for (auto& handler : *handlers)
            if (handler.owner) longer->push_back(handler);
    longer->push_back({owner, key, std::move(owned)});
    handlers = std::move(longer);
}

void EventBase::RemoveFirst(const HandlerKey& key) {
    if (!handlers) return;
    auto found = std::find_if(handlers->begin(), handlers->end(), [&](auto& handler) { return handler.key == key; });
    if (found == handlers->end()) return;
    auto left = std::make_shared<Handlers>(*handlers);
    left->erase(left->begin() + (found - handlers->begin()));
    handlers = std::move(left);
}
