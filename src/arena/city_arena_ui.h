// The panel of the Soup Bowl: who goes in, and what becomes of a run that is in progress.
#pragma once

#include "city/activity_trackers.h"
#include "city/city_feature_panel.h"
#include "core/common_types.h"
#include "core/game_events.h"
#include "engine/definition.h"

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
    void StartPractice();
    void ContinueRun();
    void OnResetRunClick();
    Task<> GiveUp();
    void Log(std::string line) { CurrentActivityTracker.ActivityLog.push_back(std::move(line)); }

    static inline PlayerClass chosen = PlayerClass::WARRIOR;

    Ref<Object> normalView, continueView;
    Ref<ChangeClassButton> classButton;
    Ref<Button> classSkill, practiceButton, continueButton, resetButton;
    Ref<Label> MaxHPLabel, EnergyDrawLabel, SkillNameLabel;
    Ref<PlayerViewLoader> figure;
};
