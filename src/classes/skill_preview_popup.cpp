/*
 * Fills the dialogs that explain a class skill. Both Setup overloads choose the skill first and
 * then call the virtual Fill, which keeps the texts, writes the labels and adds the meter and the
 * hero. The class dialogs override Fill to put in numbers from their skill. Fill calls the virtual
 * UpdateLocalization, so whatever an override of that needs must be ready before the base Fill
 * runs.
 */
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
#include "cosmetics/character_skin_variation.h"
#include "engine/text/localized_label.h"
#include "engine/ui/label.h"
#include "items/item_action_effects.h"
#include "perks/statuses/status_effect.h"

REFLECTION_TYPE(SkillPreviewPopup, BasePopUp, titleLabel, descLabel, progressDescLabel, skillContainer, heroPlace)

std::string SkillPreviewPopup::NameFor(PlayerClass playerClass, int skillLevel) {
    switch (playerClass) {
    case PlayerClass::SORCERER: return "SorcererSkillPreviewPopup";
    case PlayerClass::ALCHEMIST: return "AlchemistSkillPreviewPopup";
    case PlayerClass::BERSERKER: return "BerserkerSkillPreviewPopup";
    // The bard has two dialogs: level 0 opens the first, and any other level the second.
    case PlayerClass::BARD: return skillLevel != 0 ? "BardSkillPreviewPopup_2" : "BardSkillPreviewPopup_1";
    case PlayerClass::PALADIN: return "PaladinSkillPreviewPopup";
    case PlayerClass::NECROMANCER: return "NecromancerSkillPreviewPopup";
    default: return "SkillPreviewPopup";
    }
}

void SkillPreviewPopup::Setup(Character& character, const LocalizedText& title, const LocalizedText& description,
                              const LocalizedText& progressDescription) {
    // Takes the fighter's own skill, which may be bound to a host, so a dialog can show its charge
    // in this battle.
    skill = character.Skill;
    Fill(*character.playerState, title, description, progressDescription);
}

void SkillPreviewPopup::Setup(const PlayerState& state, const LocalizedText& title, const LocalizedText& description,
                              const LocalizedText& progressDescription) {
    // Without a fighter, the skill comes from the class data at the level stored in the state.
    // Such a skill need not have a host.
    skill = state.currentClassData()->GetCurrentSkill(state.baseStats.SkillLevel);
    Fill(state, title, description, progressDescription);
}

void SkillPreviewPopup::Fill(const PlayerState& state, const LocalizedText& title, const LocalizedText& description,
                             const LocalizedText& progressDescription) {
    // The texts are kept, not just shown, so that UpdateLocalization can write the labels again
    // without the caller.
    skillTitleLabel = title;
    skillDescLabel = description;
    skillProgressDescLabel = progressDescription;
    // This is a virtual call: in the sorcerer's dialog it also works out the attacks and writes
    // their labels.
    UpdateLocalization();
    SetupProgressBar(state);
    CharacterSkinVariation::CreateHero(state.playerClass, state.PlayerDeravSkinSelection, heroPlace.Get(), "idle");
}

void SkillPreviewPopup::UpdateLocalization() {
    LocalizedLabel::Show(*titleLabel, skillTitleLabel);
    LocalizedLabel::Show(*descLabel, skillDescLabel);
    LocalizedLabel::Show(*progressDescLabel, skillProgressDescLabel);
}

void SkillPreviewPopup::SetupProgressBar(const PlayerState& state) {
    // A skill may come without a meter for its preview. Then, or when none could be made, the
    // container is hidden so that it leaves no empty frame.
    auto* meter = skill && skill->infoSkillUI ? skill->infoSkillUI.TryInstantiate(skillContainer.Get()) : nullptr;
    skillContainer->SetActive(meter);
    if (meter) meter->Need<InfoSkillUI>().Setup(state);
}

// ---- The dialogs of the classes

