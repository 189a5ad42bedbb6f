#include "map/map_ui.h"

#include "app/popup_manager.h"
#include "map/map.h"
#include "map/option_popup.h"

REFLECTION_TYPE(MapUI, Component)

OptionPopup* MapUI::OpenPopup(const std::string& name) {
    auto* popup = PopupManager::Instance()->OpenPopup<OptionPopup>(name);
    popup->SetupRandomSeed(Map::Instance()->currentPlayerTile->Seed());
    popup->OnOptionEnded.Add(this, &MapUI::OptionEnd);
    popup->OnClose.Add(this, &MapUI::OnPopupClosed);
    return popup;
}

void MapUI::OptionEnd(OptionPopup* popup) {
    popup->OnOptionEnded.Remove(this, &MapUI::OptionEnd);
    OnOptionEnded.Raise();
}
void MapUI::OnPopupClosed(BasePopUp*) {}
void MapUI::EnableButtons(bool) {}
void MapUI::FeedbackMissingKey() {}
