// What heroes gain by level-ups, events and rewards, and what curses hand to either side.
#pragma once

#include "engine/definition.h"
#include "engine/draw/texture.h"
#include "engine/text/texts.h"
#include "perks/weighting/dynamic_weight.h"

class PowerUp;

class Perk : public Definition {
public:
    REFLECTED_TYPE(Perk)

    bool ShowsInBestiary = true;
    int ID = 0;           // in saves
    std::string PerkName; // for logs and statistics
    bool Stackeable = false;
    bool Hidden = false;  // from every list of perks
    int MinimunLevel = 0; // of a hero to whom a level-up offers it
    SpriteRef Icon;
    Color IconColor; // by what it does
    LocalizedText Title, Description;
    std::vector<Shared<PowerUp>> allPowerUps;
    std::vector<Owned<IDynamicWeight>> allDynamicWeights; // offered more often to heroes that it suits

    int ExtraFlatHP() const; // that it gives
    float GetDynamicSum(const PlayerState& playerState) const;
};
