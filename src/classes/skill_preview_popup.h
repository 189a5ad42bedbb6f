// Explains the skill of a class, with the hero's own charge. Most classes have a dialog of their own.
#pragma once

#include "app/base_pop_up.h"
#include "engine/definition.h"
#include "engine/text/texts.h"

class Character;
class Label;
class PlayerState;
class SkillDefinition;
enum class PlayerClass;

class SkillPreviewPopup : public BasePopUp {
public:
    REFLECTED_TYPE(SkillPreviewPopup)

    static std::string NameFor(PlayerClass playerClass, int skillLevel); // of the dialog

    // In battle, and anywhere else.
    void Setup(Character& character, const LocalizedText& title, const LocalizedText& description,
               const LocalizedText& progressDescription);
    void Setup(const PlayerState& state, const LocalizedText& title, const LocalizedText& description,
               const LocalizedText& progressDescription);

protected:
    virtual void Fill(const PlayerState& state, const LocalizedText& title, const LocalizedText& description,
                      const LocalizedText& progressDescription);
    virtual void UpdateLocalization();

    Shared<SkillDefinition> skill; // of the fighter at hand, or as the hero has learnt it
    Ref<Label> titleLabel, descLabel, progressDescLabel;
    LocalizedText skillTitleLabel, skillDescLabel, skillProgressDescLabel;

private:
    void SetupProgressBar(const PlayerState& state);

    Ref<Object> skillContainer; // of the meter
    Ref<Object> heroPlace;
};
