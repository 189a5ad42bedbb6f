/*
 * Makes a row of pips for a maximum and lights those that a charge has at least begun to fill.
 */
#include "classes/chargeable_point.h"

#include "engine/motion/animator.h"

REFLECTION_TYPE(ChargeablePoint, Component, animator)

void ChargeablePoint::Charge(bool charged) { animator->SetBool("Charged", charged); }

std::vector<Ref<ChargeablePoint>> ChargeablePoint::MakeRow(const TemplateRef& point, Object& container, float amount) {
    std::vector<Ref<ChargeablePoint>> row;
    // Counting up to the amount rounds it up: 2.5 gives three pips, zero or less gives none.
    for (int i = 0; float(i) < amount; i++) row.push_back(point.Instantiate<ChargeablePoint>(&container));
    return row;
}

void ChargeablePoint::ChargeRow(const std::vector<Ref<ChargeablePoint>>& row, float charge) {
    for (size_t i = 0; i < row.size(); i++) row[i]->Charge(float(i) < charge);
}
