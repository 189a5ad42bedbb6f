// The panel that floats beside a combatant: health, shield, statuses, power-ups, and the bubbles
// that explain them while a finger rests on one.
#pragma once

#include "engine/motion/tween.h"

class Animator;
class Image;
class Label;
class PowerUpInfoUI;

class StatusUI : public Component {
public:
    REFLECTED_TYPE(StatusUI)

    Ref<Object> status;                 // all its icons
    Ref<Object> statusGrid, powerUps;   // where each kind of them goes
    Ref<Object> statusInfo;             // the bubble of a status
    Ref<Label> statusEffectDescription; // in it
    Ref<Image> statusEffectIcon;        // in it
    Ref<PowerUpInfoUI> powerUpContainer, towerPowerUpContainer;
    Ref<Image> hpFillBar, hpDamageBar; // the second shows for a moment what was lost
    Ref<Label> hpLabel, shieldLabel;
    Ref<Animator> shieldAnim;                    // of the badge
    Ref<Object> shieldBkg, defaultBkg;           // what lies behind the bar, with and without a shield
    Ref<Object> statusPosition, powerUpPosition; // where bubbles stand

    // A bubble that is shown already, or is still closing, keeps its state.
    void ShowStatusInfo(bool show, bool atPowerUps);

private:
    Tween scaleTween;
};
