/*
 * Lets the player set up the plan by which the hero's skill is used in arena fights, and keeps it
 * as text in the hero's state. The button opens the dialog for sorcerers or bards and looks at the
 * kept plan again once that closes. Both dialogs read the plan in Start and write it back whole
 * after each change, so there is nothing to confirm. The sorcerer's plan holds a charge for each
 * colour, the bard's a list of song indices. Both kinds share one text, so writing one replaces
 * the other.
 */
#include "arena/arena_skill_plan.h"

#include "app/hint.h"
#include "app/popup_manager.h"
#include "battle/energy/energy_manager.h"
#include "classes/bard_skill.h"
#include "classes/bard_skill_song.h"
#include "classes/class_scriptable.h"
#include "classes/skill_preview_popup.h"
#include "core/current_run.h"
#include "core/player_state.h"
#include "engine/log.h"
#include "engine/motion/tween.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"

REFLECTION_TYPE(ArenaPlayerSkillButton, Component, button, classIcon, missing)
REFLECTION_TYPE(ArenaSkillOrderSorcererPopup, BasePopUp, energiesButtons, SelectionWheel, chargeTemplate,
                skillInfoButton)
REFLECTION_TYPE(SkillOrderBardSong, Component, button, nameLabel, notes, tunnigImage)
REFLECTION_TYPE(ArenaSkillOrderBardPopup, BasePopUp, skillOrderBardSongTemplate, choiceTemplate, skillOrderContainer,
                choices, emptyHint, skillInfoButton)

namespace {

// Starts from a default plan, which is also the result if nothing has been kept.
template <class Plan> Plan KeptPlan() {
    Plan plan;
    auto& kept = Hero().AutoClassSkillData.conditionJson;
    Log::Guard("skill plan", [&] {
        if (!kept.empty()) FromSaveText(kept, plan);
    });
    return plan;
}

template <class Plan> void KeepPlan(const Plan& plan) {
    Hero().AutoClassSkillData.conditionJson = ToSaveText(plan);
    Game().SavePlayerState();
}

// Plans are about the first skill of a class, index 0.
Shared<SkillDefinition> SkillOf(PlayerClass playerClass) {
    return Game().GetArenaDeravClass(playerClass)->GetCurrentSkill(0);
}

void OpenSkillInfo(PlayerClass playerClass) {
    auto skill = SkillOf(playerClass);
    PopupManager::Instance()
        ->OpenPopup<SkillPreviewPopup>(SkillPreviewPopup::NameFor(playerClass, 0))
        ->Setup(Hero(), skill->Name, skill->Explanation(), skill->ProgressDescription);
}

// The cast to a reference throws if the bard's first skill isn't a BardSkill.
const BardSkill& Songs() { return dynamic_cast<const BardSkill&>(*SkillOf(PlayerClass::BARD)); }

} // namespace

void ArenaPlayerSkillButton::Start() {
    // The class decides which dialog opens; without one the button hides and nothing else is set
    // up.
    auto heroClass = Hero().currentClassData();
    const char* dialog = heroClass->Class == PlayerClass::SORCERER ? "ArenaSkillOrderSorcererPopup"
                         : heroClass->Class == PlayerClass::BARD   ? "ArenaSkillOrderBardPopup"
                                                                   : nullptr;
    GetObject().SetActive(dialog != nullptr);
    if (!dialog) return;
    classIcon->sprite = heroClass->classSelectionIcon;
    button->OnClick.Add(this, [this, dialog] {
        PopupManager::Instance()->OpenPopup(dialog)->OnClose.Add(this, [this](BasePopUp*) { ShowWhetherPlanned(); });
    });
    ShowWhetherPlanned();
}

// The hero keeps one plan, of his class. Read as the other kind it is empty.
void ArenaPlayerSkillButton::ShowWhetherPlanned() {
    // The kept text is read both ways, and the mark shows only if neither has something to do. For
    // a sorcerer one colour above 0 is enough: charges 0, 0 and 3 hide it, while all at 0 count as
    // no plan.
    auto colours = KeptPlan<AutoBattleSorcererCondition>().energyConditions;
    auto goes = [](auto& colour) { return colour.minCharge > 0; };
    missing->SetActive(KeptPlan<AutoBattleBardCondition>().songsIndex.empty() && std::ranges::none_of(colours, goes));
}

// ---- Sorcerers

void ArenaSkillOrderSorcererPopup::Start() {
    auto kept = KeptPlan<AutoBattleSorcererCondition>().energyConditions;
    // Entries are made in the order of the buttons, so the index of a button, its EnergyType and
    // the place in currentCondition are the same number. Kept entries are looked up by type,
    // whatever their order, and a colour without one gets 0.
    for (size_t colour = 0; colour < energiesButtons.size(); colour++) {
        auto type = EnergyType(colour);
        auto known = std::ranges::find(kept, type, &AutoBattleSorcererEnergyCondition::energyType);
        currentCondition.energyConditions.push_back({type, known == kept.end() ? 0 : known->minCharge});
        energiesButtons[colour]->OnClick.Add(this, [this, colour] { OnEnergyButtonClick(colour); });
    }
    // Both ends are included: a target of 5 gives six buttons, 0 to 5. The index of a button is
    // thus its charge, which UpdateView relies on.
    for (int charge = 0; charge <= SkillOf(PlayerClass::SORCERER)->targetDamageToActivate; charge++) {
        auto* choice = chargeTemplate.Instantiate(SelectionWheel.Get());
        choice->GetInChildren<Label>()->text = std::to_string(charge);
        energiesChargeButtons.push_back(choice->Get<Button>());
        energiesChargeButtons.back()->OnClick.Add(this, [this, charge] { SelectCharge(charge); });
    }
    skillInfoButton->OnClick.Add(this, [] { OpenSkillInfo(PlayerClass::SORCERER); });
    // Hidden until a colour is tapped. UpdateView comes after this, as it takes a visible wheel to
    // mean that a colour is chosen.
    SelectionWheel->SetActive(false);
    UpdateView();
}

