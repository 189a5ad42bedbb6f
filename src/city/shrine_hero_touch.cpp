// The hero of the run in progress tells about himself when he is touched.
#include "app/popup_manager.h"
#include "city/city_manager.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "engine/ui/pointer.h"
#include "map/character_info.h"

namespace {

class ShrineHeroTouch : public Component, public Clickable {
    REFLECT_TYPE(ShrineHeroTouch, Component)

    void OnPointerClick(PointerEvent&) override {
        auto* popups = PopupManager::Instance();
        if (!CityManager::IsRunInProgress() || popups->ArePopupsOpen()) return;
        auto state = std::make_shared<PlayerState>();
        state->LoadState(*Game().CurrentPlayerState());
        popups->OpenPopup<CharacterInfo>("CharacterInfo")->Setup(state);
    }
};

} // namespace
