// The icon of a power-up beside its holder: it counts, and it jumps when the power-up acts.
#pragma once

#include "battle/view/battle_icon.h"
#include "core/common_types.h"

class Character;
class IPowerUpBattleIcon;
class PowerUpInfoUI;

class PowerUpStatusIcon : public BattleIcon {
public:
    REFLECTED_TYPE(PowerUpStatusIcon)
    static constexpr const char* Template = "Battle/PowerUpIcon";

    Event<bool, const std::string&, const Sprite*, PowerUpInfoUI*> OnInfo; // to show or hide it in this panel

    // It follows this one from now on.
    void UpdatePowerUpIcon(IPowerUpBattleIcon& updatePowerUp, const Character& holder);
    void Activate(float delay = 0, bool loop = false); // looping: it is armed, until the next call
    bool IsQuiet() const override;

protected:
    void LateUpdate() override;
    void Explain(bool show) override;
    std::string Explanation() const override;

private:
    Ref<IPowerUpBattleIcon> powerUp;
    bool isOfHero = true; // the player's
    Ref<Image> element;   // that it counts, on its corner
    Element shownElement = Element::NONE;
};
