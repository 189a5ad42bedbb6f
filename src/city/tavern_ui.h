// The tavern's panel: the quests that count, and those that are to be paid.
#pragma once

#include "city/activity_trackers.h"
#include "city/city_feature_panel.h"
#include "core/game_events.h"

class QuestDefinition;
class QuestUI;

// Ties the behaviour of VisitedFeatureUI to the tavern's own open and close events and its
// activity tracker, and adds the rows of quests. Start and a newly activated quest both go through
// RefreshView.
class TavernUI : public VisitedFeatureUI<OnTavernPanelOpenedEvent, OnTavernPanelClosedEvent, TavernActivityTracker> {
public:
    REFLECTED_TYPE(TavernUI)

protected:
    void Awake() override;
    void Start() override { RefreshView(); }
    void OnPanelOpenedHandler() override;
    void OnPanelCloseHandler(bool forced) override;

private:
    void RefreshView();
    Task<> ShowQuests();
    void ScrollToNews();
    // Which quest it was does not matter here: the view is refreshed as a whole.
    void OnQuestActivated(const QuestDefinition&) { RefreshView(); }
    void OnQuestProgress(const QuestDefinition& quest);
    void OnQuestClaimedHandler(const QuestDefinition& quest);
    QuestUI* Find(const QuestDefinition& quest) const;

    Ref<Object> questsParent, noQuestLabel;
    TemplateRef questRow;
    std::vector<Ref<QuestUI>> rows;
    TaskHandle showing;
};
