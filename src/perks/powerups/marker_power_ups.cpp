// Power-ups that only show something: the rules know their perks by the id.
#include "app/audio_system.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "battle/view/battle_character_view.h"
#include "battle/view/character_ui_view.h"
#include "core/player_state.h"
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
    std::string Description() const override { // what a short tap leaves behind; the panel has its own rows
        bool ofEnemy = dynamic_cast<const Enemy*>(powerUpHost) != nullptr;
        std::string lines;
        for (auto& curse : BattleManager::Instance()->Player->playerState->BattleModifiers())
            if (ofEnemy ? curse->AffectsEnemy() : curse->AffectsPlayer())
                lines += (lines.empty() ? "" : "\n") + curse->Description();
        return lines;
    }

    REFLECT_TYPE(TowerModsPowerUp, BattlePowerUp)

protected:
    PowerUpInfoUI* InfoPanel(CharacterUIView& view) const override { return view.TowerPowerUpContainer(); }
};

} // namespace
