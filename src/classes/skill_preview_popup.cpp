#include "classes/skill_preview_popup.h"

#include "battle/combatants/character.h"
#include "classes/alchemist_skill.h"
#include "classes/berserker_skill.h"
#include "classes/class_scriptable.h"
#include "classes/info_skill_ui.h"
#include "classes/paladin_skill.h"
#include "classes/paladin_skill_bar.h"
#include "classes/sorcerer_skill.h"
#include "core/player_state.h"
#include "engine/text/localized_label.h"
#include "engine/ui/label.h"
#include "items/item_action_effects.h"
#include "perks/statuses/status_effect.h"

REFLECTION_TYPE(SkillPreviewPopup, BasePopUp, titleLabel, descLabel, progressDescLabel, skillContainer)

std::string SkillPreviewPopup::NameFor(PlayerClass playerClass, int skillLevel) {
    switch (playerClass) {
    case PlayerClass::SORCERER: return "SorcererSkillPreviewPopup";
    case PlayerClass::ALCHEMIST: return "AlchemistSkillPreviewPopup";
    case PlayerClass::BERSERKER: return "BerserkerSkillPreviewPopup";
    case PlayerClass::BARD: return skillLevel != 0 ? "BardSkillPreviewPopup_2" : "BardSkillPreviewPopup_1";
    case PlayerClass::PALADIN: return "PaladinSkillPreviewPopup";
    case PlayerClass::NECROMANCER: return "NecromancerSkillPreviewPopup";
    default: return "SkillPreviewPopup";
    }
}

void SkillPreviewPopup::Setup(Character& character, const LocalizedText& title, const LocalizedText& description,
                              const LocalizedText& progressDescription) {
    Setup(*character.playerState, title, description, progressDescription);
}

void SkillPreviewPopup::Setup(const PlayerState& state, const LocalizedText& title, const LocalizedText& description,
                              const LocalizedText& progressDescription) {
    skillTitleLabel = title;
    skillDescLabel = description;
    skillProgressDescLabel = progressDescription;
    UpdateLocalization();
    SetupProgressBar(state);
}

void SkillPreviewPopup::UpdateLocalization() {
    LocalizedLabel::Show(*titleLabel, skillTitleLabel);
    LocalizedLabel::Show(*descLabel, skillDescLabel);
    LocalizedLabel::Show(*progressDescLabel, skillProgressDescLabel);
}

void SkillPreviewPopup::SetupProgressBar(const PlayerState& state) {
    auto skill = state.currentClassData()->GetCurrentSkill(state.baseStats.SkillLevel);
    auto* meter = skill && skill->infoSkillUI ? skill->infoSkillUI.Instantiate(skillContainer.Get()) : nullptr;
    skillContainer->SetActive(meter);
    if (meter) meter->Get<InfoSkillUI>()->Setup(state);
}

Shared<SkillDefinition> SkillPreviewPopup::FirstSkill(PlayerClass playerClass) {
    auto definition = Definitions::Find<ClassScriptable>("ClassData/" + std::string(NameOf(playerClass)));
    return definition ? definition->GetCurrentSkill(0) : nullptr;
}

// ---- The dialogs of the classes

namespace {

using Text = const LocalizedText&;

class AlchemistSkillPreviewPopup : public SkillPreviewPopup {
public:
    void Setup(Character& character, Text title, Text description, Text progressDescription) override {
        skill = std::dynamic_pointer_cast<const AlchemistSkill>(character.Skill);
        SkillPreviewPopup::Setup(character, title, description, progressDescription);
    }
    void Setup(const PlayerState& state, Text title, Text description, Text progressDescription) override {
        SkillPreviewPopup::Setup(state, title, description, progressDescription);
        if (!skill) skill = FirstSkillOf<AlchemistSkill>(PlayerClass::ALCHEMIST);
        LocalizedText fire{"ItemEffects", "fire"};
        LocalizedLabel::Show(*redDescriptionLabel, LocalizedDamageDescription.With({skill->redEnergyDamage, fire}));
        LocalizedLabel::Show(*greenDescriptionLabel, LocalizedHealDescription.With({skill->greenEnergyHeal}));
        LocalizedLabel::Show(*blueDescriptionLabel, LocalizedShieldDescription.With({skill->blueEnergyShield}));
        LocalizedLabel::Show(*whiteDescriptionLabel, LocalizedRemoveDebuffDescription.With({1}));
    }

    REFLECT_TYPE(AlchemistSkillPreviewPopup, SkillPreviewPopup, LocalizedDamageDescription, LocalizedHealDescription,
                 LocalizedShieldDescription, LocalizedRemoveDebuffDescription, redDescriptionLabel,
                 greenDescriptionLabel, blueDescriptionLabel, whiteDescriptionLabel)

private:
    LocalizedText LocalizedDamageDescription, LocalizedHealDescription, LocalizedShieldDescription,
        LocalizedRemoveDebuffDescription;
    Ref<Label> redDescriptionLabel, greenDescriptionLabel, blueDescriptionLabel, whiteDescriptionLabel;
    std::shared_ptr<const AlchemistSkill> skill;
};

class SorcererSkillPreviewPopup : public SkillPreviewPopup {
public:
    void Setup(Character& character, Text title, Text description, Text progressDescription) override {
        skill = std::dynamic_pointer_cast<const SorcererSkill>(character.Skill);
        charge = int(character.playerState->skillProgress->currentDamageProgress);
        SkillPreviewPopup::Setup(character, title, description, progressDescription);
    }
    void Setup(const PlayerState& state, Text title, Text description, Text progressDescription) override {
        if (!skill) skill = FirstSkillOf<SorcererSkill>(PlayerClass::SORCERER);
        SkillPreviewPopup::Setup(state, title, description, progressDescription);
    }

