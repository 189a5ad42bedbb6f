// The panel of the Long Clock: the champions who may climb it, and those who have.
#pragma once

#include "city/activity_trackers.h"
#include "city/city_feature_panel.h"
#include "core/game_events.h"
#include "engine/text/texts.h"

class Button;
class ChampionView;
class HallOfFameUI;
class Image;
class Label;
class LocalizeSmartText;
struct TowerState;

class EndlessTowerUI
    : public VisitedFeatureUI<OnEndlessTowerPanelOpenedEvent, OnEndlessTowerPanelClosedEvent, TowerActivityTracker> {
public:
    REFLECTED_TYPE(EndlessTowerUI)

    Event<> OnBeginTowerClickedHandler; // the champion on show wants to climb

protected:
    void Awake() override;
    void Start() override;

private:
    void Log(std::string activity) { CurrentActivityTracker.ActivityLog.push_back(std::move(activity)); }

    void OpenTowerView();
    void OpenHallOfFameView();
    void OpenView(bool isHallOfFame);

    TowerState* CurrentSelectedTowerState() const; // none without champions
    void RefreshChampion();
    void UpdateDifficulty(const TowerState& towerState);
    void PreviewNextChampion();
    void PreviewPrevChampion();
    void Browse(int step);

    void OnDeleteRequest();
    Task<> DeleteCurrentChampion();
    void OnBeginTower();

    Ref<Button> towerToggleView, hallOfFameToggleView;
    Ref<Object> towerView, championsAvailableContainer, noChampionsAvailableContainer;
    Ref<HallOfFameUI> hallOfFameUI;

    Ref<ChampionView> champion;
    Ref<Button> beginTowerButton, deleteChampionButton, nextChampionButton, prevChampionButton;
    Ref<Label> championNumberLabel;
    Ref<Object> climb, notBegun; // how far it has come, or that it waits
    Ref<LocalizeSmartText> floorLabel, resetsLabel;
    Ref<Label> difficultyLabel;
    Ref<Image> difficultyIcon;
    std::vector<LocalizedText> difficultyNames; // from the easiest on
};
