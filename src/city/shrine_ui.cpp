/*
 * Shows either the hero drawn for the next run or the one whose run is under way, and turns clicks
 * into the matching step. Awake asks once which case holds and attaches only the buttons of that
 * case; RefreshCurrentSummonUI asks again to decide which item grids to fill. Rerolling and the
 * choice of hero go through the city's shrine, while a class change is only announced as an event.
 * The ways into or out of a run disable their buttons first, then hand the hero or player state
 * on.
 */
#include "city/shrine_ui.h"

#include "app/question_popup.h"
#include "app/scene_transition_manager.h"
#include "battle/view/energy_count_view.h"
#include "city/change_class_button.h"
#include "city/city_manager.h"
#include "city/pet_shrine_ui.h"
#include "city/shrine.h"
#include "city/shrine_starting_perk_info.h"
#include "core/account.h"
#include "core/asset_data_manager.h"
#include "core/player_state.h"
#include "core/save_manager.h"
#include "core/seed_manager.h"
#include "engine/ui/button.h"
#include "items/inventory.h"
#include "items/inventory_tabs.h"
#include "items/item_data.h"
#include "perks/powerups/perk.h"
#include "run/run.h"
#include "services/game_analytics_manager.h"

REFLECTION_TYPE(ShrineUI, CityFeatureUI, newHero, changeClassButton, inventory, reRollButton, zoneSelectionButton,
                runInProgress, runItems, startNewGameButton, continueGameButton, deravEnergies, perkInfo, petUI,
                sideColumn)

void ShrineUI::Awake() {
    CityFeatureUI::Awake();
    bool goesOn = CityManager::IsRunInProgress();
    newHero->SetActive(!goesOn);
    runInProgress->SetActive(goesOn);
    inventory->GetObject().Parent()->SetActive(!goesOn);
    runItems->mainInventory->GetObject().Parent()->SetActive(goesOn);
    // The backpack's frame is hidden in both cases, so a run in progress is shown by its main
    // inventory.
    runItems->backpackInventory->GetObject().Parent()->SetActive(false);
    if (goesOn) {
        continueGameButton->OnClick.Add(this, &ShrineUI::ContinueRun);
        startNewGameButton->OnClick.Add(this, &ShrineUI::AskForNewRun);
    } else {
        changeClassButton->OnClassSelected.Add(this, &ShrineUI::OnClassSelected);
        reRollButton->OnClick.Add(this, &ShrineUI::ReRoll);
        zoneSelectionButton->OnClick.Add(this, &ShrineUI::GoToZoneSelection);
    }
}

// Sends the panel and its pet part to the listeners on the city bus, once Awake has attached the
// buttons.
void ShrineUI::Start() { CityBus().Dispatch(OnShrineFeatureInitializedEvent{{}, this, petUI.Get()}); }

// ---- The hero on show

void ShrineUI::UpdateClassButton(const ClassScriptable& playerClass) {
    if (changeClassButton->IsActive()) changeClassButton->UpdateState(playerClass);
}

void ShrineUI::OnClassSelected(PlayerClass playerClass) {
    // Nothing changes here yet: whoever listens has to switch the class and then refresh this
    // panel.
    OnChangeClassRequest.Raise(playerClass);
    Log("Changed Class");
}

