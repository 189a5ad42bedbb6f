/*
 * Draws a skill's meter as it stands in a player state, once for each call of Setup and without
 * listening for later changes. Each kind of meter has its own component, hidden in the unnamed
 * namespace, so that other code deals with them through InfoSkillUI. The paladin's hands the work
 * to the skill bar, the others read skillProgress themselves.
 */
#include "classes/info_skill_ui.h"

#include "app/percent_text.h"
#include "battle/energy/energy_manager.h"
#include "classes/alchemist_skill.h"
#include "classes/chargeable_point.h"
#include "classes/paladin_skill_bar.h"
#include "core/player_state.h"
#include "engine/text/localized_label.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

REFLECTION(InfoSkillUI, Component)

namespace {

class WarriorInfoSkillUI : public InfoSkillUI {
public:
    void Setup(const PlayerState& playerState) override {
        // The share of the maximum: 3 of 10 fills 0.3 of the image.
        fillImage->fillAmount = playerState.skillProgress->Percentage();
        text->text = playerState.skillProgress->ChargeText();
    }

    REFLECT_TYPE(WarriorInfoSkillUI, InfoSkillUI, fillImage, text)

private:
    Ref<Image> fillImage;
    Ref<Label> text;
};

class ThiefInfoSkillUI : public InfoSkillUI {
public:
    void Setup(const PlayerState& playerState) override {
        auto& meter = *playerState.skillProgress;
        // Expects a fresh container, since the pips are added to whatever it already holds.
        auto row =
            ChargeablePoint::MakeRow(chargeablePointTemplate, *chargeablePointContainer, meter.maxDamageProgress);
        ChargeablePoint::ChargeRow(row, meter.currentDamageProgress);
    }

    REFLECT_TYPE(ThiefInfoSkillUI, InfoSkillUI, chargeablePointTemplate, chargeablePointContainer)

private:
    TemplateRef chargeablePointTemplate;
    Ref<Object> chargeablePointContainer;
};

class SorcererInfoSkillUI : public InfoSkillUI {
public:
    void Setup(const PlayerState& playerState) override {
        auto& meter = *playerState.skillProgress;
        text->text = meter.ChargeText();
        for (size_t i = 0; i < charges.size(); i++) {
            // These images exist beforehand, so the surplus is hidden. With five images, a maximum
            // of 3 and a charge of 2, three are shown and the first two take colorOn; the others
            // keep the colour they had.
            charges[i]->GetObject().SetActive(float(i) < meter.maxDamageProgress);
            if (float(i) < meter.currentDamageProgress) charges[i]->color = colorOn;
        }
    }

    REFLECT_TYPE(SorcererInfoSkillUI, InfoSkillUI, text, charges, colorOn)

private:
    Ref<Label> text;
    std::vector<Ref<Image>> charges;
    Color colorOn;
};

class AlchemistInfoSkillUI : public InfoSkillUI {
public:
    void Setup(const PlayerState& playerState) override {
        // Only this kind of meter knows which energies were loaded. With another one, or none, the
        // images stay as they are.
        auto* brew = dynamic_cast<const AlchemistSkillActivationProgress*>(playerState.skillProgress.get());
        if (!brew) return;
        // The shorter list sets the end, so slots without an energy are left alone and energies
        // without a slot are not shown.
        for (size_t i = 0; i < std::min(allLoadedEnergies.size(), brew->LoadedEnergies.size()); i++) {
            allLoadedEnergies[i]->sprite = EnergyManager::Instance().GetEnergy(brew->LoadedEnergies[i], "")->Background;
            allLoadedEnergies[i]->color = {};
        }
    }

    REFLECT_TYPE(AlchemistInfoSkillUI, InfoSkillUI, allLoadedEnergies)

private:
    std::vector<Ref<Image>> allLoadedEnergies;
};

class BerserkerInfoSkillUI : public InfoSkillUI {
public:
    void Setup(const PlayerState& playerState) override {
        float share = playerState.skillProgress->Percentage();
        fillImage->fillAmount = share;
        // The share is clamped for the blend, so a meter outside its range still gets one of the
        // two end colours.
        fillImage->color = Lerp(emptyColor, fullColor, std::clamp(share, 0.f, 1.f));
        // The label gets the charge itself, while the bar shows the share: at 30 of 200 that is 30
        // against a fill of 0.15.
        LocalizedLabel::Show(*text, LocalizedPercent(playerState.skillProgress->currentDamageProgress));
    }

    REFLECT_TYPE(BerserkerInfoSkillUI, InfoSkillUI, fillImage, text, fullColor, emptyColor)

private:
    Ref<Image> fillImage;
    Ref<Label> text;
    Color fullColor, emptyColor;
};

class PaladinInfoSkillUI : public InfoSkillUI {
public:
    // Uses the way of the bar that needs no bound skill, only the state.
    void Setup(const PlayerState& playerState) override { skillBarUI->SetupCharges(playerState); }

    REFLECT_TYPE(PaladinInfoSkillUI, InfoSkillUI, skillBarUI)

private:
    Ref<PaladinSkillBarUI> skillBarUI;
};

} // namespace
