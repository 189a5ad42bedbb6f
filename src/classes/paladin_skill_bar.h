// What shows a paladin's blessing: the bar with its stars, and the list of its levels.
#pragma once

#include "classes/battle_skill_ui.h"
#include "engine/motion/tween.h"
#include "engine/text/texts.h"

class Image;
class PaladinSkill;
class PlayerState;

// A star of the bar, lit by its level, and once more by the one that comes as many stars later.
class PaladinSkillChargeStack : public Component {
public:
    REFLECTED_TYPE(PaladinSkillChargeStack)

    void UpdateProgress(float progress, bool stack);
    void ChargeAnimation(bool stack);

protected:
    void Awake() override;

private:
    Ref<Image> starImage, progressImage;
    Color from, to, to2; // unlit, lit, lit twice
    Tween pulseAnimation;
};

class PaladinSkillBarUI : public BattleSkillUI {
public:
    REFLECTED_TYPE(PaladinSkillBarUI)

    void Setup(Character& character, const std::shared_ptr<SkillDefinition>& skill,
               const std::shared_ptr<SkillActivationProgress>& progress) override;
    void SetupCharges(const PlayerState& playerState); // outside of battles

protected:
    void OnExhaustedChanged(bool) override {}
    void OnSkillReset() override { CheckProgress(); }
    void OnSkillProgressChange(float) override { CheckProgress(); }
    void OnSkillProgressComplete() override {}
    void OnCharacterTurnEndedHandler() override {}
    void OnCharacterTurnStartedHandler() override {}

private:
    void CheckProgress();
    void OnSkillLevelUp();
    PaladinSkillChargeStack& Star(int level) const; // from 0

    Ref<::PaladinSkill> PaladinSkill;
    Ref<Label> currentEnergiesLabel;
    Ref<Image> progressBar;
    std::vector<Ref<PaladinSkillChargeStack>> paladinSkillChargeables;
};

class PaladinBlessingInfoUILevel : public Component {
public:
    REFLECTED_TYPE(PaladinBlessingInfoUILevel)

    void Setup(bool active, bool stack, const LocalizedText& localizedString);

private:
    Ref<Object> activeContainer, inactiveContainer;
    Ref<Image> backgroundImage;
    Ref<Label> levelText;
    Color normalColor, stackColor;
};

class PaladinBlessingInfoUI : public Component {
public:
    REFLECTED_TYPE(PaladinBlessingInfoUI)

    void Setup(const PaladinSkill& paladinSkill);

private:
    void ClearCurrentLevels();

    std::vector<Ref<PaladinBlessingInfoUILevel>> PaladinBlessingInfoUILevels;
    Ref<Object> levelUIContainer;
    bool useSmallInfo = false;
};
