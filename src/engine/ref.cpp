/*
 * Names the missing type in the error for an empty reference, and makes the life record that a
 * target shares with its references.
 */
#include "engine/ref.h"

#include <stdexcept>
#include <string>

void ThrowAbsent(std::string_view function) {
    auto type = function.substr(function.find("T = ") + 4); // of "void ThrowAbsent() [with T = Toggle]"
    type.remove_suffix(1);
    throw std::logic_error("no " + std::string(type) + " where one is needed");
}

LifeRef::LifeRef(Referable* target) {
    if (!target) throw std::logic_error("a reference to something that nothing can refer to");
    // A new record counts one holder, the target itself, so it outlasts whichever side goes first.
    if (!target->life) target->life = new Referable::Life;
    life = target->life;
    life->holders++;
}

void Referable::Life::Free() { delete this; }
