#include "engine/ref.h"

#include <stdexcept>

LifeRef::LifeRef(Referable* target) {
    if (!target) throw std::logic_error("a reference to something that nothing can refer to");
    if (!target->life) target->life = new Referable::Life;
    life = target->life;
    life->holders++;
}

void Referable::Life::Free() { delete this; }

void LifeRef::ThrowGone() { throw std::logic_error("used a reference to nothing"); }
