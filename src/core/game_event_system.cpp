/*
 * Delivers events to the handlers registered for their exact type, in order of registration. Tell
 * serves this bus first and then, for a scene's bus, the persistent one. Removal takes two steps:
 * Mark notes an invoker, and RemoveInvokers erases it once no dispatch is running.
 */
#include "core/game_event_system.h"

#include "core/game_manager.h"

void GameEventSystem::AddInvoker(std::type_index type, Referable* owner, HandlerKey target,
                                 std::function<void(const GameEvent&)> invoke) {
    auto& list = handlers[type];
    if (!list) list = std::make_shared<Invokers>();
    // Marks hold raw addresses. Were a marked invoker freed here, a new one could get the same
    // address and be taken for removed.
    if (!dispatchingCounter && !toRemove.contains(type)) // marks refer to them
        std::erase_if(*list, [](auto& invoker) { return !invoker->owner; });
    list->push_back(std::make_shared<Invoker>(Invoker{owner, target, std::move(invoke)}));
}

// Outside a dispatch the invoker stays in its list but is skipped, until the end of the next
// dispatch of any type erases it.
void GameEventSystem::Mark(std::type_index type, const HandlerKey& target) {
    auto& marks = toRemove[type];
    if (!marks) marks = std::make_shared<std::set<const Invoker*>>();
    auto list = handlers.find(type);
    if (list == handlers.end()) return;
    for (auto& invoker : *list->second)
        if (invoker->target == target) {
            marks->insert(invoker.get());
            return;
        }
}

bool GameEventSystem::Tell(std::type_index type, const GameEvent& event) {
    bool heard = DispatchAs(type, event);
    if (auto* game = isOfScene ? GameManager::Instance() : nullptr)
        heard |= game->persistentEventSystem.DispatchAs(type, event);
    return heard;
}

bool GameEventSystem::DispatchAs(std::type_index type, const GameEvent& event) {
    struct Dispatching { // also ends when a handler throws
        GameEventSystem& bus;
        explicit Dispatching(GameEventSystem& bus) : bus(bus) { bus.dispatchingCounter++; }
        ~Dispatching() {
            // The count has to drop first, or RemoveInvokers would return early. In a nested
            // dispatch it falls from 2 to 1 and nothing is erased yet.
            bus.dispatchingCounter--;
            bus.RemoveInvokers();
        }
    } dispatching(*this);

    auto found = handlers.find(type);
    if (found == handlers.end()) return false;
    auto list = found->second; // both outlive a Clear by a handler
    auto marked = toRemove.find(type);
    auto marks = marked == toRemove.end() ? nullptr : marked->second;
    bool called = false;
    size_t count = list->size(); // one registered meanwhile waits for the next dispatch
    for (size_t i = 0; i < count; i++) {
        // Copied, not referenced: a handler that registers another may make the vector reallocate,
        // and the copy keeps this invoker alive while it runs.
        auto invoker = (*list)[i];
        if (!invoker->owner || (marks && marks->contains(invoker.get()))) continue;
        called = true;
        invoker->invoke(event);
    }
    return called;
}

void GameEventSystem::RemoveInvokers() {
    if (dispatchingCounter != 0) return;
    for (auto& [type, marks] : toRemove)
        if (auto list = handlers.find(type); list != handlers.end())
            std::erase_if(*list->second,
                          [&](auto& invoker) { return !invoker->owner || marks->contains(invoker.get()); });
    toRemove.clear();
}

// A dispatch under way keeps its own hold on the list, so its remaining handlers still run after
// this if their owners exist.
void GameEventSystem::Clear() {
    handlers.clear();
    toRemove.clear();
}
