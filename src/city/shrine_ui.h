// The panel of the Basin: chooses the hero of the next run and leads to the lands, or goes on with the run in
// progress.
#pragma once

#include "city/activity_trackers.h"
#include "city/city_feature_panel.h"
#include "core/game_events.h"

class Button;
class ChangeClassButton;
class ClassScriptable;
class EnergyCountView;
class Inventory;
class InventoryTabs;
class PlayerState;
class ShrineStartingPerkInfo;

class ShrineUI : public VisitedFeatureUI<OnShrinePanelOpenedEvent, OnShrinePanelClosedEvent, ShrineActivityTracker> {
public:
    REFLECTED_TYPE(ShrineUI)

    Event<PlayerClass> OnChangeClassRequest;

    void UpdateClassButton(const ClassScriptable& playerClass);
    void RefreshCurrentSummonUI(const PlayerStateData& currentSummon);
    void Log(std::string activity) { CurrentActivityTracker.ActivityLogTracker.push_back(std::move(activity)); }

protected:
    void Awake() override;
    void Start() override;

private:
    void OnClassSelected(PlayerClass playerClass);
    void ReRoll();
    Task<> RestReRollButton();
    void GoToZoneSelection();
    void ContinueRun();
    void AskForNewRun();
    Task<> StartAnew();
    void DeleteRun();

    // Between runs
    Ref<Object> newHero; // all of it
    Ref<ChangeClassButton> changeClassButton;
    Ref<Inventory> inventory;
    Ref<Button> reRollButton, zoneSelectionButton;
    // During one
    Ref<Object> runInProgress;
    Ref<InventoryTabs> runItems;
    Ref<Button> startNewGameButton, continueGameButton;
    std::shared_ptr<PlayerState> run; // to be looked at

    Ref<EnergyCountView> deravEnergies;
    Ref<ShrineStartingPerkInfo> perkInfo;
    Ref<PetShrineUI> petUI;
    Ref<Object> sideColumn; // with these three: without it the items stand in the middle
};
