/*
 * Works out what the groups on an object and above it amount to, walking up the tree at each call
 * and storing nothing.
 */
#include "engine/ui/canvas_group.h"

REFLECTION_TYPE(CanvasGroup, Component, alpha, interactable, blocksRaycasts, ignoreParentGroups)

namespace {

// The groups that count for an object, the nearest first. Stops when visit answers false.
template <class Visit> void ForEachGroup(const Object& object, Visit visit) {
    for (auto* from = &object; from; from = from->Parent()) {
        auto* group = from->Get<CanvasGroup>();
        if (!group || !group->IsEnabled()) continue;
        // The group is visited before the walk ends, so one that ignores its parents still counts
        // itself.
        if (!visit(*group) || group->ignoreParentGroups) return;
    }
}

} // namespace

float CanvasGroup::AlphaOf(const Object& object) {
    float alpha = 1;
    ForEachGroup(object, [&](auto& group) { return (alpha *= group.alpha) > 0; });
    return alpha;
}

bool CanvasGroup::IsInteractable(const Object& object) {
    bool interactable = true;
    // The assigned value is also the answer to the walk: the first group that is off ends it, so
    // one further up can't switch it on again.
    ForEachGroup(object, [&](auto& group) { return interactable = group.interactable; });
    return interactable;
}

bool CanvasGroup::BlocksRaycasts(const Object& object) {
    bool blocks = true;
    ForEachGroup(object, [&](auto& group) { return blocks = group.blocksRaycasts; });
    return blocks;
}
