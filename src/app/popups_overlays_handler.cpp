/*
 * Connects two overlay buttons to dialogs that they open and close, and switches the containers of
 * the overlays on and off. Each button has its own reference to the dialog it opened last, and
 * that reference decides what a click does: nothing while the dialog is closing, close it while it
 * is open, otherwise open a new one through PopupManager. An open backpack is closed before that.
 */
#include "app/popups_overlays_handler.h"

#include "app/localize_smart_text.h"
#include "app/popup_manager.h"
#include "core/player_state.h"
#include "engine/ui/button.h"
#include "items/inventory_check.h"
#include "map/character_info.h"
#include "services/settings_popup.h"

REFLECTION_TYPE(PopupsOverlaysHandler, Component, inventoryCheckContainer, characterInfoButtonContainer,
                settingsButtonContainer, playerInfoButtonOverlay, settingsButtonOverlay, levelLabel)

void PopupsOverlaysHandler::Awake() {
    if (!ClaimInstance(this)) GetObject().Destroy();
}

void PopupsOverlaysHandler::Start() {
    playerInfoButtonOverlay->OnClick.Add(this, &PopupsOverlaysHandler::OpenPlayerInfo);
    settingsButtonOverlay->OnClick.Add(this, &PopupsOverlaysHandler::OpenSettings);
}

void PopupsOverlaysHandler::ShowUserBackpackOverlay(PlayerState& playerState) {
    inventoryCheckContainer->GetObject().SetActive(true);
    inventoryCheckContainer->Setup(playerState);
}
void PopupsOverlaysHandler::HideUserBackpackOverlay() { inventoryCheckContainer->GetObject().SetActive(false); }

void PopupsOverlaysHandler::ShowCharacterInfoOverlay(const PlayerState& playerState) {
    levelLabel->Setup(playerState.baseStats.Level);
    characterInfoButtonContainer->SetActive(true);
}
void PopupsOverlaysHandler::HideCharacterInfoOverlay() { characterInfoButtonContainer->SetActive(false); }

void PopupsOverlaysHandler::ShowPlayerSettingsOverlay() { settingsButtonContainer->SetActive(true); }
void PopupsOverlaysHandler::HidePlayerSettingsOverlay() { settingsButtonContainer->SetActive(false); }

// Unlike the Show methods this fills in no player data, so what appears is what was set up before.
// PopupManager calls it with false when it closes all dialogs.
void PopupsOverlaysHandler::ActivateButtons(bool activate) {
    settingsButtonContainer->SetActive(activate);
    inventoryCheckContainer->GetObject().SetActive(activate);
    characterInfoButtonContainer->SetActive(activate);
}

void PopupsOverlaysHandler::OpenPlayerInfo() {
    // Checked first, because a closing dialog is still referenced and the next line would call
    // Close on it again.
    if (characterInfo && characterInfo->IsClosing()) return;
    if (characterInfo) return characterInfo->Close();
    if (inventoryCheckContainer->IsInventoryOpen) inventoryCheckContainer->OpenCloseInventory(); // it would cover it
    characterInfo = PopupManager::Instance()->OpenPopup<CharacterInfo>("CharacterInfo");
    characterInfo->Setup();
}

// Takes the same steps as OpenPlayerInfo with a reference of its own. Settings opened from
// elsewhere are unknown here, so a click then opens another dialog instead of closing that one.
void PopupsOverlaysHandler::OpenSettings() {
    if (settingsPopup && settingsPopup->IsClosing()) return;
    if (settingsPopup) return settingsPopup->Close();
    if (inventoryCheckContainer->IsInventoryOpen) inventoryCheckContainer->OpenCloseInventory(); // it would cover them
    settingsPopup = PopupManager::Instance()->OpenPopup<SettingsPopup>("SettingsPopup");
    settingsPopup->DisableCredits();
}
