// Power-ups that only show something: the rules know their perks by the id.
#include "app/audio_system.h"
#include "battle/combatants/character.h"
#include "battle/view/battle_character_view.h"
#include "battle/view/character_ui_view.h"
#include "perks/modifiers/modifier.h"
#include "perks/powerups/battle_power_up.h"

namespace {

class PermanentArmorPowerUp : public BattlePowerUp {
public:
    REFLECT_TYPE(PermanentArmorPowerUp, BattlePowerUp)
};
class ResilientPowerUp : public BattlePowerUp {
public:
    REFLECT_TYPE(ResilientPowerUp, BattlePowerUp)
};
class SundererPowerUp : public BattlePowerUp {
public:
    REFLECT_TYPE(SundererPowerUp, BattlePowerUp)
};
// Smoke around whoever means it.
class EvilDeravPowerUp : public BattlePowerUp {
public:
    void OnBattleStart(Character& holder) override {
        if (holder.View && holder.View->statusParticles)
            evilParticle.TryInstantiate(holder.View->statusParticles.Get());
    }

    REFLECT_TYPE(EvilDeravPowerUp, BattlePowerUp, evilParticle)

private:
    TemplateRef evilParticle{"Battle/Status/Evil"};
};
class ScavengerPowerUp : public MapPowerUp {
public:
    REFLECT_TYPE(ScavengerPowerUp, MapPowerUp)
};

// Tells that the shield has outlasted the round.
class ArmoredPowerUp : public BattlePowerUp {
public:
    void OnStartTurn(Character& character) override {
        if (character.currentStats->CurrentShield <= 0) return;
        AudioSystem::TriggerEvent("OnShield");
        Activate();
    }

    REFLECT_TYPE(ArmoredPowerUp, BattlePowerUp)
};

// Lists the run's curses that act on this side.
class TowerModsPowerUp : public BattlePowerUp {
public:
    std::string Description() const override {
        std::string lines;
        for (auto& curse : powerUpHost->Curses()) lines += (lines.empty() ? "" : "\n") + curse->Description();
        return lines;
    }

    REFLECT_TYPE(TowerModsPowerUp, BattlePowerUp)

protected:
    PowerUpInfoUI* InfoPanel(CharacterUIView& view) const override { return view.TowerPowerUpContainer(); }
};

} // namespace
