// The panel of the Soup Bowl: who goes in, for practice or for points, what becomes of a run that is in progress, and
// the way to the league.
#pragma once

#include "city/activity_trackers.h"
#include "city/city_feature_panel.h"
#include "core/common_types.h"
#include "core/game_events.h"
#include "engine/definition.h"

class ArenaPlayerInfo;
class Button;
class ChangeClassButton;
class ClassScriptable;
class Label;
class PlayerViewLoader;

class CityArenaUI : public VisitedFeatureUI<OnArenaPanelOpenedEvent, OnArenaPanelClosedEvent, ArenaActivityTracker> {
public:
    REFLECTED_TYPE(CityArenaUI)

protected:
    void Awake() override;
    void OnPanelOpenedHandler() override;

private:
    const ClassScriptable& CurrentClass() const; // of the run in progress, else the chosen one
    void UpdateView();
    void OnChangeClass(PlayerClass playerClass);
    void OpenSkillClassInfo();
    void OpenStylist();
    void OpenLeaderboard();
    void OpenTierInfoPopup();
    void StartPractice();
    void StartRun(bool ranked);
    void ContinueRun();
    Task<> StartRanked();
    Task<bool> AskForName();
    Task<> ChangeName();
    Task<> GiveUp();
    void ActiveButtons(bool active);
    void ShowSearch(bool searching); // for opponents: nothing else can be done meanwhile
    void ShowLeagueIsSilent(const Button& where);

    void OnLeagueReset();
    void CheckPromotion(); // shows another bowl, once

    void Log(std::string line) { CurrentActivityTracker.ActivityLog.push_back(std::move(line)); }

    Ref<Object> normalView, continueView;
    Ref<ChangeClassButton> classButton;
    Ref<Button> classSkill, customizeButton, leaderboardButton, tierInfoButton, changeNameButton, practiceButton,
        rankedButton, continueButton, resetButton;
    Ref<Label> MaxHPLabel, EnergyDrawLabel, SkillNameLabel;
    Ref<Label> rankedLocked; // rises from the button that the league doesn't answer
    Ref<Object> rankedLabel, loadingIcon;
    Ref<ArenaPlayerInfo> playerInfo;
    Ref<PlayerViewLoader> figure;
};
