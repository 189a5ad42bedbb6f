/*
 * Brings together two things that may come in either order: the player's tap and the end of
 * loading. WaitForGame sets ready, OnTapStartButton sets tapped, and whichever comes second calls
 * Leave. Before that, WaitForGame settles which hero the story goes on with, because Leave chooses
 * the next scene by him.
 */
#include "start/main_menu.h"

#include "app/confirm_leave_game_popup.h"
#include "app/popup_manager.h"
#include "app/scene_transition_manager.h"
#include "core/account.h"
#include "core/game_events.h"
#include "core/save_manager.h"
#include "core/seed_manager.h"
#include "engine/input.h"
#include "engine/storage/preferences.h"
#include "engine/ui/button.h"
#include "overworld/overworld_manager_townhall_upgrade.h"
#include "run/run.h"
#include "run/tutorial_run.h"
#include "tutorials/tutorial_manager.h"

REFLECTION_TYPE(MainMenu, Component, TapToStartButton, loadingImage)

namespace {

// Once: a hero of an older version, who is only saved as the one played last, becomes the story's.
void AdoptSavedHero(GameState& account) {
    constexpr const char* done = "CHECKING_STATE";
    if (Preferences::GetInt(done)) return;
    // Marked before the hero is looked at, so the one chance is used up even when there is nobody
    // to adopt.
    Preferences::SetInt(done, 1);
    auto& hero = Game().CurrentPlayerState();
    if (hero && !hero->Class.empty() && hero->Rules().countsForStory && !hero->isChampion)
        account.currentDeravState = hero;
}

// A record without a class is no hero: it is forgotten, so that Leave treats the player as having
// none.
void RestoreHero(GameState& account) {
    auto& hero = account.currentDeravState;
    if (hero && hero->Class.empty()) hero = nullptr;
    if (!hero) return;
    Game().SetupState(hero);
}

} // namespace

void MainMenu::Start() {
    // Taps are heard from the start, though the game may still be loading.
    TapToStartButton->OnClick.Add(this, &MainMenu::OnTapStartButton);
    StartTask(WaitForGame());
}

void MainMenu::Update() {
    auto* popups = PopupManager::Instance();
    // An open popup, or one just closing, may be what the key was meant for, so the question isn't
    // put on top of it.
    if (!Input::IsDown(Key::Back) || !popups || popups->ArePopupsOpen() || popups->IsAnyPopupBeingClosed()) return;
    popups->OpenPopup<ConfirmLeaveGamePopup>("ConfirmLeaveGamePopup")->OnConfirmedClicked.Add(this, Application::Quit);
}

Task<> MainMenu::WaitForGame() {
    co_await Until([] { return GameManager::Instance() && Game().Initialized(); });
    // Which of two saved games goes on must be known before anybody leaves. The choice opens the title anew.
    Game().saveManager->PresentPendingStateConflicts();
    // Leaves ready false, so a tap can't lead away from here while the choice is open.
    if (SaveManager::HasPendingStateConflicts()) co_return;
    auto& account = Account();
    AdoptSavedHero(account);
    RestoreHero(account);
    ready = true;
    if (tapped) Leave();
}

void MainMenu::OnTapStartButton() {
    if (ready) return Leave();
    tapped = true;
    loadingImage->SetActive(true);
    TapToStartButton->GetObject().SetActive(false);
}

// A town hall upgrade that is owed goes before everything else, even a run under way. After it
// come a new start, the tutorial, or the saved run, depending on the account's hero.
void MainMenu::Leave() {
    loadingImage->SetActive(false);
    TapToStartButton->OnClick.RemoveAllOf(this); // it acts once
    if (OverworldManagerTownhallUpgrade::IsOwed())
        return Game().sceneTrantitionManager->ChangeScene(Scene::OverworldTownHallUpgrade);
    auto& hero = Account().currentDeravState;
    if (!hero) StartButtonCallback();
    else if (hero->Kind() == RunKind::Tutorial) ContinueButtonTutorialCallback();
    else ContinueButtonCallback();
}

void MainMenu::StartButtonCallback() {
    // Whoever has completed no tutorial begins with the tutorial run, and not in the city.
    if (Account().TutorialsCompleted.empty()) return StartTutorialRun(SeedManager::GenerateRandomRunKey());
    // Tutorials are done, yet the current state is still the tutorial's: it is thrown away and the
    // first ones are marked as completed before the city opens.
    if (Game().IsPlayingTutorial()) {
        Game().saveManager->ResetPlayerState();
        TutorialManager::Instance()->CompleteFirstTutorials();
    }
    Game().GoToCity();
}

void MainMenu::ContinueButtonCallback() { Game().ContinueGame(Account().currentDeravState, false); }

void MainMenu::ContinueButtonTutorialCallback() { Run::Continue(Account().currentDeravState); }
