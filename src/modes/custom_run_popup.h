// Shows a custom (seeded) run: its hero, zone and cards before the start, or its progress when it is under way.
#pragma once

#include "app/base_pop_up.h"
#include "core/player_state_data.h"
#include "engine/task.h"

class Button;
class Image;
class Inventory;
class InventoryTabs;
class Label;
class PlayerState;
class PlayerViewLoader;
class ProgressMapBar;
class ShrineStartingPerkInfo;

class CustomRunPopup : public BasePopUp {
public:
    REFLECTED_TYPE(CustomRunPopup)

    Event<> OnGivenUp;

    void Setup(HeroRecord newHero); // who would set out; names the seed too

protected:
    void Start() override;

private:
    void RefreshView();
    void ShowNewHero();
    void ShowRun(const HeroRecord& run);
    void StartRun();
    void ContinueRun();
    Task<> GiveUp();

    HeroRecord newHero;
    std::shared_ptr<PlayerState> run; // in progress, to be looked at

    Ref<Label> seedLabel, classLabel, zoneLabel, bestTimeLabel;
    Ref<PlayerViewLoader> deravView;
    Ref<Image> zoneIcon;
    std::vector<Ref<Object>> noRunViews, hasRunViews;
    Ref<Object> lostBeforeView;
    Ref<Inventory> noRunInventory;
    Ref<ShrineStartingPerkInfo> shrineStartingPerkInfo;
    Ref<InventoryTabs> hasRunItems;
    Ref<ProgressMapBar> hasRunProgressBar;
    Ref<Button> startRunButton, continueButton, deleteRunButton;
};
