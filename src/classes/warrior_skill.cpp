// Second Wind: charged by every blow taken. It draws energies, doubles the whole hand, shields and heals.
#include "app/audio_system.h"
#include "battle/combatants/character.h"
#include "battle/energy/energy_manager.h"
#include "battle/energy/hand.h"
#include "classes/skill_activation_progress.h"
#include "classes/skill_definition.h"
#include "core/game_events.h"
#include "core/player_state.h"

namespace {

// Damage to the host's health and to its shield arrives as two separate events, and both fill the
// same meter by the amount of the damage.
class WarriorSkill : public SkillDefinition {
public:
    int shield = 0, hp = 0;
    std::vector<EnergyType> EnergiesToDraw;

    void Bind(Character& character) override {
        SkillDefinition::Bind(character);
        Bus().AddEventListener(this, &WarriorSkill::OnPlayerTakesDamage);
        Bus().AddEventListener(this, &WarriorSkill::OnShieldTakeDamage);
    }
    void Unbind() override {
        Bus().RemoveEventListener(this, &WarriorSkill::OnPlayerTakesDamage);
        Bus().RemoveEventListener(this, &WarriorSkill::OnShieldTakeDamage);
    }
    void OnEndBattleBeforeSaveState(PlayerState& playerState) override {
        // Only under rules where each fight starts fresh is the charge dropped; otherwise it stays
        // in the player state for the next battle.
        if (playerState.Rules().fightsFresh) playerState.skillProgress->Reset();
    }

    void Execute(Character& character) override {
        TellUsed();
        // The draw goes before the doubling, so that the new energies are doubled with those
        // already held.
        for (auto type : EnergiesToDraw) character.Draw(type, false);
        character.hand->DoubleEnergies();
        character.UpdateShield(float(shield), 1);
        character.UpdateHealth(float(hp), 1);
        AudioSystem::TriggerEvent("OnWarriorSkill");
        SkillDefinition::Execute(character);
    }

    REFLECT_TYPE(WarriorSkill, SkillDefinition, shield, hp, EnergiesToDraw)

private:
    // Gives the values for the skill's text in a fixed order: energies, shield, hp. Each entry of
    // EnergiesToDraw adds its own sprite tag, so a type listed twice shows two pictures.
    TextArguments Numbers() const override {
        std::string energies;
        for (auto type : EnergiesToDraw)
            energies +=
                "<sprite name=" + std::string(EnergyManager::Instance().GetEnergy(type, "")->Background.Name()) + ">";
        return {energies, shield, hp};
    }
    // The leading :: is needed: inside the class the plain name means this method, not the event.
    void OnPlayerTakesDamage(const ::OnPlayerTakesDamage& event) {
        if (IsHost(event.playerID)) AddProgress(event.damageAmount);
    }
    void OnShieldTakeDamage(const OnShieldTakeDamageEvent& event) {
        if (IsHost(event.playerID)) AddProgress(event.damageAmount);
    }
};

} // namespace