namespace {

using Text = const LocalizedText&;

template <class T> class PreviewOf : public SkillPreviewPopup {
protected:
    // The cast is to a reference, so a dialog opened for another class's skill throws
    // std::bad_cast. The skill must also be set, which Setup does before it calls Fill.
    const T& Skill() const { return dynamic_cast<const T&>(*skill); }
};

class AlchemistSkillPreviewPopup : public PreviewOf<AlchemistSkill> {
public:
    void Fill(const PlayerState& state, Text title, Text description, Text progressDescription) override {
        SkillPreviewPopup::Fill(state, title, description, progressDescription);
        LocalizedText fire{"ItemEffects", "fire"};
        // The element goes in as a localized text of its own, not as a finished word, so it is
        // translated along with the sentence around it.
        LocalizedLabel::Show(*redDescriptionLabel, LocalizedDamageDescription.With({Skill().redEnergyDamage, fire}));
        LocalizedLabel::Show(*greenDescriptionLabel, LocalizedHealDescription.With({Skill().greenEnergyHeal}));
        LocalizedLabel::Show(*blueDescriptionLabel, LocalizedShieldDescription.With({Skill().blueEnergyShield}));
        // The number here is a fixed 1; unlike the other three it doesn't come from the skill.
        LocalizedLabel::Show(*whiteDescriptionLabel, LocalizedRemoveDebuffDescription.With({1}));
    }

    REFLECT_TYPE(AlchemistSkillPreviewPopup, SkillPreviewPopup, LocalizedDamageDescription, LocalizedHealDescription,
                 LocalizedShieldDescription, LocalizedRemoveDebuffDescription, redDescriptionLabel,
                 greenDescriptionLabel, blueDescriptionLabel, whiteDescriptionLabel)

private:
    LocalizedText LocalizedDamageDescription, LocalizedHealDescription, LocalizedShieldDescription,
        LocalizedRemoveDebuffDescription;
    Ref<Label> redDescriptionLabel, greenDescriptionLabel, blueDescriptionLabel, whiteDescriptionLabel;
};

// Shows what each colour would do at the present charge. The labels are put together from several
// translated pieces, so the work is done in UpdateLocalization and can be repeated as a whole.
class SorcererSkillPreviewPopup : public PreviewOf<SorcererSkill> {
public:
    void Fill(const PlayerState& state, Text title, Text description, Text progressDescription) override {
        // Must come before the base Fill, which calls UpdateLocalization and so already reads the
        // charge. The fraction is dropped and the minimum is 1: a meter at 3.7 shows charge 3, an
        // empty one charge 1.
        charge = std::max(1, int(state.skillProgress->currentDamageProgress));
        SkillPreviewPopup::Fill(state, title, description, progressDescription);
    }

