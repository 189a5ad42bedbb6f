// The bar of a class skill beside its fighter: its name, its charge and, for the player, the button that
// fires it. A press on it opens its explanation. Each class has a bar of its own.
#pragma once

#include "engine/ui/pointer.h"

class Animator;
class Button;
class Character;
class Label;
class SkillActivationProgress;
class SkillDefinition;
class UIMessage;

class BattleSkillUI : public Component, public Pressable {
public:
    REFLECTED_TYPE(BattleSkillUI)

    void OnPointerDown(PointerEvent& event) override;
    virtual void Setup(Character& character, const std::shared_ptr<SkillDefinition>& skill,
                       const std::shared_ptr<SkillActivationProgress>& progress);

protected:
    virtual void OnExhaustedChanged(bool exhausted);
    virtual void OnSkillReset();
    virtual void OnSkillProgressChange(float /*fillProgress*/) {} // the charge, not its share
    virtual void OnSkillProgressComplete();
    virtual void SetActive(bool active); // ready to fire
    virtual void OnCharacterTurnEndedHandler();
    virtual void OnCharacterTurnStartedHandler();

    // Keeps the three and listens to the fighter's turns and the meter.
    void Follow(Character& character, const std::shared_ptr<SkillDefinition>& skill,
                const std::shared_ptr<SkillActivationProgress>& progress);
    void Show(bool on);   // the flag of its animation
    bool IsReady() const; // up to an error of rounding

    Ref<Character> character;
    std::shared_ptr<SkillDefinition> skill;
    std::shared_ptr<SkillActivationProgress> skillProgress;
    Ref<Object> progressContent, activationContent; // shown while it charges, and when it is ready
    Ref<Label> name;

private:
    void ActivateSkill();
    void FeedbackMessageWhenNotInTurn();

    Ref<UIMessage> notPlayerTurnSkillUsageFeedback;
    Ref<Button> activateButton, notInTurnButton;
    Ref<Animator> animator;
};
