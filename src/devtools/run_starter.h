// Leads from the title straight onto the map of a new run, for whoever works on one.
#pragma once

#include "core/player_state_data.h"
#include "engine/component.h"

// Begins a run on a map of that land: the one named, or the one that the seed gives.
HeroRecord NewHeroOnMap(const std::string& heroClass, const std::string& seed, const std::string& zone = "Ruins_Easy",
                        int level = 0, const std::string& map = "");

class RunStarter : public Component {
public:
    REFLECTED_TYPE(RunStarter)

    std::string zone; // "Ruins_Easy"; "choose" leads to the story map instead, "arena" to its shop
    std::string heroClass = "WARRIOR";
    std::string seed = "1";
    int level = 0;        // of the map, 0 the first one; the last one is the boss's
    std::string map;      // instead of the one that the seed gives
    bool levelUp = false; // the hero begins with one, chosen on a single page

    void Check() const; // throws when there is no such thing

protected:
    void Start() override { StartTask(StartRun()); }

private:
    Task<> StartRun();
};
