// The buttons that stay in reach in front of dialogs: a look into the backpack, the hero's page, the settings.
#pragma once

#include "engine/scenes.h"

class Button;
class CharacterInfo;
class InventoryCheck;
class LocalizeSmartText;
class PlayerState;
class SettingsPopup;

class PopupsOverlaysHandler : public Component, public Single<PopupsOverlaysHandler> {
public:
    REFLECTED_TYPE(PopupsOverlaysHandler)

    void ShowUserBackpackOverlay(PlayerState& playerState);
    void HideUserBackpackOverlay();
    void ShowCharacterInfoOverlay(const PlayerState& playerState);
    void HideCharacterInfoOverlay();
    void ShowPlayerSettingsOverlay();
    void HidePlayerSettingsOverlay();
    void ActivateButtons(bool activate); // all three

    void OpenPlayerInfo(); // opens the hero's page, or closes it
    void OpenSettings();   // opens the settings, or closes them

protected:
    void Awake() override;
    void Start() override;

private:
    Ref<InventoryCheck> inventoryCheckContainer;
    Ref<Object> characterInfoButtonContainer, settingsButtonContainer;
    Ref<Button> playerInfoButtonOverlay, settingsButtonOverlay;
    Ref<LocalizeSmartText> levelLabel;
    Ref<SettingsPopup> settingsPopup; // that was opened from here
    Ref<CharacterInfo> characterInfo; // the same
};
