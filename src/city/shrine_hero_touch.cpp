// The hero of the run in progress tells about himself when he is touched.
#include "app/popup_manager.h"
#include "city/city_manager.h"
#include "core/current_run.h"
#include "engine/ui/pointer.h"
#include "map/character_info.h"

namespace {

class ShrineHeroTouch : public Component, public Clickable {
    REFLECT_TYPE(ShrineHeroTouch, Component)

    void OnPointerClick(PointerEvent&) override {
        auto* popups = PopupManager::Instance();
        if (!CityManager::IsRunInProgress() || popups->ArePopupsOpen()) return;
        popups->OpenPopup<CharacterInfo>("CharacterInfo")->Setup(PlayerState::CopyOf(Record()));
    }
};

} // namespace
