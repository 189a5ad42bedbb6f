/*
 * Runs the bestiary window: one tab is open at a time, and the pages of a foe or a card are laid
 * over it on request. Tabs and pages do not call the window but send events over the city bus,
 * which it answers by showing or hiding a page. Nearly every such step also refreshes the icons on
 * the tab buttons and adds a line to the activity log. The log is handed out with the closing
 * event, after which the game is saved.
 */
#include "bestiary/bestiary_popup.h"

#include "bestiary/bestiary_adventure_extra_info_panel.h"
#include "bestiary/bestiary_item_extra_info_panel.h"
#include "classes/class_scriptable.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/save_manager.h"
#include "engine/ui/button.h"
#include "items/item_scriptable.h"

REFLECTION(BestiaryMainTab, Component, tabContent)
REFLECTION_TYPE(BestiaryMainTabButton, Component, tabButton, selectedView, notificationIcon)
REFLECTION_TYPE(BestiaryPopup, BasePopUp, allMainTabButtons, allMainTabs, bestiaryAdventureExtraInfoPanel,
                bestiaryItemExtraInfoPanel)

// ---- A view and its button

void BestiaryMainTab::OpenTab() {
    tabContent->SetActive(true);
    // Sent at every opening, also for the first tab that the window opens by itself. A tab that
    // overrides OpenTab has to call this one, or its content stays hidden.
    CityBus().Dispatch(OnBestiaryOpenMainTabRequestEvent{});
}
void BestiaryMainTab::CloseTab() { tabContent->SetActive(false); }

void BestiaryMainTabButton::Setup(bool hasToShowNotificationIcon, bool selected) {
    notificationIcon->SetActive(hasToShowNotificationIcon);
    selectedView->SetActive(selected);
}

// ---- The whole

void BestiaryPopup::Start() {
    // The place of a button is the index of its tab, so the two lists must have the same order.
    for (size_t i = 0; i < allMainTabButtons.size(); i++)
        allMainTabButtons[i]->tabButton->OnClick.Add(this, [this, i] { SelectMainTab(i); });
    SelectMainTab(0);
    auto& bus = CityBus();
    bus.AddEventListener(this, &BestiaryPopup::OnOpenNPCExtraInfo);
    bus.AddEventListener<OnBestiaryReturnNPCExtraInfoRequestEvent>(this, &BestiaryPopup::OnReturnNPCExtraInfo);
    bus.AddEventListener(this, &BestiaryPopup::OnOpenItemExtraInfo);
    bus.AddEventListener<OnBestiaryReturnItemExtraInfoRequestEvent>(this, &BestiaryPopup::OnReturnItemExtraInfo);
    bus.AddEventListener(this, &BestiaryPopup::OnOpenedAnyClassTab);
    Game().persistentEventSystem.Dispatch(OnBestiaryPanelOpenedEvent{});
}

void BestiaryPopup::OnDestroy() {
    auto* game = GameManager::Instance();
    // The game manager can be gone already when everything is torn down. Without a current tab
    // Start never ran, so no opening was announced and no closing is due.
    if (!game || !currentMainTab) return;
    // The tracker is a member of this window, so a listener must not keep the pointer beyond the
    // event.
    game->persistentEventSystem.Dispatch(OnBestiaryPanelClosedEvent{{}, &CurrentActivityTracker});
    game->saveManager->SaveGameState(); // what was looked at is no longer new
}

void BestiaryPopup::SelectMainTab(size_t tabIndex) {
    if (currentMainTab) currentMainTab->CloseTab();
    // An index past the end falls back to the first tab: with 5 tabs, 5 gives 0. There has to be
    // at least one tab.
    currentMainTab = allMainTabs[tabIndex < allMainTabs.size() ? tabIndex : 0];
    currentMainTab->OpenTab();
    // Comes after OpenTab, which may mark things as seen, as the perks tab does; the other way
    // round the button would keep a stale icon.
    RefreshMainTabButtons();
    bestiaryAdventureExtraInfoPanel->GetObject().SetActive(false);
    Log("Opened Tab: " + std::string(currentMainTab->GetType().name));
}

void BestiaryPopup::RefreshMainTabButtons() {
    // Goes by the tabs, so there must be at least as many buttons as tabs.
    for (size_t i = 0; i < allMainTabs.size(); i++)
        allMainTabButtons[i]->Setup(allMainTabs[i]->HasToShowNotificationIcon(), allMainTabs[i] == currentMainTab);
}

void BestiaryPopup::OnOpenNPCExtraInfo(const OnBestiaryOpenNPCExtraInfoRequestEvent& event) {
    bestiaryAdventureExtraInfoPanel->Open(event.ZoneGroupName, event.NPCID, event.ZoneDefinition);
    // Refreshed after the page is open, so that anything marked as seen on opening counts already.
    RefreshMainTabButtons();
    Log("Opened Extra NPC Info: " + event.NPCID);
}

void BestiaryPopup::OnReturnNPCExtraInfo() {
    RefreshMainTabButtons();
    bestiaryAdventureExtraInfoPanel->GetObject().SetActive(false);
}

void BestiaryPopup::OnOpenItemExtraInfo(const OnBestiaryOpenItemExtraInfoRequestEvent& event) {
    RefreshMainTabButtons();
    // The page of a card takes the place of a foe's page. Coming back from the card does not open
    // the foe's page again.
    bestiaryAdventureExtraInfoPanel->GetObject().SetActive(false);
    bestiaryItemExtraInfoPanel->Open(event.ItemScriptable);
    Log("Opened Extra Item Info: " + event.ItemScriptable->Name);
}

void BestiaryPopup::OnReturnItemExtraInfo() {
    RefreshMainTabButtons();
    bestiaryItemExtraInfoPanel->GetObject().SetActive(false);
}

// The window has nothing to show or hide here; it only brings the icons and the log up to date.
void BestiaryPopup::OnOpenedAnyClassTab(const OnBestiaryOpenedAnyClassTabEvent& event) {
    RefreshMainTabButtons();
    Log("Opened Class Info: " + std::string(NameOf(event.ClassScriptable->Class)));
}
