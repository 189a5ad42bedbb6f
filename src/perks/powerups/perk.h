// What heroes gain by level-ups, events and rewards, and what curses hand to either side.
#pragma once

#include "core/common_types.h"
#include "engine/definition.h"
#include "engine/draw/texture.h"
#include "engine/text/texts.h"
#include "perks/weighting/dynamic_weight.h"

class PowerUp;

class Perk : public Definition {
public:
    REFLECTED_TYPE(Perk)

    bool ShowsInBestiary = true;
    int ID = 0;                       // in saves
    std::string PerkName;             // for logs and statistics; its key unless told
    std::vector<PlayerClass> classes; // whose level-ups offer it
    bool forEveryClass = false;
    bool Stackeable = false;
    bool Hidden = false;  // from every list of perks
    int MinimunLevel = 0; // of a hero to whom a level-up offers it
    SpriteRef Icon;
    Color IconColor;                  // by what it does
    LocalizedText Title, Description; // KEY and KEY_desc of the table Perks for what classes are offered
    std::vector<Shared<PowerUp>> allPowerUps;
    std::vector<Owned<IDynamicWeight>> allDynamicWeights; // offered more often to heroes that it suits

    void AfterRead();

    bool IsOfferedTo(PlayerClass playerClass) const;
    int ExtraFlatHP() const; // that it gives
    float GetDynamicSum(const PlayerState& playerState) const;
};