    REFLECT_TYPE(SorcererSkillPreviewPopup, SkillPreviewPopup, LocalizedDamageDescription, LocalizedHealDescription,
                 localizedToAll, chargeLabel, redDescriptionLabel, greenDescriptionLabel, blueDescriptionLabel,
                 whiteDescriptionLabel)

protected:
    void UpdateLocalization() override {
        SkillPreviewPopup::UpdateLocalization();
        // The same functions build the attacks in battle, so the numbers shown follow any change
        // made to them.
        auto red = Skill().CalculateRedAction(charge), blue = Skill().CalculateBlueAction(charge),
             green = Skill().CalculateGreenAction(), white = Skill().CalculateWhiteAction(charge);
        LocalizedLabel::Show(*chargeLabel, {"Popups", "skill_at_charge", {charge}});
        std::string toAll = localizedToAll.Text() + "\n";
        redDescriptionLabel->text = toAll + Damage(red.Damage(), "fire") + Status(red);
        // The green action holds the damage of a single wave, and the battle lands one wave per
        // charge. At 4 damage and charge 3, the label says 12. Red, blue and white have the charge
        // in their damage already.
        greenDescriptionLabel->text = toAll + Damage(green.Damage() * float(charge), "earth") + "\n" +
                                      Skill().CalculatePoisonStatus(charge)->Description();
        blueDescriptionLabel->text = Damage(blue.Damage(), "ice") + Status(blue);
        whiteDescriptionLabel->text =
            Damage(white.Damage(), "normal") + "\n" + LocalizedHealDescription.With({HealOf(white)}).Text();
    }

private:
    std::string Damage(float damage, const char* element) const {
        return LocalizedDamageDescription.With({damage, LocalizedText{"ItemEffects", element}}).Text();
    }
    static std::string Status(const ItemAction& action) {
        // Taking the front needs at least one debuff. Red and blue bring one, as the skill adds
        // one or two doses to them; white gets none added and doesn't come through here.
        return "\n" + action.GetDebuffsMerged().front()->Description();
    }
    static float HealOf(const ItemAction& action) {
        // The first life steal effect decides. With 20 damage and 50 percent it heals 10; an
        // action without such an effect heals 0.
        for (auto& effect : action.CustomEffects)
            if (auto* steal = dynamic_cast<const ItemActionLifeStealEffect*>(effect.get()))
                return float(Round(action.Damage() * steal->lifeStealDamagePercent * 0.01f));
        return 0;
    }

    LocalizedText LocalizedDamageDescription, LocalizedHealDescription, localizedToAll;
    Ref<Label> chargeLabel, redDescriptionLabel, greenDescriptionLabel, blueDescriptionLabel, whiteDescriptionLabel;
    int charge = 1; // an empty one shows what the first does
};

class BerserkerSkillPreviewPopup : public PreviewOf<BerserkerSkill> {
public:
    void Fill(const PlayerState& state, Text title, Text description, Text progressDescription) override {
        // The multiplier goes into the text before the base Fill stores it, so it is still there
        // when the labels are written again.
        SkillPreviewPopup::Fill(state, title, description, progressDescription.With({Skill().energyCountMultiplier}));
    }

    REFLECT_TYPE(BerserkerSkillPreviewPopup, SkillPreviewPopup)
};

class NecromancerSkillPreviewPopup : public SkillPreviewPopup {
public:
    void Fill(const PlayerState& state, Text title, Text description, Text progressDescription) override {
        SkillPreviewPopup::Fill(state, title, description, progressDescription);
        // Only level 1 has the extra paragraph and its separator; both are switched together.
        bool extra = state.baseStats.SkillLevel == 1;
        auto& words = extraDescriptionContainer->Need<LocalizedLabel>();
        words.text = words.text.With(description.arguments); // with the same numbers
        // The text was replaced directly in the label's field, so the label has to be told.
        words.Changed();
        extraDescriptionContainer->SetActive(extra);
        separator->SetActive(extra);
    }

    REFLECT_TYPE(NecromancerSkillPreviewPopup, SkillPreviewPopup, extraDescriptionContainer, separator)

private:
    Ref<Object> extraDescriptionContainer, separator;
};

class PaladinSkillPreviewPopup : public PreviewOf<PaladinSkill> {
public:
    void Fill(const PlayerState& state, Text title, Text description, Text progressDescription) override {
        paladinBlessingInfoUI->Setup(Skill());
        // A skill that no fighter has bound has no host and so no meter to read; the text then
        // shows a charge of 0.
        float charge = Skill().SkillHost ? Skill().CurrentCharge() : 0;
        SkillPreviewPopup::Fill(state, title, description, progressDescription.With({charge}));
    }

    REFLECT_TYPE(PaladinSkillPreviewPopup, SkillPreviewPopup, paladinBlessingInfoUI)

private:
    Ref<PaladinBlessingInfoUI> paladinBlessingInfoUI;
};

// Adds nothing to the common dialog except a type of its own.
class BardSkillPreviewPopup : public SkillPreviewPopup {
    REFLECT_TYPE(BardSkillPreviewPopup, SkillPreviewPopup)
};

} // namespace
