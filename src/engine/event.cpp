/*
 * Keeps an event's handlers in a list that is shared until somebody changes it. Each change goes
 * through ToChange, which copies the list if a raise or another event holds it too, so a snapshot
 * being walked stays as it was.
 */
#include "engine/event.h"

#include <algorithm>

EventBase::EventBase(const EventBase&) = default;
EventBase& EventBase::operator=(const EventBase&) = default;
EventBase::~EventBase() = default;

// A copy only while somebody else holds the list: a raise, or an event that was copied.
template <class Handlers> static Handlers& ToChange(std::shared_ptr<const Handlers>& handlers) {
    if (!handlers) handlers = std::make_shared<Handlers>();
    else if (handlers.use_count() > 1) handlers = std::make_shared<Handlers>(*handlers);
    // Casting const away is allowed because every list is made as a non-const one above.
    return const_cast<Handlers&>(*handlers);
}

void EventBase::Clear() { handlers = nullptr; }

// Looks before it changes, so that an owner without handlers costs no copy.
void EventBase::RemoveAllOf(const Referable* owner) {
    auto isOwners = [&](auto& handler) { return handler.owner == owner; };
    if (handlers && std::any_of(handlers->begin(), handlers->end(), isOwners))
        std::erase_if(ToChange(handlers), isOwners);
}

void EventBase::Insert(Referable* owner, const HandlerKey& key, const Call* call) {
    std::shared_ptr<const Call> owned(call);
    auto& list = ToChange(handlers);
    // Handlers whose owner is gone are swept out here.
    std::erase_if(list, [](auto& handler) { return !handler.owner; });
    list.push_back({owner, key, std::move(owned)});
}

void EventBase::RemoveFirst(const HandlerKey& key) {
    if (!handlers) return;
    auto found = std::find_if(handlers->begin(), handlers->end(), [&](auto& handler) { return handler.key == key; });
    if (found == handlers->end()) return;
    // An index, since ToChange may put a copy in place of the list that the iterator points into.
    auto place = found - handlers->begin();
    auto& list = ToChange(handlers);
    list.erase(list.begin() + place);
}