    REFLECT_TYPE(SorcererSkillPreviewPopup, SkillPreviewPopup, LocalizedDamageDescription, LocalizedHealDescription,
                 localizedToAll, redDescriptionLabel, greenDescriptionLabel, blueDescriptionLabel,
                 whiteDescriptionLabel)

protected:
    void UpdateLocalization() override {
        SkillPreviewPopup::UpdateLocalization();
        auto red = skill->CalculateRedAction(charge), blue = skill->CalculateBlueAction(charge),
             green = skill->CalculateGreenAction(), white = skill->CalculateWhiteAction(charge);
        std::string toAll = localizedToAll.Text() + "\n";
        redDescriptionLabel->text = toAll + Damage(red.Damage(), "fire") + Status(red);
        greenDescriptionLabel->text = toAll + Damage(green.Damage() * float(charge), "earth") + "\n" +
                                      skill->CalculatePoisonStatus(charge)->Description();
        blueDescriptionLabel->text = Damage(blue.Damage(), "ice") + Status(blue);
        whiteDescriptionLabel->text =
            Damage(white.Damage(), "normal") + "\n" + LocalizedHealDescription.With({HealOf(white)}).Text();
    }

private:
    std::string Damage(float damage, const char* element) const {
        return LocalizedDamageDescription.With({damage, LocalizedText{"ItemEffects", element}}).Text();
    }
    static std::string Status(const ItemAction& action) {
        return "\n" + action.GetDebuffsMerged().front()->Description();
    }
    static float HealOf(const ItemAction& action) {
        for (auto& effect : action.CustomEffects)
            if (auto* steal = dynamic_cast<const ItemActionLifeStealEffect*>(effect.get()))
                return float(Round(action.Damage() * steal->lifeStealDamagePercent * 0.01f));
        return 0;
    }

    LocalizedText LocalizedDamageDescription, LocalizedHealDescription, localizedToAll;
    Ref<Label> redDescriptionLabel, greenDescriptionLabel, blueDescriptionLabel, whiteDescriptionLabel;
    std::shared_ptr<const SorcererSkill> skill;
    int charge = 0;
};

class BerserkerSkillPreviewPopup : public SkillPreviewPopup {
public:
    void Setup(Character& character, Text title, Text description, Text progressDescription) override {
        skill = std::dynamic_pointer_cast<const BerserkerSkill>(character.Skill);
        SkillPreviewPopup::Setup(character, title, description, progressDescription);
    }
    void Setup(const PlayerState& state, Text title, Text description, Text progressDescription) override {
        if (!skill) skill = FirstSkillOf<BerserkerSkill>(PlayerClass::BERSERKER);
        SkillPreviewPopup::Setup(state, title, description, progressDescription.With({skill->energyCountMultiplier}));
    }

    REFLECT_TYPE(BerserkerSkillPreviewPopup, SkillPreviewPopup)

private:
    std::shared_ptr<const BerserkerSkill> skill;
};

class NecromancerSkillPreviewPopup : public SkillPreviewPopup {
public:
    using SkillPreviewPopup::Setup;
    void Setup(const PlayerState& state, Text title, Text description, Text progressDescription) override {
        SkillPreviewPopup::Setup(state, title, description, progressDescription);
        bool extra = state.baseStats.SkillLevel == 1;
        extraDescriptionContainer->SetActive(extra);
        separator->SetActive(extra);
    }

    REFLECT_TYPE(NecromancerSkillPreviewPopup, SkillPreviewPopup, extraDescriptionContainer, separator)

private:
    Ref<Object> extraDescriptionContainer, separator;
};

class PaladinSkillPreviewPopup : public SkillPreviewPopup {
public:
    void Setup(Character& character, Text title, Text description, Text progressDescription) override {
        skill = std::dynamic_pointer_cast<const PaladinSkill>(character.Skill);
        SkillPreviewPopup::Setup(character, title, description, progressDescription);
    }
    void Setup(const PlayerState& state, Text title, Text description, Text progressDescription) override {
        if (!skill) skill = FirstSkillOf<PaladinSkill>(PlayerClass::PALADIN);
        paladinBlessingInfoUI->Setup(*skill);
        float charge = skill->SkillHost ? skill->CurrentCharge() : 0;
        SkillPreviewPopup::Setup(state, title, description, progressDescription.With({charge}));
    }

    REFLECT_TYPE(PaladinSkillPreviewPopup, SkillPreviewPopup, paladinBlessingInfoUI)

private:
    Ref<PaladinBlessingInfoUI> paladinBlessingInfoUI;
    std::shared_ptr<const PaladinSkill> skill;
};

class BardSkillPreviewPopup : public SkillPreviewPopup {
    REFLECT_TYPE(BardSkillPreviewPopup, SkillPreviewPopup)
};

} // namespace
