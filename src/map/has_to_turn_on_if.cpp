#include "core/condition.h"
#include "engine/object.h"

namespace {

// Hidden from its first frame on unless all that is so: a sign that somebody is about who could become a hero, say.
class HasToTurnOnIf : public Component {
    REFLECT_TYPE(HasToTurnOnIf, Component, conditions)

    Condition::List conditions;

    void Start() override {
        if (!Condition::AreMet(conditions)) GetObject().SetActive(false);
    }
};

} // namespace
