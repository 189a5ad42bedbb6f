/*
 * Takes an energy only while the host's skill has charge, and announces it with an event instead
 * of spending the charge itself. ProjectEnergy lets a picture of the energy grow here, and
 * ClearEnergies shrinks it again and brings back the pulse that SetPulse asked for last.
 */
#include "classes/sorcerer_skill_input.h"

#include "battle/combatants/character.h"
#include "battle/energy/energy.h"
#include "battle/energy/energy_scriptable.h"
#include "classes/skill_activation_progress.h"
#include "core/game_events.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "engine/motion/tween.h"
#include "engine/ui/image.h"

REFLECTION_TYPE(SorcererSkillUIInput, SkillEnergyInput, energyProjection, energySlotImage)

void SorcererSkillUIInput::Awake() { TurnOffEnergyProyection(); }
void SorcererSkillUIInput::TurnOffEnergyProyection() {
    if (energyProjection) energyProjection->SetActive(false);
}

bool SorcererSkillUIInput::HasRoom() const { return energyHost->playerState->skillProgress->currentDamageProgress > 0; }

void SorcererSkillUIInput::Tell(Energy& energy) {
    LiveScene::Tell(OnSorcererEnergyConsumedEvent{.playerID = energyHost->EventID(), .ConsumedEnergy = &energy});
}

void SorcererSkillUIInput::ProjectEnergy(Energy* energy) {
    Grow();
    if (!energyProjection) return;
    energyProjection->SetActive(true);
    if (auto* picture = energyProjection->Get<Image>()) picture->sprite = energy->energyData->Background;
    Tween::CompleteAll(energyProjection);
    // Switched on a second time because CompleteAll may finish a shrink from ClearEnergies, whose
    // OnComplete has just switched the projection off.
    energyProjection->SetActive(true);
    Tween::Scale(energyProjection, 1, 0.2f).From(0).Ease(Ease::InOutBack);
}

void SorcererSkillUIInput::ClearEnergies() {
    EnablePulse(pulse);
    // A projection that is already hidden must not jump to full size just to shrink again.
    if (!energyProjection || !energyProjection->IsActive()) return;
    Tween::CompleteAll(energyProjection);
    Tween::Scale(energyProjection, 0, 0.2f)
        .From(1)
        .Ease(Ease::InOutBack)
        .OnComplete(this, &SorcererSkillUIInput::TurnOffEnergyProyection);
}

void SorcererSkillUIInput::SetPulse(bool on) {
    pulse = on;
    EnablePulse(on);
}

void SorcererSkillUIInput::SetColor(Color color) {
    if (!energySlotImage) return;
    // Of two tints in quick succession only the later one may decide the colour.
    Tween::KillAll(energySlotImage);
    Tween::Tint(energySlotImage, color, 0.2f);
}
