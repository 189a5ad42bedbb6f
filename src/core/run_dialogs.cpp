#include "core/run_dialogs.h"

#include "app/popup_manager.h"
#include "core/game_manager.h"

Task<ResurrectResponse> WaitForResurrectResponse() {
    auto* popups = PopupManager::Instance();
    if (!popups || !Object::HasTemplate("Popups/ResurrectPopup")) co_return ResurrectResponse::NO;
    Ref<BasePopUp> popup = popups->OpenPopup("ResurrectPopup");
    auto& dialog = dynamic_cast<IResurrectDialog&>(*popup);
    co_await Until([&] { return !popup || dialog.Response() != ResurrectResponse::NONE; });
    // Gone with its scene: nothing was answered.
    if (!popup) co_return ResurrectResponse::NONE;
    auto response = dialog.Response();
    popup->Close();
    co_return response;
}

// Rounded up. As a float, 30% is a little more than that.
float HPAfterRising(float maxHP) { return std::ceil(maxHP * Game().ResurrectHPPercentage - 1e-3f); }
