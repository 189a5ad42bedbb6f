/*
 * Shows one seeded run and lets the player start, continue or delete it. Setup keeps the hero that
 * would set out, and RefreshView asks CustomRunManager whether a run with its seed is under way;
 * the answer decides between the two groups of views and whether the record or the new hero is
 * shown. Continuing and deleting look the record up again rather than rely on what was drawn, as a
 * run can end while the window is open.
 */
#include "modes/custom_run_popup.h"

#include "app/question_popup.h"
#include "city/shrine_starting_perk_info.h"
#include "classes/class_scriptable.h"
#include "core/asset_data_manager.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "cosmetics/player_view_loader.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "items/inventory.h"
#include "items/inventory_tabs.h"
#include "items/item_data.h"
#include "map/progress_map_bar.h"
#include "modes/custom_run_manager.h"
#include "run/run.h"
#include "zones/zone_manager.h"

REFLECTION_TYPE(CustomRunPopup, BasePopUp, seedLabel, classLabel, zoneLabel, bestTimeLabel, deravView, zoneIcon,
                noRunViews, hasRunViews, lostBeforeView, noRunInventory, shrineStartingPerkInfo, hasRunItems,
                hasRunProgressBar, startRunButton, continueButton, deleteRunButton)

void CustomRunPopup::Start() {
    startRunButton->OnClick.Add(this, &CustomRunPopup::StartRun);
    continueButton->OnClick.Add(this, &CustomRunPopup::ContinueRun);
    // Wrapped in a task because GiveUp waits for the player's answer.
    deleteRunButton->OnClick.Add(this, [this] { StartTask(GiveUp()); });
}

void CustomRunPopup::Setup(HeroRecord hero) {
    newHero = std::move(hero);
    RefreshView();
}

void CustomRunPopup::RefreshView() {
    auto inProgress = CustomRunManager::RunInProgress(*newHero);
    for (auto& view : noRunViews) view->SetActive(!inProgress);
    for (auto& view : hasRunViews) view->SetActive(bool(inProgress));
    lostBeforeView->SetActive(!inProgress && CustomRunManager::PaysOnlyWins(*newHero));

    // From here on class, zone, look and best time come from the run under way if there is one,
    // else from newHero.
    auto& shown = inProgress ? *inProgress : *newHero;
    auto zone = ZoneManager::Instance()->GetZoneByName(shown.zoneLevel);
    // The seed label may be left out of a layout; the other labels are taken for granted.
    if (seedLabel) LocalizedLabel::Show(*seedLabel, {"Popups", "ranking_seed", {shown.GameSeed}});
    LocalizedLabel::Show(*classLabel, Game().GetDeravClass(shown.Class)->localizedClassName);
    LocalizedLabel::Show(*zoneLabel, zone->zoneTitle);
    deravView->LoadView(shown.Class, shown.playerDeravSkinSelection);
    zoneIcon->sprite = zone->zoneView;

    auto best = CustomRunManager::BestTime(shown);
    // Switches the label's parent, so whatever sits beside the time goes with it.
    bestTimeLabel->GetObject().Parent()->SetActive(best && !inProgress);
    if (best) LocalizedLabel::Show(*bestTimeLabel, {"Popups", "tally_best", {TimeSpanText(*best, "hh:mm:ss")}});
    if (inProgress) ShowRun(inProgress);
    else ShowNewHero();
}

void CustomRunPopup::ShowNewHero() {
    auto items = ItemData::CreateInstance(PlayerState::inventorySize, newHero->Inventory,
                                          ItemData::ToShared(newHero->itemPersistantData), newHero->ItemPriorityOrder);
    noRunInventory->Setup(*items, nullptr, std::make_shared<const CharacterStats>(newHero->currentStats), true);
    noRunInventory->SetItemsEnergyType(newHero->Class);
    // Needs at least one perk in the list; CreateDeravData puts the starting perk there.
    shrineStartingPerkInfo->Setup(*AssetDataManager::Instance()->AllPerksByID().at(newHero->CurrentPerks.at(0)));
}

void CustomRunPopup::ShowRun(const HeroRecord& record) {
    run = PlayerState::CopyOf(*record);
    hasRunItems->ShowItems(*run);
    for (auto* grid : hasRunItems->Grids()) grid->SetItemsEnergyType(record->Class);
    hasRunProgressBar->Setup(ZoneManager::Instance()->GetZoneByName(record->zoneLevel), record);
}

void CustomRunPopup::StartRun() {
    Close();
    CustomRunManager::StartRun(newHero);
}

void CustomRunPopup::ContinueRun() {
    auto inProgress = CustomRunManager::RunInProgress(*newHero);
    if (!inProgress) return RefreshView(); // it has ended meanwhile
    Close();
    Run::Continue(inProgress);
}

Task<> CustomRunPopup::GiveUp() {
    bool sure = co_await Ask("ConfirmDeleteRunGamePopup");
    if (!sure) co_return;
    // Looked up after the wait, since the run may have ended while the question stood open. With
    // none left, the view is still refreshed and OnGivenUp still raised.
    if (auto inProgress = CustomRunManager::RunInProgress(*newHero)) Run::GiveUp(inProgress, "Run deleted by User");
    RefreshView();
    OnGivenUp.Raise();
}
