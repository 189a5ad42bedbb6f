// How the hero of a run fares: life, experience, level, and whether the key was found.
#pragma once

#include "engine/motion/tween.h"

class Image;
class Label;
class LocalizeSmartText;
class PlayerState;

class MapPlayerStatsUI : public Component {
public:
    REFLECTED_TYPE(MapPlayerStatsUI)

    void Setup(const PlayerState& state) { UpdateView(state); }
    void UpdateView(const PlayerState& state);
    void PingKeyMissing();

private:
    Ref<Image> HpBar, expBar;
    Ref<Label> HpLabel;
    // Not on every panel.
    Ref<Label> expLabel, keyLabel;
    Ref<LocalizeSmartText> levelLabel;
    Ref<Image> keySprite;
    bool isOfRun = true; // not of a slime whose climb is over: no curse hides its numbers
    Color missingKeyColor, greenLifeColor, yellowLifeColor, redLifeColor;
};
