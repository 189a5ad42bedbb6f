// The panels over the run map. Every dialog of a tile opens through them.
#pragma once

#include "engine/motion/tween.h"

class BasePopUp;
class Button;
class CharacterMapInfoButton;
class Image;
class Item;
class Label;
class MapPlayerStatsUI;
class ModifiersUI;
class OptionPopup;
class PlayerMapCharacterView;
class ProgressMapBar;
struct OnItemGrabbedEvent;

class MapUI : public Component {
public:
    REFLECTED_TYPE(MapUI)

    Event<> OnOptionEnded;        // a tile's dialog is done with it
    Event<> OnCenterPlayerButton; // the camera shall return to the hero
    Event<> OnCenitalCamera;      // the camera shall look from above, or no longer

    Ref<Item> CurrentHoldItem; // the card that is dragged
    Ref<CharacterMapInfoButton> playerMapInfoButton;
    Ref<ProgressMapBar> mapBar;

    // A dialog of the tile where the hero stands; throws when there is none of this name.
    OptionPopup* OpenPopup(const std::string& name);
    void EnableButtons(bool enable);
    void ShowBackpackButton(bool show);
    void FeedbackMissingKey();
    float PanelsEnd() const; // on the screen: below it the map is free

protected:
    void Start() override;
    void Update() override;
    void LateUpdate() override;

private:
    void OptionEnd(OptionPopup* popup);
    bool BackpackCanOpen() const;
    void OnPopupOpened(BasePopUp* popup);
    void OnPopupClosed(BasePopUp* popup);
    void ShowCameraButtons(bool show);

    void OpenBackpack();
    void OpenSettings();
    void CenterPlayerButton();
    void CenitalCameraButton();
    void OnInventoryOpen(bool open);
    void OnCurrentMapUpdated();
    void UpdateMapLevelLabel();
    void UpdateModifiersUI();
    void OnItemGrabbed(const ::OnItemGrabbedEvent& event);
    void OnItemReleased() { CurrentHoldItem = nullptr; }
    void OnPreOpenDoor(); // the daily run's clock stops

    Ref<Object> backpackButtonContainer;
    Ref<Button> backpackButton, settingsButton, centerPlayerButton, cenitalCameraButton;
    Ref<Object> centerPlayerButtonIcon, cenitalPlayerButtonIcon, cenitalButtonActive;
    Ref<MapPlayerStatsUI> playerStates;
    Ref<PlayerMapCharacterView> deravMapView;
    Ref<ModifiersUI> modifiersUI;
    Ref<Label> zoneLabel, mapLevelLabel, dailyTimer;
    Ref<Object> dailyTimerContainer;
    Tween inventoryTween, tapCenterTween, tapCenitalTween;
    bool clockRuns = false;
    bool isAtTileDialog = false; // from its opening until no dialog is left
};
