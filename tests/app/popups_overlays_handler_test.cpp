// The buttons in front of dialogs, on the map of a run.
#include "app/popups_overlays_handler.h"

#include "app/popup_manager.h"
#include "core/current_run.h"
#include "core/game_test.h"
#include "core/player_state.h"
#include "engine/script/names.h"
#include "items/ally_info_popup.h"
#include "items/inventory_check.h"
#include "items/item.h"
#include "items/item_data.h"

namespace {

// Drives the overlay buttons by taps while the game stands on the map of a run, in most tests with
// a dialog already open. SetUp goes from the menu to the map, since the overlays need a hero and
// the map's popups. A test then shows overlays through the handler's singleton, taps them by
// object path and reads the result from InventoryCheck or PopupManager. The Run calls between taps
// let game time pass, so that panels have moved before the next tap.
class PopupsOverlaysHandlerTest : public GameTest {
protected:
    void SetUp() override {
        Start("Menu");
        Run(1);
        Tap("TapToStart"); // the tutorial's hero
        Wait("MapV2/Popups");
        Run(1);
    }
    static PopupsOverlaysHandler& Overlays() { return *PopupsOverlaysHandler::Instance(); }
};

TEST_F(PopupsOverlaysHandlerTest, TheBackpackOpensInFrontOfADialog) {
    PopupManager::Instance()->OpenPopup("ConfirmLeaveGamePopup");
    Overlays().ShowUserBackpackOverlay(Hero());
    Overlays().ShowCharacterInfoOverlay(Hero());
    Overlays().ShowPlayerSettingsOverlay();
    Run(0.5f);
    Tap("Items/Open");
    Run(0.5f);
    EXPECT_TRUE(InventoryCheck::Instance()->IsInventoryOpen);
    Tap("Items/Panel/Close");
    Run(0.5f);
    EXPECT_FALSE(InventoryCheck::Instance()->IsInventoryOpen);

    Tap("Items/Open");
    Run(0.5f);
    Tap("Settings/Button");
    Run(0.5f);
    EXPECT_FALSE(InventoryCheck::Instance()->IsInventoryOpen) << "it would cover the settings";
}

TEST_F(PopupsOverlaysHandlerTest, WhatACardInTheBackpackOpensLiesInFrontOfIt) {
    // Pressing for 0.7 seconds before the release makes this a long press, which opens the card's
    // preview.
    auto hold = [&](const std::string& card) {
        Press(card);
        Run(0.7f);
        Release();
        Run(0.5f);
    };
    Hero().currentInventory->Init(PlayerState::inventorySize, {});
    // The JSON gives the card an ally, which its preview then offers as something to tap.
    Hero().AddItem({302, 0, R"({"MonsterID": "MossSnail", "ZoneID": "Ruins_Easy"})"}, {0, 0}, true);
    PopupManager::Instance()->OpenPopup("ConfirmLeaveGamePopup");
    Overlays().ShowUserBackpackOverlay(Hero());
    Run(0.5f);
    Tap("Items/Open");
    Run(0.5f);
    hold("Panel/Items/ItemNecronomicon");
    Tap("AllyPassive/Ally");
    Run(0.5f);
    // The path is taken from the object found, as the test has no fixed name for the ally's item.
    hold(NumberedPath(Scenes::FindFirst<AllyInfoPopup>()->GetObject().GetInChildren<Item>()->GetObject()));
    // Panels are closed from front to back. A tap on something covered throws, so each close also
    // proves that its panel lay in front, and the last tap that the dialog can be reached again.
    Tap("ItemPreviewPopup/Panel/Close");
    Gone("ItemPreviewPopup");
    Tap("AllyInfoPopup/Panel/CloseButton");
    Gone("AllyInfoPopup");
    Tap("ItemPreviewNecronomicon/Panel/Close");
    Gone("ItemPreviewNecronomicon");
    Tap("Items/Panel/Close");
    Run(0.5f);
    Tap("ConfirmLeaveGamePopup/Panel/Content/No");
}

TEST_F(PopupsOverlaysHandlerTest, TheSettingsButtonOpensAndCloses) {
    auto isOpen = [] { return PopupManager::Instance()->ArePopupsOpen(); };
    Overlays().ShowPlayerSettingsOverlay();
    Run(0.1f);
    Tap("Settings/Button");
    EXPECT_TRUE(isOpen());
    Run(0.5f);
    Tap("Settings/Button");
    EXPECT_FALSE(isOpen());
    Tap("Settings/Button"); // still closing: nothing
    EXPECT_FALSE(isOpen());
    Run(0.5f);

    Tap("Settings/Button");
    Run(0.5f);
    // Closing the popup behind the button's back must not leave the button believing it is open,
    // or the next tap would close nothing instead of opening the settings.
    PopupManager::Instance()->CurrentActivePopup()->Close(); // by itself
    Run(0.5f);
    Tap("Settings/Button");
    EXPECT_TRUE(isOpen());
}

} // namespace
