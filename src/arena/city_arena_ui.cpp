#include "arena/city_arena_ui.h"

#include "app/popup_manager.h"
#include "arena/arena_manager.h"
#include "classes/change_class_button.h"
#include "classes/class_scriptable.h"
#include "classes/skill_definition.h"
#include "classes/skill_preview_popup.h"
#include "core/account.h"
#include "core/player_state.h"
#include "cosmetics/player_view_loader.h"
#include "engine/numbers.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(CityArenaUI, CityFeatureUI, normalView, continueView, classButton, classSkill, practiceButton,
                continueButton, resetButton, MaxHPLabel, EnergyDrawLabel, SkillNameLabel, figure)

void CityArenaUI::Awake() {
    VisitedFeatureUI::Awake();
    classButton->OnClassSelected.Add(this, &CityArenaUI::OnChangeClass);
    classSkill->OnClick.Add(this, &CityArenaUI::OpenSkillClassInfo);
    practiceButton->OnClick.Add(this, &CityArenaUI::StartPractice);
    continueButton->OnClick.Add(this, &CityArenaUI::ContinueRun);
    resetButton->OnClick.Add(this, &CityArenaUI::OnResetRunClick);
    UpdateView();
}

void CityArenaUI::OnPanelOpenedHandler() {
    VisitedFeatureUI::OnPanelOpenedHandler();
    UpdateView();
}

const ClassScriptable& CityArenaUI::CurrentClass() const {
    auto& game = Game();
    if (!ArenaManager::HasStateData()) return *game.GetArenaDeravClass(chosen);
    return *game.GetArenaDeravClass(ArenaManager::ArenaState().playerStateData->Class);
}

void CityArenaUI::UpdateView() {
    bool runs = ArenaManager::HasStateData();
    normalView->SetActive(!runs);
    continueView->SetActive(runs);
    auto& heroClass = CurrentClass();
    classButton->UpdateState(heroClass);
    classButton->EnableButton(!runs);
    MaxHPLabel->text = NumberText(heroClass.baseStats.MaxHP());
    EnergyDrawLabel->text = NumberText(heroClass.baseStats.BaseEnergyDraw);
    LocalizedLabel::Show(*SkillNameLabel, heroClass.GetCurrentSkill(0)->Name);
    std::string name(NameOf(heroClass.Class));
    figure->LoadView(name, Account().CosmeticsState.ArenaCosmeticsByClassTypeMap[name]);
}

void CityArenaUI::OnChangeClass(PlayerClass playerClass) {
    chosen = playerClass;
    UpdateView();
    Log("Changed class to " + std::string(NameOf(playerClass)));
}

void CityArenaUI::OpenSkillClassInfo() {
    auto& heroClass = CurrentClass();
    auto& skill = *heroClass.GetCurrentSkill(0);
    PopupManager::Instance()
        ->OpenPopup<SkillPreviewPopup>(SkillPreviewPopup::NameFor(heroClass.Class, 0))
        ->Setup(*PlayerState::NewHero(heroClass), skill.Name, skill.Description, skill.ProgressDescription);
    Log("Read Skill Info for " + std::string(NameOf(heroClass.Class)));
}

// ---- Into a run, and out of it

void CityArenaUI::StartPractice() {
    if (ArenaManager::HasStateData()) return;
    Log("Started Practice Match");
    ArenaManager::StartRun(CurrentClass(), false);
    ContinueRun();
}

void CityArenaUI::ContinueRun() {
    for (auto& button : {practiceButton, continueButton, resetButton}) button->SetInteractable(false);
    Log("Continue Current Match");
    FeaturePanel().Leave();
    ArenaManager::Instance()->ContinueRun();
}

void CityArenaUI::OnResetRunClick() { StartTask(GiveUp()); }

Task<> CityArenaUI::GiveUp() {
    bool done = co_await ArenaManager::GiveUp();
    if (!done) co_return;
    Log("Deleted current arena run");
    UpdateView();
}
