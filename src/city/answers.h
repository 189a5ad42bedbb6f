// ANSWERS: a kind of building or upgrade of which data files know no more than the name. In a .cpp:
//
//     ANSWERS(CityArmoryFeature, CityFeatureDefinition, Unlocked, TownHall().isArmoryUnlocked())
#pragma once

#include "core/account.h"

#define ANSWERS(Kind, Base, Question, answer)             \
    class Kind : public Base {                            \
        REFLECT_TYPE(Kind, Base)                          \
        bool Question() const override { return answer; } \
    };
