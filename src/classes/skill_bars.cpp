// The skill bars that show a charge and little more: warrior, thief, berserker, necromancer.
#include "app/percent_text.h"
#include "battle/combatants/character.h"
#include "classes/battle_skill_ui.h"
#include "classes/berserker_skill.h"
#include "classes/chargeable_point.h"
#include "classes/skill_activation_progress.h"
#include "classes/thief_skill.h"
#include "engine/motion/tween.h"
#include "engine/text/localized_label.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

namespace {

using Meter = std::shared_ptr<SkillActivationProgress>;
using Skill = std::shared_ptr<SkillDefinition>;

// Both the bar and the text are read back from skillProgress, so the charge passed to the hook is
// ignored. The meter has to hold its new value before a hook runs.
class WarriorBattleSkillUI : public BattleSkillUI {
public:
    void Setup(Character& host, const Skill& newSkill, const Meter& progress) override {
        BattleSkillUI::Setup(host, newSkill, progress);
        // Set at once, without a tween, so a charge brought into the battle is there from the
        // first frame.
        fillImage->fillAmount = skillProgress->Percentage();
        ShowCharge();
    }

    REFLECT_TYPE(WarriorBattleSkillUI, BattleSkillUI, fillImage, chargeLabel)

protected:
    void OnSkillReset() override {
        BattleSkillUI::OnSkillReset();
        // A fill tween still running would go on writing fillAmount and undo the zero set below.
        Tween::KillAll(fillImage);
        fillImage->fillAmount = 0;
        ShowCharge();
    }
    void OnSkillProgressChange(float) override {
        // Two tweens on one image would fight over its fill. The new one starts from wherever the
        // old one had got to.
        Tween::KillAll(fillImage);
        Tween::Fill(fillImage, skillProgress->Percentage(), 0.2f);
        ShowCharge();
    }

private:
    void ShowCharge() {
        if (chargeLabel) chargeLabel->text = skillProgress->ChargeText();
    }

    Ref<Image> fillImage;
    Ref<Label> chargeLabel;
};

// Whether one of the thief's uses in this turn is spent.
class SkillUsagesThief : public Component {
public:
    void Active(bool active) { image->color = active ? activeColor : deactiveColor; }

    REFLECT_TYPE(SkillUsagesThief, Component, activeColor, deactiveColor, image)

private:
    Color activeColor, deactiveColor;
    Ref<Image> image;
};

// Shows the charge as a row of points, and beside it one marker for each use that the skill allows
// in a turn. The markers depend on a ThiefSkill; the row works with any skill.
class ThiefSkillbarUI : public BattleSkillUI {
public:
    void Setup(Character& host, const Skill& newSkill, const Meter& progress) override {
        BattleSkillUI::Setup(host, newSkill, progress);
        // The row must exist before the charge is painted on it two lines down. Its length comes
        // from the meter's maximum, which therefore has to be set by now.
        chargeablePoint =
            ChargeablePoint::MakeRow(chargeablePointTemplate, *chargeablePointContainer, progress->maxDamageProgress);
        OnSkillProgressChange(progress->currentDamageProgress);
        thiefSkill = dynamic_cast<ThiefSkill*>(newSkill.get());
        // With another kind of skill there are no markers and no subscription, so OnSkillUse,
        // which dereferences thiefSkill, is never hooked up.
        if (!thiefSkill) return;
        for (int i = 0; i < thiefSkill->usesPerTurn; i++)
            skillUsagesInstances.push_back(
                skillUsagesTemplate.Instantiate<SkillUsagesThief>(skillUsagesContainer.Get()));
        ShowUses(0);
        thiefSkill->OnSkillUse.Add(this, &ThiefSkillbarUI::OnSkillUse);
    }

