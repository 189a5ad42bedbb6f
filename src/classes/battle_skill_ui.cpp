/*
 * Keeps the bar of a skill in step with its fighter's turns and with the charge meter. Follow
 * subscribes to both, and each event ends in a virtual handler, so the bar of a class can react
 * differently without subscribing anew. Setup adds the buttons: a click in the fighter's turn goes
 * through ActivateSkill to the skill's Execute, one outside it to a message. SetActive switches
 * between the charging and the ready view.
 */
#include "classes/battle_skill_ui.h"

#include "app/popup_manager.h"
#include "battle/combatants/character.h"
#include "classes/class_scriptable.h"
#include "classes/skill_activation_progress.h"
#include "classes/skill_definition.h"
#include "classes/skill_preview_popup.h"
#include "classes/ui_message.h"
#include "core/player_state.h"
#include "engine/motion/animator.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(BattleSkillUI, Component, notPlayerTurnSkillUsageFeedback, name, activateButton, notInTurnButton,
                progressContent, activationContent, animator)

void BattleSkillUI::Follow(Character& newCharacter, const std::shared_ptr<SkillDefinition>& newSkill,
                           const std::shared_ptr<SkillActivationProgress>& progress) {
    // Stored before subscribing, because the handlers read these fields.
    character = &newCharacter;
    skill = newSkill;
    skillProgress = progress;
    if (name) LocalizedLabel::Show(*name, skill->Name);
    character->OnEndTurn.Add(this, [this] { OnCharacterTurnEndedHandler(); });
    character->OnStartTurn.Add(this, [this] { OnCharacterTurnStartedHandler(); });
    progress->OnProgressCompleted.Add(this, [this] { OnSkillProgressComplete(); });
    progress->OnProgressChanged.Add(this, [this](float charge) { OnSkillProgressChange(charge); });
    progress->OnReset.Add(this, [this] { OnSkillReset(); });
    progress->OnExhasuted.Add(this, [this](bool exhausted) { OnExhaustedChanged(exhausted); });
}

void BattleSkillUI::Setup(Character& newCharacter, const std::shared_ptr<SkillDefinition>& newSkill,
                          const std::shared_ptr<SkillActivationProgress>& progress) {
    // Has to come first: SetActive below needs the meter that Follow stores.
    Follow(newCharacter, newSkill, progress);
    if (activateButton) activateButton->OnClick.Add(this, &BattleSkillUI::ActivateSkill);
    if (notInTurnButton) notInTurnButton->OnClick.Add(this, &BattleSkillUI::FeedbackMessageWhenNotInTurn);
    SetActive(skillProgress->Percentage() == 1);
}

void BattleSkillUI::Show(bool on) {
    if (animator) animator->SetBool("Show", on);
}

// A share of 0.9999999 counts as ready, 0.999 does not.
bool BattleSkillUI::IsReady() const { return std::abs(1 - skillProgress->Percentage()) < 1e-6f; }

void BattleSkillUI::SetActive(bool active) {
    if (progressContent) progressContent->SetActive(!active);
    if (activationContent) activationContent->SetActive(active);
    Show(active);
}

void BattleSkillUI::OnSkillProgressComplete() {
    SetActive(true);
    // The meter can fill outside the fighter's turn; the button then appears but stays locked
    // until OnCharacterTurnStartedHandler frees it.
    if (activateButton) activateButton->SetInteractable(character->isCurrentTurn && IsReady());
}

void BattleSkillUI::OnSkillReset() {
    SetActive(skillProgress->Percentage() == 1);
    if (activateButton) activateButton->SetInteractable(true);
}

void BattleSkillUI::OnExhaustedChanged(bool exhausted) {
    // A change outside the fighter's turn is ignored here, as the button is locked then anyway.
    if (activateButton && character->isCurrentTurn) activateButton->SetInteractable(!exhausted);
}

// Swaps the roles of the buttons: the one that fires is locked, and the one that explains why it
// cannot be used appears. The start of the turn reverses this.
void BattleSkillUI::OnCharacterTurnEndedHandler() {
    if (activateButton) activateButton->SetInteractable(false);
    if (notInTurnButton) notInTurnButton->GetObject().SetActive(true);
}

void BattleSkillUI::OnCharacterTurnStartedHandler() {
    if (notPlayerTurnSkillUsageFeedback) notPlayerTurnSkillUsageFeedback->Hide();
    if (activateButton) activateButton->SetInteractable(true);
    if (notInTurnButton) notInTurnButton->GetObject().SetActive(false);
}

// Not for one who fights by himself.
void BattleSkillUI::ActivateSkill() {
    if (character->autoAttack) return;
    if (character->isCurrentTurn && character->IsAlive()) {
        // Locked before Execute, so a second click cannot fire again meanwhile. If Execute leads
        // to OnSkillReset, the unlocking there remains in force, which it would not if the lock
        // came afterwards.
        activateButton->SetInteractable(false);
        skill->Execute(*character);
    }
    if (notInTurnButton) notInTurnButton->SetInteractable(!character->isCurrentTurn);
}

void BattleSkillUI::FeedbackMessageWhenNotInTurn() {
    if (character->autoAttack || character->isCurrentTurn || !IsReady()) return;
    if (notPlayerTurnSkillUsageFeedback) notPlayerTurnSkillUsageFeedback->Show();
}

void BattleSkillUI::OnPointerDown(PointerEvent& event) {
    auto* dialogs = PopupManager::Instance();
    // Follow sets skill and character together, so a skill also means that there is a character to
    // read from below.
    if (!event.IsFirst() || !skill || !dialogs) return;
    // The popup is chosen by class and skill level. This needs a character with a playerState.
    auto heroClass = character->playerState->currentClassData();
    dialogs
        ->OpenPopup<SkillPreviewPopup>(
            SkillPreviewPopup::NameFor(heroClass->Class, character->currentStats->SkillLevel))
        ->Setup(*character, skill->Name, skill->Explanation(), skill->ProgressDescription);
}
