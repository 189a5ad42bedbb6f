/*
 * Finds the first unmet condition in list order; an empty list gives null and so counts as met.
 */
#include "core/condition.h"

REFLECTION_TYPE(Condition, Definition, description, isNot)

const Condition* Condition::FirstMissing(const List& conditions) {
    auto missing = std::ranges::find_if(conditions, [](auto& condition) { return !condition->IsMet(); });
    return missing == conditions.end() ? nullptr : missing->get();
}