    REFLECT_TYPE(ThiefSkillbarUI, BattleSkillUI, chargeablePointTemplate, chargeablePointContainer, exhaustedState,
                 skillUsagesTemplate, skillUsagesContainer)

protected:
    void OnSkillProgressChange(float charge) override { ChargeablePoint::ChargeRow(chargeablePoint, charge); }
    void OnSkillReset() override {
        // SkillActivationProgress::Reset zeroes the charge before it raises OnReset, so a reset
        // that comes from there paints an empty row.
        OnSkillProgressChange(skillProgress->currentDamageProgress);
        BattleSkillUI::OnSkillReset();
    }
    void OnExhaustedChanged(bool exhausted) override {
        BattleSkillUI::OnExhaustedChanged(exhausted);
        exhaustedState->SetActive(exhausted);
    }
    void OnCharacterTurnEndedHandler() override {
        // The end of the turn clears the markers with a plain 0 instead of asking the skill, so it
        // doesn't matter whether the skill has reset its own count yet.
        ShowUses(0);
        BattleSkillUI::OnCharacterTurnEndedHandler();
    }

private:
    void OnSkillUse() { ShowUses(thiefSkill->CurrentUses()); }
    void ShowUses(int count) {
        // Marks the first count markers as spent. With three markers and a count of 2, indices 0
        // and 1 turn active and index 2 does not. A count of 0 clears the row, and one above its
        // size marks them all.
        for (size_t i = 0; i < skillUsagesInstances.size(); i++) skillUsagesInstances[i]->Active(int(i) < count);
    }

    Ref<ThiefSkill> thiefSkill;
    TemplateRef chargeablePointTemplate, skillUsagesTemplate;
    Ref<Object> chargeablePointContainer, skillUsagesContainer;
    Ref<Object> exhaustedState;
    std::vector<Ref<ChargeablePoint>> chargeablePoint;
    std::vector<Ref<SkillUsagesThief>> skillUsagesInstances;
};

// Treats the charge as a percentage that drives the fill, colour and label together. A revive
// changes the heart icons separately, through the skill's own event.
class BerserkerSkillbarUI : public BattleSkillUI {
public:
    void Setup(Character& host, const Skill& newSkill, const Meter& progress) override {
        BattleSkillUI::Setup(host, newSkill, progress);
        OnSkillProgressChange(progress->currentDamageProgress);
        if (auto* fury = dynamic_cast<BerserkerSkill*>(newSkill.get()))
            fury->OnRevive.Add(this, &BerserkerSkillbarUI::ReviveFeedback);
    }

    REFLECT_TYPE(BerserkerSkillbarUI, BattleSkillUI, progressBar, furyPercentLabel, fullColor, emptyColor,
                 noReviveColor, heartIcon, brokenIcon)

protected:
    void OnSkillProgressChange(float charge) override {
        // Any charge brings the bar up. A charge of zero leaves its visibility as it was and only
        // repaints it.
        if (charge > 0) SetActive(true);
        CheckProgress(charge);
    }
    void OnSkillReset() override {
        CheckProgress(0);
        BattleSkillUI::OnSkillReset();
    }
    // Left empty so that a full meter sets off nothing beyond the progress change that came with
    // it.
    void OnSkillProgressComplete() override {}
    void SetActive(bool active) override {
        if (activationContent) activationContent->SetActive(active);
        Show(active);
    }

private:
    void CheckProgress(float fury) {
        furyPercentLabel->GetObject().SetActive(fury > 0);
        LocalizedLabel::Show(*furyPercentLabel, LocalizedPercent(fury));
        progressBar->fillAmount = fury / 100;
        // A fury of 50 fills half the bar and takes the colour halfway from emptyColor to
        // fullColor. The clamp keeps the colour at fullColor above 100.
        progressBar->color = Lerp(emptyColor, fullColor, std::clamp(fury / 100, 0.f, 1.f));
    }
    void ReviveFeedback() {
        // Nothing in this class turns the broken icon or the heart's colour back, so both stay for
        // as long as this bar does.
        brokenIcon->GetObject().SetActive(true);
        heartIcon->color = noReviveColor;
        Tween::PunchScale(heartIcon, 0.6f, 0.6f);
    }

    Ref<Image> progressBar;
    Ref<Label> furyPercentLabel;
    Color fullColor, emptyColor, noReviveColor;
    Ref<Image> heartIcon, brokenIcon;
};

// Nothing on it ever changes.
class NecromancerSkillBarUI : public BattleSkillUI {
public:
    // Replaces the base Setup instead of extending it: of the base class, only Follow runs.
    void Setup(Character& host, const Skill& newSkill, const Meter& progress) override {
        Follow(host, newSkill, progress);
    }

    REFLECT_TYPE(NecromancerSkillBarUI, BattleSkillUI)

protected:
    // These empty overrides hold back the base class's reactions to exhaustion, reset, full charge
    // and both ends of a turn.
    void OnExhaustedChanged(bool) override {}
    void OnSkillReset() override {}
    void OnSkillProgressComplete() override {}
    void OnCharacterTurnEndedHandler() override {}
    void OnCharacterTurnStartedHandler() override {}
};

} // namespace
