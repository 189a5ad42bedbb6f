/*
 * Shows the paladin's charge and levels, in a battle and outside of one. In a battle, a change of
 * the meter redraws the bar and tints the star being worked on, while a gained level animates the
 * star just earned. With more levels than stars the stars are used again, and the stack flag marks
 * that second round. SetupCharges instead lights the stars from a stored state, and the list of
 * levels is built anew at each Setup.
 */
#include "classes/paladin_skill_bar.h"

#include "classes/class_scriptable.h"
#include "classes/paladin_skill.h"
#include "classes/skill_activation_progress.h"
#include "core/player_state.h"
#include "engine/text/localized_label.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(PaladinSkillChargeStack, Component, starImage, progressImage, from, to, to2)
REFLECTION_TYPE(PaladinSkillBarUI, BattleSkillUI, currentEnergiesLabel, progressBar, paladinSkillChargeables)
REFLECTION_TYPE(PaladinBlessingInfoUILevel, Component, activeContainer, inactiveContainer, backgroundImage, levelText,
                normalColor, stackColor)
REFLECTION_TYPE(PaladinBlessingInfoUI, Component, levelUIContainer, useSmallInfo)

// ---- Stars

void PaladinSkillChargeStack::Awake() {
    // Flat at first, so that ChargeAnimation can let it grow to full height.
    if (progressImage) progressImage->GetTransform().SetLocalScale({1, 0, 1});
}

void PaladinSkillChargeStack::UpdateProgress(float progress, bool stack) {
    // The second round starts at the colour where the first one ended, so the star doesn't jump
    // back to unlit.
    starImage->color = Lerp(stack ? to : from, stack ? to2 : to, std::clamp(progress, 0.f, 1.f));
}

void PaladinSkillChargeStack::ChargeAnimation(bool stack) {
    // The pulse below is endless, so the one from the first round must be stopped before another
    // starts on the same object.
    pulseAnimation.Kill();
    starImage->color = stack ? to2 : to;
    Tween::CompleteAll(starImage);
    Tween::Scale(starImage, 1.6f, 0.2f).From(1).Delay(0.3f).Loops(2, Loop::YoYo);
    pulseAnimation =
        Tween::Scale(&GetObject(), 1.2f, stack ? 0.5f : 0.3f).From(1).Delay(0.6f).Loops(Endless, Loop::YoYo);
    if (!progressImage) return;
    // Sets the colour of the round before, for the tint to start from.
    progressImage->color = stack ? to : from;
    Tween::Tint(progressImage, stack ? to2 : to, 0.2f);
    Tween::Scale(progressImage, {1, 1, 1}, 0.3f);
}

// ---- The bar

void PaladinSkillBarUI::Setup(Character& newCharacter, const std::shared_ptr<SkillDefinition>& newSkill,
                              const std::shared_ptr<SkillActivationProgress>& progress) {
    Follow(newCharacter, newSkill, progress);
    // Another kind of skill leaves this null, and CheckProgress then does nothing.
    PaladinSkill = dynamic_cast<::PaladinSkill*>(newSkill.get());
    if (PaladinSkill) PaladinSkill->OnSkillLevelUp.Add(this, &PaladinSkillBarUI::OnSkillLevelUp);
}

PaladinSkillChargeStack& PaladinSkillBarUI::Star(int level) const {
    // With five stars, level 6 is star 1 again. There must be at least one star, as their number
    // is the divisor, and the level must not be negative.
    return *paladinSkillChargeables[size_t(level) % paladinSkillChargeables.size()];
}

void PaladinSkillBarUI::CheckProgress() {
    if (!PaladinSkill || !PaladinSkill->SkillHost) return;
    int width = PaladinSkill->TargetNextLevel(), level = PaladinSkill->CurrentLevelZeroBased();
    progressBar->GetObject().SetActive(width >= 0);
    // No level is left to gain. Leaving here also keeps the -1 from dividing the charge below.
    if (width < 0) {
        currentEnergiesLabel->text = "MAX";
        return;
    }
    // At the end of a battle the charge is gone, but not the levels.
    float charge = std::max(PaladinSkill->CurrentCharge(), 0.f);
    // A charge of 2 in a step of 4 fills half. Since the thresholds ascend, the width isn't 0.
    progressBar->fillAmount = charge / float(width);
    // Counted from 0, the number of levels gained is also the index of the next star. With five
    // stars, level 5 is back at the first one, in its second round.
    Star(level).UpdateProgress(progressBar->fillAmount, size_t(level) >= paladinSkillChargeables.size());
    currentEnergiesLabel->text = NumberText(charge) + " / " + NumberText(float(width));
}

void PaladinSkillBarUI::OnSkillLevelUp() {
    int level = PaladinSkill->CurrentLevelZeroBased();
    // The level has already risen, so the star earned is one back. For the same reason the test is
    // > here and not >=: with five stars the second round begins when level 6 is reached.
    Star(level - 1).ChargeAnimation(size_t(level) > paladinSkillChargeables.size());
}

void PaladinSkillBarUI::SetupCharges(const PlayerState& playerState) {
    // No skill is bound here, so the thresholds come from the class's skill for the hero's skill
    // level.
    auto skillOfClass = playerState.currentClassData()->GetCurrentSkill(playerState.baseStats.SkillLevel);
    auto* blessing = dynamic_cast<const ::PaladinSkill*>(skillOfClass.get());
    if (!blessing) return;
    // Goes upwards, so a star reached twice is lit for the first round and then for the second,
    // which replaces its pulse.
    for (int i = 0; i < blessing->MaxLevel(); i++)
        if (playerState.skillProgress->currentDamageProgress >= float(blessing->energyLevelThresholds[size_t(i)]))
            Star(i).ChargeAnimation(size_t(i) >= paladinSkillChargeables.size());
}

// ---- The list of levels

void PaladinBlessingInfoUILevel::Setup(bool active, bool stack, const LocalizedText& localizedString) {
    if (active) backgroundImage->color = stack ? stackColor : normalColor;
    activeContainer->SetActive(active);
    inactiveContainer->SetActive(!active);
    LocalizedLabel::Show(*levelText, localizedString);
}

void PaladinBlessingInfoUI::ClearCurrentLevels() {
    // A row that no longer exists is skipped; the list is emptied either way.
    for (auto& level : PaladinBlessingInfoUILevels)
        if (level) level->GetObject().Destroy();
    PaladinBlessingInfoUILevels.clear();
}

void PaladinBlessingInfoUI::Setup(const PaladinSkill& skill) {
    constexpr int rows = 5; // further levels light them once more
    ClearCurrentLevels();
    auto& row = useSmallInfo ? skill.paladinBlessingInfoUISmallTemplate : skill.paladinBlessingInfoUITemplate;
    int gained = skill.CurrentLevelZeroBased();
    for (int i = 0; i < skill.MaxLevel(); i++) {
        auto text = skill.LevelExplanation(i + 1);
        // Without a host the skill is merely being explained, so the rows show as active whatever
        // the level. In a battle only the gained ones do.
        bool inBattle = bool(skill.SkillHost);
        if (i < rows) {
            auto* made = row.Instantiate<PaladinBlessingInfoUILevel>(levelUIContainer.Get());
            made->Setup(!inBattle || i < gained, false, text);
            PaladinBlessingInfoUILevels.push_back(made);
        } else if (inBattle && i < gained) {
            // A later level takes over a row made earlier in this loop: index 7 goes to row 2,
            // which then shows the text of level 8 in stackColor. Levels not yet gained leave the
            // row as it was.
            PaladinBlessingInfoUILevels[size_t(i % rows)]->Setup(true, true, text);
        }
    }
}
