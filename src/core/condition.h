// Something that must be so before a quest, a building, a card or an event is offered, or a class, a pet or a land is
// reached. Nothing is kept: each looks at the account, or at the run, whenever it is asked.
//
//     "requirements": ["Conditions/ShrineUpgradeRequirement", {"type": "ZonesWon", "zones":
//     ["Zones/Ruins/Ruins_Easy"]}]
//
// The kinds are in city/account_conditions.cpp and events/run_conditions.cpp.
#pragma once

#include "engine/definition.h"
#include "engine/text/texts.h"

class Condition : public Definition {
public:
    REFLECTED_TYPE(Condition)

    LocalizedText description; // what is to be done for it; some kinds know that by themselves
    bool isNot = false;        // the opposite must be so

    bool IsMet() const { return Holds() != isNot; }
    virtual LocalizedText Description() const { return description; }

    using List = std::vector<Shared<Condition>>;
    static const Condition* FirstMissing(const List& conditions); // none when all are met
    static bool AreMet(const List& conditions) { return !FirstMissing(conditions); }

private:
    virtual bool Holds() const { return true; }
};
