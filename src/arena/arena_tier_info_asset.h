// A tier of the arena's league, which players call a bowl, and the points that reach it. Its name is the key of its
// text in the table Arena.
#pragma once

#include "core/purse.h"
#include "engine/definition.h"
#include "engine/draw/texture.h"
#include "engine/text/texts.h"

class ArenaTierInfoAsset : public Definition {
public:
    REFLECTED_TYPE(ArenaTierInfoAsset)

    static const std::vector<Shared<ArenaTierInfoAsset>>& All(); // from the smallest one up
    static const ArenaTierInfoAsset& Of(double elo);             // the first one also for less than its own points

    LocalizedText Name() const { return {"Arena", name}; }

    SpriteRef tierIcon;
    float baseEloRating = 0; // it begins with these points
    std::vector<std::string> skinsIdsToUnlock;
    Price rewards; // for whoever ends a week with it
};
