// Leads from the title straight into a battle, for whoever works on one.
#pragma once

#include "engine/component.h"

class BattleStarter : public Component {
public:
    REFLECTED_TYPE(BattleStarter)

    std::string enemies; // names of definitions: "Aphid" or "MossSnail+PantryAnt"
    std::string heroClass = "WARRIOR";
    std::string cards, perks; // in the hero's bag and among his perks, beside those he starts with
    int seed = 1;
    bool crowded = false; // two allies at the hero's side, and statuses on everybody

    void Check() const; // throws when there is no such thing

protected:
    void Start() override { StartTask(StartBattle()); }

private:
    Task<> StartBattle();
    static void Crowd();
};
