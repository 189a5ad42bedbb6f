/*
 * Keeps a battle icon in step with one power-up and its holder. UpdatePowerUpIcon sets both, and
 * LateUpdate then reads the picture, count and element afresh, so the power-up need not report
 * changes. Until one is set, drawing and explaining do nothing and the icon counts as quiet.
 */
#include "perks/powerups/power_up_status_icon.h"

#include "battle/combatants/character.h"
#include "battle/view/elemental_weakness_resistance_icon.h"
#include "engine/motion/tween.h"
#include "engine/ui/image.h"
#include "perks/powerups/battle_power_up.h"

REFLECTION_TYPE(PowerUpStatusIcon, BattleIcon, element)

void PowerUpStatusIcon::UpdatePowerUpIcon(IPowerUpBattleIcon& updatePowerUp, const Character& holder) {
    powerUp = &updatePowerUp;
    isOfHero = holder.IsPlayer;
    LateUpdate();
}

void PowerUpStatusIcon::LateUpdate() {
    if (!powerUp) return;
    Show(powerUp->AsPowerUp().icon.Get(), powerUp->IconCount());
    // exchange stores the new element and returns the old one, so the badge and its endless pulse
    // restart only when the element changes.
    if (std::exchange(shownElement, powerUp->IconElement()) == powerUp->IconElement()) return;
    ElementalWeaknessResistanceIcon::ShowElement(*element, shownElement);
    Tween::KillAll(element);
    Tween::Scale(element, 0.9f, 0.4f).From(0.5f).Ease(Ease::InOutQuad).Loops(Endless, Loop::YoYo);
}

bool PowerUpStatusIcon::IsQuiet() const { return !powerUp || powerUp->IconCount().empty(); }

void PowerUpStatusIcon::Activate(float delay, bool loop) {
    // A looping tween doesn't end by itself and may be cut at any size, so it is stopped and the
    // scale reset first.
    Tween::KillAll(*this);
    GetTransform().SetLocalScale(vec3(1));
    if (loop) Tween::Scale(*this, 1.15f, 0.4f).Delay(delay).Ease(Ease::InOutQuad).Loops(Endless, Loop::YoYo);
    else Tween::PunchScale(*this, 0.45f, 0.5f, 6, 0.6f).Delay(delay);
}

std::string PowerUpStatusIcon::Explanation() const {
    if (!powerUp) return "";
    auto& shown = powerUp->AsPowerUp();
    auto text = shown.Description();
    // A perk's own text says "you" to whoever has it.
    bool saysYou = shown.description.key.ends_with("_desc");
    return saysYou && !isOfHero ? Texts::Get("Perks", "of_others", {text}) : text;
}

void PowerUpStatusIcon::Explain(bool show) {
    if (powerUp) OnInfo.Raise(show, Explanation(), powerUp->AsPowerUp().icon.Get(), powerUp->InfoUIToUse());
}
