/*
 * Turns the two buttons into one answer. Either handler first removes the listeners of both
 * buttons, so a second press can't answer again, then raises its event and closes the popup.
 */
#include "map/return_to_menu_popup.h"

#include "app/scene_transition_manager.h"
#include "battle/flow/battle_manager.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "engine/ui/button.h"

REFLECTION_TYPE(ReturnToMenuPopup, BasePopUp, ReturnButton, cancelButton)

void ReturnToMenuPopup::Start() {
    ReturnButton->OnClick.Add(this, &ReturnToMenuPopup::ReturnToMenu);
    cancelButton->OnClick.Add(this, &ReturnToMenuPopup::Cancel);
}

void ReturnToMenuPopup::ReturnToMenu() {
    ReturnButton->OnClick.Clear();
    cancelButton->OnClick.Clear();
    // The scene change is requested before OnConfirm is raised, so listeners run after LeaveScene
    // has returned.
    LeaveScene();
    OnConfirm.Raise(this);
    Close();
}

void ReturnToMenuPopup::Cancel() {
    ReturnButton->OnClick.Clear();
    cancelButton->OnClick.Clear();
    OnCancel.Raise(this);
    Close();
}

// From the city, or as the tutorial's class outside the ArenaShop scene, the way leads to the
// menu. Otherwise a running battle is told first and the city follows.
void ReturnToMenuPopup::LeaveScene() {
    auto& game = *GameManager::Instance();
    auto scene = game.sceneTrantitionManager->CurrentScene();
    bool inTutorial = scene != Scene::ArenaShop && game.playerState &&
                      game.playerState->playerClass == NameOf(PlayerClass::WARRIOR_TUTORIAL);
    if (scene == Scene::City || inTutorial) return game.GoToMenu();
    if (auto* battle = BattleManager::Instance()) battle->OnReturnedToMenu();
    game.GoToCity();
}
