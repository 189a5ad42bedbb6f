// Who somebody is in the league: name, bowl and points. On the city's panel the player, in a battle the opponent.
#pragma once

#include "engine/object.h"

class Image;
class Label;
class ReportButton;
struct ArenaPlayerStateData;

class ArenaPlayerInfo : public Component {
public:
    REFLECTED_TYPE(ArenaPlayerInfo)

    void Setup(const ArenaPlayerStateData& player);

private:
    Ref<Label> playerNameLabel, playerRatingLabel, tierLabel;
    Ref<Image> tierIcon;
    Ref<ReportButton> reportButton; // of opponents
};