void ShrineUI::RefreshCurrentSummonUI(const PlayerStateData& hero) {
    // The same upgrade that lets GiveStartingPerk hand out a perk also reveals the energy deck.
    bool knowsEnergies = Account().TownHallUpgrades.isShrineUpgraded();
    deravEnergies->GetObject().SetActive(knowsEnergies);
    if (knowsEnergies) deravEnergies->Setup(hero.currentStats.EnergyDeckStored, hero.Class);

    auto& perks = AssetDataManager::Instance()->AllPerksByID();
    // Takes the first perk that is known and not hidden: with ids 7 and 12, where 7 is hidden, 12
    // is shown. Ids missing from the asset data are passed over, which is why at() below finds its
    // entry.
    auto perk = std::ranges::find_if(hero.CurrentPerks, [&](int id) { // a level's health is one, too
        auto found = perks.find(id);
        return found != perks.end() && !found->second->Hidden;
    });
    bool hasPerk = perk != hero.CurrentPerks.end();
    perkInfo->GetObject().SetActive(hasPerk);
    if (hasPerk) perkInfo->Setup(*perks.at(*perk));
    sideColumn->SetActive(knowsEnergies || hasPerk);

    if (CityManager::IsRunInProgress()) {
        // The grids get a copy of the state, not the run itself. It is kept in a member so that it
        // outlives this call, and each refresh replaces it.
        run = PlayerState::CopyOf(hero);
        runItems->ShowItems(*run);
        for (auto* grid : runItems->Grids()) grid->SetItemsEnergyType(hero.Class);
        return;
    }
    // Between runs the items are put together afresh from the hero's saved lists, along with a
    // copy of the stats.
    auto items = ItemData::CreateInstance(PlayerState::inventorySize, hero.Inventory,
                                          ItemData::ToShared(hero.itemPersistantData), hero.ItemPriorityOrder);
    inventory->Setup(*items, nullptr, std::make_shared<const CharacterStats>(hero.currentStats), true);
    inventory->SetItemsEnergyType(hero.Class);
}

void ShrineUI::ReRoll() {
    auto& shrine = CityManager::Instance()->Shrine();
    // Sent before the reroll, while the hero on show is still the current one.
    PersistentBus().Dispatch(
        OnPlayerReRolledEvent{{}, "Re-Roll Devor Inventory Class: " + shrine.CurrentHero()->Class});
    shrine.ReRollDerav();
    StartTask(RestReRollButton());
    Log("Rerolled Inventory");
}

Task<> ShrineUI::RestReRollButton() {
    // Hiding the button for 0.3 seconds keeps a burst of clicks from rerolling several times in a
    // row.
    reRollButton->GetObject().SetActive(false);
    co_await Seconds(0.3f);
    reRollButton->GetObject().SetActive(true);
}

// ---- Into a run

void ShrineUI::GoToZoneSelection() {
    // Disabled at once, so that a second click cannot start the run twice while the scene changes.
    zoneSelectionButton->SetInteractable(false);
    auto hero = CityManager::Instance()->CurrentSummon();
    SeedManager::Instance()->StartNewRun(hero->GameSeed);
    Log("Went to Zone Selection");
    FeaturePanel().Leave();
    // The hero has to be handed to the game and the run before the change of scene is asked for.
    Game().CurrentSummon = hero;
    Run::Choose(hero);
    Game().sceneTrantitionManager->ChangeScene(Scene::Overworld);
}

void ShrineUI::ContinueRun() {
    // Both buttons go, since a run that is being continued must not be deleted by a late click,
    // nor the other way round.
    continueGameButton->SetInteractable(false);
    startNewGameButton->SetInteractable(false);
    Log("Continued run");
    FeaturePanel().Leave();
    CityBus().Dispatch(OnGameStartClickedEvent{{}, Game().CurrentPlayerState()});
    GameAnalyticsManager::GameStarted("run");
}

void ShrineUI::AskForNewRun() { StartTask(StartAnew()); }

Task<> ShrineUI::StartAnew() {
    // Waits for the player's answer without blocking the game; a refusal leaves the run and both
    // buttons as they were.
    bool sure = co_await Ask("ConfirmNewGamePopup");
    if (sure) DeleteRun();
}

void ShrineUI::DeleteRun() {
    continueGameButton->SetInteractable(false);
    startNewGameButton->SetInteractable(false);
    Log("Deleted current run");
    // The run is given up while its player state can still be fetched, and only then does the game
    // go back to the city.
    Run::GiveUp(Game().CurrentPlayerState(), "Run deleted by User");
    Game().GoToCity();
    CityBus().Dispatch(OnRunRestarted());
    GameAnalyticsManager::GameStarted("run");
}
