/*
 * Gives class skills their common behaviour and implements the meter that they charge. A skill
 * learns its host in Bind, and the helpers that reach the meter or report a use need that host.
 * AddProgress on the skill only dispatches an event on the battle's bus, while Execute empties the
 * meter directly. The meter updates its value first and then raises its own events, so listeners
 * read the new state.
 */
#include "classes/skill_definition.h"

#include "battle/combatants/character.h"
#include "battle/view/battle_character_view.h"
#include "classes/skill_activation_progress.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "engine/numbers.h"

REFLECTION_TYPE(SkillDefinition, Definition, targetDamageToActivate, Name, Description, ProgressDescription,
                battleSkillUI, battleSkillNPCUI, infoSkillUI, EffectTemplate)

void SkillDefinition::PrepareMeter(PlayerState& playerState) const {
    auto& meter = *playerState.skillProgress;
    // Only a maximum that is still unset is filled in, so one that the player already carries wins
    // over targetDamageToActivate.
    if (meter.maxDamageProgress <= 0) meter.maxDamageProgress = float(targetDamageToActivate); // never charged so far
}

void SkillDefinition::Bind(Character& character) { SkillHost = &character; }

void SkillDefinition::Execute(Character& character) {
    character.playerState->skillProgress->Reset();
    ShowEffect(character);
}

GameEventSystem& SkillDefinition::Bus() { return LiveScene::Current()->GameEventSystem; }
SkillActivationProgress& SkillDefinition::Meter() const { return *SkillHost->playerState->skillProgress; }
// Before Bind there is no host, and the answer is false for every ID.
bool SkillDefinition::IsHost(const std::string& playerID) const {
    return SkillHost && SkillHost->EventID() == playerID;
}

void SkillDefinition::AddProgress(float amount, bool reset, bool exhausted) {
    Bus().Dispatch(
        AddSkillProgressEvent{.character = SkillHost.Get(), .amount = amount, .reset = reset, .exhausted = exhausted});
}

void SkillDefinition::ShowEffect(Character& character) const {
    if (!EffectTemplate || !character.View) return;
    // Without a place for particles, the effect hangs on the view's own object.
    auto& place = character.View->statusParticles;
    EffectTemplate.TryInstantiate(place ? place.Get() : &character.View->GetObject());
}

void SkillDefinition::TellUsed(const std::string& analyticsData) const {
    if (SkillHost->autoAttack) return;
    Game().persistentEventSystem.Dispatch(OnPlayerUsedSkillEvent{
        .SkillName = name, .Class = SkillHost->playerState->playerClass, .AnalyticsData = analyticsData});
}

void SkillActivationProgress::AddProgress(float progress) {
    // An exhausted meter takes nothing, a full one no gains and an empty one no losses. These
    // cases return without raising an event. A full meter can still lose charge.
    if (exhausted || (progress >= 0 && IsFulfilled()) || (progress < 0 && currentDamageProgress == 0)) return;
    // With 95 of 100, a gain of 10 stops at 100; the change is raised first and the completion
    // after it.
    currentDamageProgress = std::clamp(currentDamageProgress + progress, 0.f, maxDamageProgress);
    OnProgressChanged.Raise(currentDamageProgress);
    if (IsFulfilled()) OnProgressCompleted.Raise();
}

void SkillActivationProgress::Reset() {
    // Exhaustion is left as it is; only the charge goes.
    currentDamageProgress = 0;
    OnReset.Raise();
}

void SkillActivationProgress::SetExhausted(bool isExhausted) {
    exhausted = isExhausted;
    OnExhasuted.Raise(exhausted);
}

std::string SkillActivationProgress::ChargeText() const {
    return NumberText(currentDamageProgress) + "/" + NumberText(maxDamageProgress);
}

std::shared_ptr<SkillActivationProgress> SkillActivationProgress::Clone() const {
    // The cast copies the SkillProgressRecord part alone. Whatever this class adds to it starts
    // fresh in the clone.
    return std::make_shared<SkillActivationProgress>(static_cast<const SkillProgressRecord&>(*this));
}
