/*
 * Opens the hero's page on a click and takes the button's canvas out of its own sorting meanwhile.
 * Callback remembers the canvas's flag before clearing it, and OnInfoClosing puts it back when the
 * page is about to close. Without a run, or while an item is held on the map, a click does
 * nothing.
 */
#include "map/character_map_info_button.h"

#include "app/popup_manager.h"
#include "core/game_manager.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "map/character_info.h"
#include "map/map.h"
#include "map/map_ui.h"

REFLECTION_TYPE(CharacterMapInfoButton, Component, button, canvas)

void CharacterMapInfoButton::Start() { button->OnClick.Add(this, &CharacterMapInfoButton::Callback); }

void CharacterMapInfoButton::Callback() {
    auto* map = Map::Instance();
    if (map && map->mapUI && map->mapUI->CurrentHoldItem) return;
    auto& game = Game();
    if (!game.playerState) return;
    wasPlayerInfoCanvasOverride = canvas->overrideSorting;
    canvas->overrideSorting = false;
    // A pulse still under way is finished first, so that two never scale the button at once. From
    // a scale of 1 the new one goes to 1.2, and its second loop leads back.
    openPlayerDeravInfoTweenScale.Complete();
    openPlayerDeravInfoTweenScale =
        Tween::Scale(button, GetTransform().LocalScale().x + 0.2f, 0.1f).Ease(Ease::OutSine).Loops(2, Loop::YoYo);
    auto* info = PopupManager::Instance()->OpenPopup<CharacterInfo>("CharacterInfo");
    info->Setup(game.playerState);
    info->OnBeforeClose.Add(this, &CharacterMapInfoButton::OnInfoClosing);
}

void CharacterMapInfoButton::OnInfoClosing(BasePopUp*) { canvas->overrideSorting = wasPlayerInfoCanvasOverride; }
void CharacterMapInfoButton::OverrideSortPlayerInfoButton(bool active) { canvas->overrideSorting = active; }
void CharacterMapInfoButton::ActiveButton(bool active) { button->SetInteractable(active); }
