/*
 * Runs the panels over the map and decides which buttons work while dialogs, the backpack or a
 * dragged card are about. Start subscribes to the map, the popups, the inventory and the event
 * bus, and most work then follows from events; only the hero's stats, the daily clock and the
 * layer of the backpack button are renewed by frame. A tile's dialog passes through OpenPopup,
 * which ties it to the tile's seed and sets isAtTileDialog until no popup is left. While
 * CurrentHoldItem is set, backpack and settings do not react.
 */
#include "map/map_ui.h"

#include "app/audio_system.h"
#include "app/popup_manager.h"
#include "core/current_run.h"
#include "core/game_events.h"
#include "core/run_mode_records.h"
#include "engine/numbers.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "items/item.h"
#include "items/map_inventory.h"
#include "map/character_map_info_button.h"
#include "map/map.h"
#include "map/map_camera.h"
#include "map/map_player_stats_ui.h"
#include "map/option_popup.h"
#include "map/player_map_character_view.h"
#include "map/progress_map_bar.h"
#include "perks/modifiers/modifier_views.h"
#include "zones/tower_manager.h"

REFLECTION_TYPE(MapUI, Component, playerMapInfoButton, mapBar, backpackButtonContainer, backpackButton, settingsButton,
                centerPlayerButton, cenitalCameraButton, centerPlayerButtonIcon, cenitalPlayerButtonIcon,
                cenitalButtonActive, playerStates, deravMapView, modifiersUI, zoneLabel, mapLevelLabel, dailyTimer,
                dailyTimerContainer)

void MapUI::Start() {
    auto& game = Game();
    auto& run = game.playerState;
    auto* map = Map::Instance();
    if (!run || !map) return; // a scene opened alone
    if (auto zone = game.CurrentZoneDefinition()) LocalizedLabel::Show(*zoneLabel, zone->zoneTitle);
    // The map may have been chosen before this runs, and its event would then be missed; so the
    // first state is shown by hand.
    if (map->currentMap) OnCurrentMapUpdated();
    map->OnCurrentMapUpdated.Add(this, &MapUI::OnCurrentMapUpdated);
    if (auto* inventory = MapInventory::Instance()) inventory->OnInventoryOpen.Add(this, &MapUI::OnInventoryOpen);
    PopupManager::Instance()->OnPopupOpen.Add(this, &MapUI::OnPopupOpened);

    backpackButton->OnClick.Add(this, &MapUI::OpenBackpack);
    settingsButton->OnClick.Add(this, &MapUI::OpenSettings);
    centerPlayerButton->OnClick.Add(this, &MapUI::CenterPlayerButton);
    cenitalCameraButton->OnClick.Add(this, &MapUI::CenitalCameraButton);

    auto& bus = map->GameEventSystem;
    bus.AddEventListener<OnModifiersUpdatedEvent>(this, &MapUI::UpdateModifiersUI);
    // The kind of event follows from the handler's parameter. The handlers around it take none, so
    // theirs has to be named.
    bus.AddEventListener(this, &MapUI::OnItemGrabbed);
    bus.AddEventListener<OnItemReleasedEvent>(this, &MapUI::OnItemReleased);
    // Opening an item's info ends the drag as well; otherwise the backpack and settings buttons
    // would stay locked.
    bus.AddEventListener<OnItemInfoOpenEvent>(this, &MapUI::OnItemReleased);
    deravMapView->LoadView(run->playerClass, run->PlayerDeravSkinSelection);

    clockRuns = run->IsDailyRun;
    dailyTimerContainer->SetActive(clockRuns);
    map->OnPreOpenDoor.Add(this, &MapUI::OnPreOpenDoor);
    // The camera may already look from above, so the button asks for the mode and does not assume
    // it is off.
    cenitalButtonActive->SetActive(MapCamera::CenitalModeOn());
}

// ---- what it shows

void MapUI::OnCurrentMapUpdated() {
    UpdateMapLevelLabel();
    UpdateModifiersUI();
}

void MapUI::UpdateMapLevelLabel() {
    if (!Map::Instance()->currentMap->isTower) {
        // Levels count from 0 and are shown from 1: mapLevel 0 reads "1". A tower's floor is shown
        // as it is, and floor 0 as nothing.
        mapLevelLabel->text = NumberText(Record().mapLevel + 1);
        return;
    }
    auto* tower = TowerManager::SelectedTowerState();
    mapLevelLabel->text = tower && tower->CurrentFloor > 0 ? NumberText(tower->CurrentFloor) : "";
}

void MapUI::UpdateModifiersUI() {
    if (Map::Instance()->currentMap->isTower) modifiersUI->Setup(Hero().AllModifiers);
}

void MapUI::Update() {
    auto& game = Game();
    if (!game.playerState) return;
    playerStates->UpdateView(*game.playerState);
    if (!clockRuns) return;
    // The saved total plus the time since that save: with 00:10:00 saved and 5 seconds played
    // since, it shows 00:10:05.
    auto played = ParseTimeSpan(Hero().TotalRunTime) + game.TimeSpentPlayingFromLastPlayerSave.Elapsed();
    dailyTimer->text = TimeSpanText(played, "hh:mm:ss");
}

void MapUI::OnPreOpenDoor() {
    // Update then leaves the text alone, so the last time stands still while the panel shrinks.
    clockRuns = false;
    Tween::Scale(dailyTimerContainer, 0, 0.2f);
}

float MapUI::PanelsEnd() const {
    // The modifiers count as the lowest panel only while there are some; else it is the parent of
    // the map bar. The lower edge is min.y, as y grows upwards.
    auto& lowest = modifiersUI->GetObject().ChildCount() > 0 ? modifiersUI->GetObject() : *mapBar->GetObject().Parent();
    return lowest.GetRect()->WorldBounds().min.y;
}