void ArenaSkillOrderSorcererPopup::OnEnergyButtonClick(size_t colour) {
    currentEnergySelected = colour;
    SelectionWheel->SetActive(true);
    Tween::Scale(SelectionWheel, 1, 0.2f).From(0);
    UpdateView();
}

void ArenaSkillOrderSorcererPopup::SelectCharge(int charge) {
    // The wheel stays open, so the player can try another charge for the same colour; each tap is
    // saved.
    currentCondition.energyConditions[currentEnergySelected].minCharge = charge;
    KeepPlan(currentCondition);
    UpdateView();
}

void ArenaSkillOrderSorcererPopup::UpdateView() {
    for (size_t colour = 0; colour < energiesButtons.size(); colour++) {
        int charge = currentCondition.energyConditions[colour].minCharge;
        energiesButtons[colour]->GetObject().GetInChildren<Label>()->text = std::to_string(charge);
        // currentEnergySelected is 0 even before a tap, so without the test for the wheel the
        // first colour would look chosen from the start.
        bool isChosen = SelectionWheel->IsActive() && colour == currentEnergySelected;
        energiesButtons[colour]->SetInteractable(!isChosen);
        // The wheel belongs to the chosen colour, so only that one sets the charge buttons. The
        // charge it already has can't be tapped: at 3, button 3 is off and the others are on.
        if (!isChosen) continue;
        for (size_t i = 0; i < energiesChargeButtons.size(); i++)
            energiesChargeButtons[i]->SetInteractable(int(i) != charge);
    }
}

// ---- Bards

void SkillOrderBardSong::Setup(const BardSkillSong& song, int songIndex) {
    SongIndex = songIndex;
    LocalizedLabel::Show(*nameLabel, song.songName);
    // A negative index stands for the tuning, which shows its own picture in place of the notes.
    tunnigImage->SetActive(songIndex < 0);
    for (size_t i = 0; i < notes.size(); i++) {
        notes[i]->GetObject().SetActive(songIndex >= 0);
        // The recipe may be shorter than the row of notes; those past its end keep the picture
        // they had.
        if (i < song.recipe.size())
            notes[i]->sprite = EnergyManager::Instance().GetEnergy(song.recipe[i], "")->Background;
    }
    button->OnClick.Add(this, [this] { OnTapped.Raise(this); });
}

void ArenaSkillOrderBardPopup::Start() {
    auto songs = int(Songs().allRecipes.size());
    // Begins at -1 to offer the tuning too: with 4 songs the choices are -1 to 3, and a kept index
    // of 4 or more is left out below.
    for (int song = -1; song < songs; song++) {
        auto* choice = choiceTemplate.Instantiate<SkillOrderBardSong>(choices.Get());
        choice->Setup(SongAt(song), song);
        choice->OnTapped.Add(this, &ArenaSkillOrderBardPopup::OnSongAdded);
    }
    for (int song : KeptPlan<AutoBattleBardCondition>().songsIndex)
        if (song < songs) Add(song); // else it has been forgotten
    skillInfoButton->OnClick.Add(this, [] { OpenSkillInfo(PlayerClass::BARD); });
}

// Any negative index gives failSong; others must be below the size of allRecipes, which Start
// checks for the kept ones.
const BardSkillSong& ArenaSkillOrderBardPopup::SongAt(int index) {
    return index < 0 ? *Songs().failSong : *Songs().allRecipes[size_t(index)];
}

void ArenaSkillOrderBardPopup::Add(int songIndex) {
    auto* row = skillOrderBardSongTemplate.Instantiate<SkillOrderBardSong>(skillOrderContainer.Get());
    row->Setup(SongAt(songIndex), songIndex);
    row->OnTapped.Add(this, &ArenaSkillOrderBardPopup::OnSongRemoved);
    // Listed before ShowRoom, which counts the rows to decide on the hint and the locks.
    allInstances.push_back(row);
    ShowRoom();
}

void ArenaSkillOrderBardPopup::ShowRoom() {
    constexpr size_t most = 10;
    emptyHint->SetActive(allInstances.empty());
    // An empty text means no reason to lock. With 9 songs the choices are open, the tenth locks
    // them all, and removing one opens them again.
    auto full = allInstances.size() < most ? LocalizedText() : LocalizedText{"Arena", "arena_bard_full"};
    for (auto* choice : choices->GetAllInChildren<Button>()) LockWith(*choice, full);
}

void ArenaSkillOrderBardPopup::OnSongAdded(SkillOrderBardSong* choice) {
    Add(choice->SongIndex);
    // The layout must take in the new row first, or the scroll position would be set for the old
    // height.
    LayoutGroup::Rebuild(*skillOrderContainer);
    skillOrderContainer->GetInParents<ScrollView>()->SetVerticalPosition(0); // where the new one stands
    Keep();
}

void ArenaSkillOrderBardPopup::OnSongRemoved(SkillOrderBardSong* row) {
    // Takes out this row only, even if the same song stands in the list several times.
    std::erase(allInstances, row);
    row->GetObject().Destroy();
    ShowRoom();
    Keep();
}

void ArenaSkillOrderBardPopup::Keep() {
    // Built anew from the rows, so the order on the screen is the order kept. Indices that Start
    // left out vanish from the plan with the first change.
    AutoBattleBardCondition plan;
    for (auto& row : allInstances) plan.songsIndex.push_back(row->SongIndex);
    KeepPlan(plan);
}
