// How the hero of an arena run uses the skill that needs a plan: sorcerers say from which charge on a colour goes to
// it, bards which songs they play one after the other.
#pragma once

#include "app/base_pop_up.h"
#include "battle/combatants/turn_brains.h"
#include "engine/definition.h"

class BardSkillSong;
class Button;
class Image;
class Label;

// Opens the dialog of the hero's class. Others have no plan, and no button.
class ArenaPlayerSkillButton : public Component {
public:
    REFLECTED_TYPE(ArenaPlayerSkillButton)

protected:
    void Start() override;

private:
    void ShowWhetherPlanned();

    Ref<Button> button;
    Ref<Image> classIcon;
    Ref<Object> missing; // shown as long as the skill would never be used
};

class ArenaSkillOrderSorcererPopup : public BasePopUp {
public:
    REFLECTED_TYPE(ArenaSkillOrderSorcererPopup)

protected:
    void Start() override;

private:
    void OnEnergyButtonClick(size_t colour);
    void SelectCharge(int charge);
    void UpdateView();

    std::vector<Ref<Button>> energiesButtons; // by EnergyType; their labels tell the charge
    Ref<Object> SelectionWheel;               // the charges for the chosen colour
    TemplateRef chargeTemplate;
    Ref<Button> skillInfoButton;
    std::vector<Ref<Button>> energiesChargeButtons; // by charge; 0: never
    AutoBattleSorcererCondition currentCondition;   // by EnergyType
    size_t currentEnergySelected = 0;
};

// A song by its notes, in the list or to be put there. Without one it is the tuning.
class SkillOrderBardSong : public Component {
public:
    REFLECTED_TYPE(SkillOrderBardSong)

    Event<SkillOrderBardSong*> OnTapped;
    int SongIndex = -1; // in the skill's list

    void Setup(const BardSkillSong& song, int songIndex);

private:
    Ref<Button> button;
    Ref<Label> nameLabel;
    std::vector<Ref<Image>> notes;
    Ref<Object> tunnigImage;
};

class ArenaSkillOrderBardPopup : public BasePopUp {
public:
    REFLECTED_TYPE(ArenaSkillOrderBardPopup)

protected:
    void Start() override;

private:
    static const BardSkillSong& SongAt(int index);
    void Add(int songIndex);
    void ShowRoom(); // for another song
    void OnSongAdded(SkillOrderBardSong* choice);
    void OnSongRemoved(SkillOrderBardSong* row);
    void Keep(); // the list as it stands

    TemplateRef skillOrderBardSongTemplate, choiceTemplate;
    Ref<Object> skillOrderContainer, choices, emptyHint;
    Ref<Button> skillInfoButton;
    std::vector<Ref<SkillOrderBardSong>> allInstances; // in their order
};