void MapUI::FeedbackMissingKey() { playerStates->PingKeyMissing(); }

// ---- dialogs of tiles

OptionPopup* MapUI::OpenPopup(const std::string& name) {
    auto* popup = PopupManager::Instance()->OpenPopup<OptionPopup>(name);
    // The hero must stand on a tile by now, as this is not checked.
    auto& tile = *Map::Instance()->currentPlayerTile;
    popup->SetupRandomSeed(tile.Seed());
    // The number stays the same, but the streams restart. Opening the dialog again gives the same
    // draws as long as nothing more was completed here.
    tile.SetSeed(tile.Seed()); // what was drawn in another dialog must not show in this one
    popup->OnOptionEnded.Add(this, &MapUI::OptionEnd);
    popup->OnClose.Add(this, &MapUI::OnPopupClosed);
    ShowCameraButtons(false);
    isAtTileDialog = true;
    return popup;
}

void MapUI::OptionEnd(OptionPopup* popup) {
    // A dialog that reports a second time must not raise OnOptionEnded again. It may still be open
    // now, so isAtTileDialog is left to OnPopupClosed.
    popup->OnOptionEnded.Remove(this, &MapUI::OptionEnd);
    ShowCameraButtons(true);
    OnOptionEnded.Raise();
}

// The open backpack lies in front of the dialogs of tiles, but never in front of what it asks itself.
void MapUI::OnPopupOpened(BasePopUp* popup) {
    auto* inventory = MapInventory::Instance();
    if (!inventory || !inventory->IsOpen || dynamic_cast<OptionPopup*>(popup)) return;
    auto& layer = popup->GetObject().Add<Canvas>();
    // One above the backpack's own layer: if that has order 5, the popup gets 6.
    layer.order = inventory->Need<Canvas>().order + 1;
    layer.overrideSorting = true;
}

void MapUI::OnPopupClosed(BasePopUp*) {
    // While another popup is open the flag has to stay, or the backpack button would lose its
    // place in front of a tile's dialog.
    if (PopupManager::Instance()->ArePopupsOpen()) return;
    ShowCameraButtons(true);
    isAtTileDialog = false;
}

// Only the dialogs of tiles step aside for it.
bool MapUI::BackpackCanOpen() const {
    // OpenBackpack and LateUpdate both ask this, so the button is not in front where a tap would
    // be refused because of a dialog.
    auto* dialog = PopupManager::Instance()->CurrentActivePopup();
    return !dialog || dynamic_cast<OptionPopup*>(dialog);
}

// Its button lies in front of a dialog only while it does something.
void MapUI::LateUpdate() {
    // Worked out every frame, since the current popup can change without a call to this class.
    backpackButtonContainer->Need<Canvas>().overrideSorting = isAtTileDialog && BackpackCanOpen();
}

void MapUI::ShowCameraButtons(bool show) {
    centerPlayerButton->GetObject().SetActive(show);
    cenitalCameraButton->GetObject().SetActive(show);
}

// ---- buttons

void MapUI::EnableButtons(bool enable) {
    // The camera buttons are missing here on purpose of state: they are hidden and shown as a
    // whole by ShowCameraButtons.
    backpackButton->SetInteractable(enable);
    settingsButton->SetInteractable(enable);
    playerMapInfoButton->ActiveButton(enable);
}

void MapUI::ShowBackpackButton(bool show) { backpackButtonContainer->SetActive(show); }

static void Pulse(Tween& running, Object& icon, float by) {
    // The former pulse is finished first, so that the icon is back at its resting size. Measured
    // halfway, at 1.05 instead of 1, that size would become the new rest and the icon would grow
    // with quick taps.
    running.Complete();
    running =
        Tween::Scale(icon, icon.GetTransform().LocalScale().x + by, 0.1f).Ease(Ease::OutSine).Loops(2, Loop::YoYo);
}

void MapUI::OpenBackpack() {
    auto* inventory = MapInventory::Instance();
    // This holds for closing, too: under a popup that is not a tile's, an open backpack stays
    // open.
    if (CurrentHoldItem || !inventory || !BackpackCanOpen()) return;
    AudioSystem::TriggerEvent("OnInventoryOpened");
    // IsOpen still tells the state before the tap: the icon swells on opening and shrinks on
    // closing.
    Pulse(inventoryTween, backpackButton->GetObject(), inventory->IsOpen ? -0.1f : 0.1f);
    if (inventory->IsOpen) inventory->CloseInventory();
    else inventory->OpenInventory();
}

// Closing the backpack over a dialog leaves the camera buttons hidden.
void MapUI::OnInventoryOpen(bool open) { ShowCameraButtons(!open && !PopupManager::Instance()->ArePopupsOpen()); }

void MapUI::OpenSettings() {
    if (CurrentHoldItem) return;
    // Locked until the popup closes, so that a second tap cannot open another one.
    settingsButton->SetInteractable(false);
    PopupManager::Instance()->OpenPopup("SettingsPopup")->OnClose.Add(this, [this](BasePopUp*) {
        settingsButton->SetInteractable(true);
    });
}

void MapUI::CenterPlayerButton() {
    OnCenterPlayerButton.Raise();
    Pulse(tapCenterTween, *centerPlayerButtonIcon, 0.2f);
}

void MapUI::CenitalCameraButton() {
    OnCenitalCamera.Raise();
    Pulse(tapCenitalTween, *cenitalPlayerButtonIcon, 0.2f);
    // Read after the event, so that a switch made by its listeners shows on the button at once.
    cenitalButtonActive->SetActive(MapCamera::CenitalModeOn());
}

void MapUI::OnItemGrabbed(const OnItemGrabbedEvent& event) { CurrentHoldItem = event.Item; }
