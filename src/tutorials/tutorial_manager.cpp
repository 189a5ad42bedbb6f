/*
 * Decides whether a lesson may be shown, opens its popup and keeps the record of the completed
 * ones in the account. Events of battle, map and city start the flows as tasks, and these come
 * back through ShowTutorial, Show or ShowOnce, which all pass IsDue. Showing and completing are
 * separate: ShowOnce joins them, while users of the other two call CompleteTutorial themselves.
 * The record holds the tutorialID and not the TutorialType, so a lesson must be found in the
 * loaded list before it can be looked up there.
 */
#include "tutorials/tutorial_manager.h"

#include "app/popup_manager.h"
#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "city/city_manager.h"
#include "core/account.h"
#include "core/game_events.h"
#include "core/player_state.h"
#include "core/quest_events.h"
#include "core/save_manager.h"
#include "engine/app.h"
#include "engine/log.h"
#include "events/no_space_popup.h"
#include "map/map.h"
#include "tutorials/tutorial_data.h"
#include "tutorials/tutorial_flows.h"
#include "tutorials/tutorial_popup.h"

REFLECTION_TYPE(TutorialManager, Component, firstTutorials, tutorialPopupTemplate, mapArrowTemplate)

static std::vector<int>& Completed() { return Account().TutorialsCompleted; }

void TutorialManager::Awake() {
    // A second manager destroys its object before it has added a listener, so no event is answered
    // twice.
    if (!ClaimInstance(this)) return GetObject().Destroy();
    App::NowAndOnReload(this, [this] { tutorialDataList = Definitions::Folder<TutorialData>("TutorialData"); });
    auto& bus = Game().persistentEventSystem;
    bus.AddEventListener<StartBattleEvent>(this, &TutorialManager::StartBattleTutorials);
    bus.AddEventListener<EnterMapEvent>(this, &TutorialManager::StartMapTutorials);
    QuestEvents::Instance()->OnReachedCity.Add(this, &TutorialManager::StartCityTutorials);
    QuestEvents::Instance()->OnBattleWon.Add(this, &TutorialManager::OnBattleWon);
}

// ---- When

void TutorialManager::Introduce(TutorialType lesson) {
    auto* popups = PopupManager::Instance();
    if (Instance() && isOn && popups) popups->StartTask(TutorialFlows::Introduce(lesson));
}

void TutorialManager::StartBattleTutorials() {
    auto& battle = *BattleManager::Instance();
    bool isWatched = battle.Player->UIView && PopupManager::Instance();
    if (!isOn || !isWatched || !battle.Player->playerState->Rules().hasMap) return; // riddles explain nothing
    PopupManager::Instance()->OnPopupOpen.Add(this, &TutorialManager::OnPopupOpen);
    battle.Player->OnRescued.Add(this, [this] { ShowTutorial(TutorialType::Warrior_Tutorial_Battle_Heal); });
    battle.StartTask(TutorialFlows::InBattle(battle));
}

void TutorialManager::StartMapTutorials() {
    if (!isOn || !PopupManager::Instance()) return;
    PopupManager::Instance()->OnPopupOpen.Add(this, &TutorialManager::OnPopupOpen);
    Map::Instance()->StartTask(TutorialFlows::OnMap(*Map::Instance(), mapArrowTemplate));
}

void TutorialManager::StartCityTutorials() {
    auto* city = CityManager::Instance();
    if (isOn && city) city->StartTask(TutorialFlows::InCity(*city));
}

void TutorialManager::OnPopupOpen(BasePopUp* popup) {
    if (!dynamic_cast<NoSpacePopup*>(popup)) return;
    // The lesson waits for OnOpened of the popup. Its task runs on this component, so it isn't
    // bound to the life of that popup.
    popup->OnOpened.Add(this, [this](BasePopUp*) { StartTask(ShowOnce(TutorialType::Map_No_Space_Step_1)); });
}

// Together with the victory itself, so that a fight that must be fought again is explained again.
void TutorialManager::OnBattleWon() {
    using enum TutorialType;
    if (!Game().IsPlayingTutorial()) return;
    // The first victory completes the four opening lessons. A later one finds Battle_Start_Step_1
    // completed and takes the other branch; repeating that adds no second record, it only saves
    // again.
    if (!HasCompletedTutorial(Battle_Start_Step_1))
        for (auto lesson : {Battle_Start_Step_1, Battle_Start_Step_2, Battle_Start_Step_3, Battle_Start_Step_4})
            CompleteTutorial(lesson);
    else
        for (auto lesson : {Battle_Start_Step_ItemInfo, Battle_Real_Step_1}) CompleteTutorial(lesson);
}

