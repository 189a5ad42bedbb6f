/*
 * Words its question by where the player stands and, on a yes, leads him out: from the city or a
 * tutorial to the menu, from elsewhere to the city.
 */
#include "run/return_to_menu_popup.h"

#include "app/scene_transition_manager.h"
#include "battle/flow/battle_manager.h"
#include "core/account.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "engine/text/localized_label.h"

REFLECTION_TYPE(ReturnToMenuPopup, QuestionPopup)

void ReturnToMenuPopup::Start() {
    QuestionPopup::Start();
    // Only for an account that has completed a zone; without one, a tutorial battle gets the
    // battle's text.
    if (Game().IsPlayingTutorial() && !Account().zonesCompleted.empty())
        LocalizedLabel::Show(*question, {"Popups", "leave_lesson_text"}); // see SettingsPopup::OnConfirm
    else if (GameManager::InBattle()) LocalizedLabel::Show(*question, {"Popups", "leave_battle_text"});
}

static void LeaveScene() {
    auto& game = Game();
    auto scene = game.sceneTrantitionManager->CurrentScene();
    bool inTutorial =
        scene != Scene::ArenaShop && game.playerState && game.playerState->Rules().kind == RunKind::Tutorial;
    if (scene == Scene::City || inTutorial) return game.GoToMenu();
    // The battle hears of it before the change to the city is asked for.
    if (auto* battle = BattleManager::Instance()) battle->OnReturnedToMenu();
    game.GoToCity();
}

void ReturnToMenuPopup::Answered(bool yes) {
    if (yes) LeaveScene();
    (yes ? OnConfirm : OnCancel).Raise(this);
}
