#include "classes/skill_definition.h"

#include "battle/combatants/character.h"
#include "battle/view/battle_character_view.h"
#include "classes/skill_activation_progress.h"
#include "core/player_state.h"

REFLECTION_TYPE(SkillDefinition, Definition, targetDamageToActivate, Name, Description, ProgressDescription,
                battleSkillUI, battleSkillNPCUI, infoSkillUI, EffectTemplate)

void SkillDefinition::Bind(Character& character) { SkillHost = &character; }

void SkillDefinition::Execute(Character& character) {
    character.playerState->skillProgress->Reset();
    if (EffectTemplate && character.View) EffectTemplate.Instantiate(&character.View->GetObject());
}

void SkillActivationProgress::AddProgress(float progress) {
    if (exhausted || (progress >= 0 && IsFulfilled()) || (progress < 0 && currentDamageProgress == 0)) return;
    currentDamageProgress = std::clamp(currentDamageProgress + progress, 0.f, maxDamageProgress);
    OnProgressChanged.Raise(currentDamageProgress);
    if (IsFulfilled()) OnProgressCompleted.Raise();
}

void SkillActivationProgress::Reset() {
    currentDamageProgress = 0;
    OnReset.Raise();
}

void SkillActivationProgress::SetExhausted(bool isExhausted) {
    exhausted = isExhausted;
    OnExhasuted.Raise(exhausted);
}

std::shared_ptr<SkillActivationProgress> SkillActivationProgress::Clone() const {
    return std::make_shared<SkillActivationProgress>(static_cast<const SkillProgressRecord&>(*this));
}
