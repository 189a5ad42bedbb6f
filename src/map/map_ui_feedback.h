// Flashes over the run map: an event has hurt the hero, or done him good.
#pragma once

#include "engine/object.h"

class Animator;
class Image;
class Label;
struct PlayerReceivedMapEventDamage;
struct PlayerReceivedMapEventHealth;

class MapUIFeedback : public Component {
public:
    REFLECTED(MapUIFeedback)

protected:
    void Flash(const std::string& amount);

private:
    Ref<Image> vignette;
    Ref<RectTransform> place; // of the amount: over the hero
    Ref<Label> text;
    Ref<Animator> textAnimator;
};

class MapUIDamageFeedback : public MapUIFeedback {
public:
    REFLECTED_TYPE(MapUIDamageFeedback)

protected:
    void Start() override;

private:
    void Show(const PlayerReceivedMapEventDamage& event);

    float duration = 0.3f, stg = 90; // how long and how far the camera shakes, in degrees
    int vibrato = 10;
};

class MapUIHealFeedback : public MapUIFeedback {
public:
    REFLECTED_TYPE(MapUIHealFeedback)

protected:
    void Start() override;

private:
    void Show(const PlayerReceivedMapEventHealth& event);
};