// ---- Showing

bool TutorialManager::TutorialActive() { return Instance() && Instance()->shown && !Instance()->shown->IsClosing(); }

TutorialPopup* TutorialManager::ShowTutorial(TutorialType tutorial) {
    if (!IsDue(tutorial)) return nullptr;
    // The old popup must close before heldUpBy is set below: Close raises OnBeforeClose at once,
    // and that handler clears heldUpBy. The other way round it would release the battle that the
    // new lesson holds up.
    if (shown) shown->Close();
    shown = tutorialPopupTemplate.Instantiate<TutorialPopup>();
    Ref<BattleManager> battle = BattleManager::Instance();
    if (battle) battle->heldUpBy = shown.Get();
    shown->OnBeforeClose.Add(this, [this, tutorial, battle] {
        if (battle) battle->heldUpBy = nullptr;
        OnTutorialEnd.Raise(tutorial);
    });
    shown->Setup(GetTutorialData(tutorial));
    Game().persistentEventSystem.Dispatch(OnTutorialStarted{{}, tutorial});
    return shown.Get();
}

Task<bool> TutorialManager::Show(TutorialType tutorial) {
    // ShowTutorial answers null when the lesson isn't due. The Ref goes empty when the popup is
    // destroyed from elsewhere, and that ends the wait too.
    Ref<TutorialPopup> popup = ShowTutorial(tutorial);
    if (!popup) co_return false;
    co_await Until([&] { return !popup || popup->IsClosing(); });
    co_return true;
}

Task<> TutorialManager::ShowOnce(TutorialType tutorial) {
    // A lesson that wasn't due is not completed either, so its requirements can't be skipped this
    // way.
    bool wasShown = co_await Show(tutorial);
    if (wasShown) CompleteTutorial(tutorial);
}

// ---- Records

Shared<TutorialData> TutorialManager::GetTutorialData(TutorialType tutorial) const {
    // Compares the TutorialType that AfterRead has set; a type without a definition gives null.
    auto found = std::ranges::find(tutorialDataList, tutorial, [](auto& lesson) { return lesson->tutorial; });
    return found == tutorialDataList.end() ? nullptr : *found;
}

bool TutorialManager::IsDue(TutorialType tutorial) const {
    // Lessons in firstTutorials are due in the tutorial run only; the others are due in any run
    // once their requirements are completed. A lesson without requirements passes, since all_of is
    // true for an empty list.
    bool isOfTheFirstRun = std::ranges::find(firstTutorials, tutorial) != firstTutorials.end();
    if (isOfTheFirstRun && !Game().IsPlayingTutorial()) return false;
    auto lesson = GetTutorialData(tutorial);
    return isOn && lesson && !HasCompletedTutorial(tutorial) &&
           std::ranges::all_of(lesson->requirements, HasCompletedTutorial, &TutorialData::tutorial);
}

bool TutorialManager::HasCompletedTutorial(TutorialType tutorial) {
    // An unknown lesson counts as not completed, so one that requires it stays closed.
    auto lesson = Instance()->GetTutorialData(tutorial);
    return lesson && std::ranges::find(Completed(), lesson->tutorialID) != Completed().end();
}

void TutorialManager::CompleteTutorial(TutorialType tutorial) {
    auto lesson = GetTutorialData(tutorial);
    if (!lesson) return Log::Error("there is no lesson " + std::string(NameOf(tutorial)));
    if (!HasCompletedTutorial(tutorial)) {
        // Listeners are told before the ID is recorded, so HasCompletedTutorial still answers
        // false while they run.
        Game().persistentEventSystem.Dispatch(OnTutorialCompleted{{}, tutorial});
        Completed().push_back(lesson->tutorialID);
    }
    Game().saveManager->SaveGameState();
}

void TutorialManager::CompleteFirstTutorials() {
    for (auto tutorial : firstTutorials)
        if (!HasCompletedTutorial(tutorial)) CompleteTutorial(tutorial);
}

void TutorialManager::ResetFirstTutorials() {
    for (auto tutorial : firstTutorials) Forget(tutorial);
}

// Removes the ID from the account's list without saving. The lesson must exist in the loaded list,
// as its data is used unchecked.
void TutorialManager::Forget(TutorialType tutorial) { std::erase(Completed(), GetTutorialData(tutorial)->tutorialID); }
