// The panel that floats beside a combatant: health, shield, statuses, power-ups, and the bubbles
// that explain them while a finger rests on one.
#pragma once

#include "engine/motion/tween.h"

class Animator;
class Image;
class Label;
class PaladinBlessingInfoUI;
class PaladinSkill;
class PointerTrigger;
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
    Ref<PaladinBlessingInfoUI> paladinBlessingInfoUI; // the bubble that lists a blessing's levels
    Ref<Image> hpFillBar, hpDamageBar;                // the second shows for a moment what was lost
    Ref<Label> hpLabel, shieldLabel;
    Ref<Animator> shieldAnim;                    // of the badge
    Ref<Object> shieldBkg, defaultBkg;           // what lies behind the bar, with and without a shield
    Ref<Object> statusPosition, powerUpPosition; // where bubbles stand

    // The bar with all that stands out of it, seen from the panel's middle. The badge counts at its full size.
    Rect Outline(bool withShield) const;

    void FoldIcons(); // what doesn't fit into its rows is told by a last chip, and shown by a tap on that
    int RowsOfIcons() const;

    // A bubble that is shown already, or is still closing, keeps its state.
    void ShowStatusInfo(bool show, bool atPowerUps);
    void ShowPaladinBlessingInfoUI(bool show, const PaladinSkill& skill);

protected:
    void Awake() override;

private:
    static void ShowBubble(Object& bubble, bool show, const Ref<Object>& anchor, Tween& tween);

    int iconRows = 3;
    Ref<PointerTrigger> moreIcons; // the last chip
    bool isUnfolded = false;

    Tween scaleTween, blessingTween; // each bubble closes by itself while another one opens
};
