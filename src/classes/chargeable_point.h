// One pip of a row that counts something.
#pragma once

#include "engine/object.h"

class Animator;

class ChargeablePoint : public Component {
public:
    REFLECTED_TYPE(ChargeablePoint)

    void Charge(bool charged);

    // As many as the amount needs, a broken one included.
    static std::vector<Ref<ChargeablePoint>> MakeRow(const TemplateRef& point, Object& container, float amount);
    static void ChargeRow(const std::vector<Ref<ChargeablePoint>>& row, float charge);

private:
    Ref<Animator> animator;
};
