// The end of a run: how it went, who played it, and what has come home.
#pragma once

#include "app/base_pop_up.h"
#include "engine/definition.h"
#include "engine/draw/texture.h"
#include "engine/text/texts.h"
#include "run/run_result.h"

class Button;
class Label;
class LayoutElement;
class LocalizeSmartText;
class PlayerState;

class TallyScreenPopup : public BasePopUp {
public:
    REFLECTED_TYPE(TallyScreenPopup)

    void Setup(const PlayerState& state, const RunResult& result);

private:
    void ShowCoins();
    void ShowResources();
    void ShowWays();
    void ShowClimb();
    Task<> ModifiersRewardAnimation();
    void ShowTimes(bool isTimed);
    void ShowDailyRewards();

    Ref<Button> continueButton;
    TemplateRef resourceCostItemTemplate;
    Ref<Object> rewardsContainer;
    Ref<LayoutElement> resourcesContainerLayout, goldContainerLayout;
    Ref<Label> classLabel, zoneLabel, coinsLabel, titleLabel;
    Ref<LocalizeSmartText> levelLabel;
    LocalizedText congratsTitle, defeatTitle;
    Ref<Object> defeatView, winView;
    Ref<Object> deravPosition, restPosition; // of the hero who has won, or has dripped home
    Ref<Object> normalView;
    Ref<Object> towerView, noModsView, modRewardsContainer; // of a climb
    TemplateRef modViewTemplate;
    Ref<Object> timesView, newRecordContainer; // of a run of a known seed
    Ref<Label> bestTimeLabel, timeLabel;
    LocalizedText bestTimeLocalizedString, runTimeLocalizedString;
    Ref<Object> dailyRunView, dailyRunRewardsContainer; // of the run of the day: what its first win brings
    TemplateRef dailyRunRewardTemplate;
    Ref<Label> dailyRunLabel;
    LocalizedText dailyRunWonInfo, dailyRunLostInfo, dailyRunNoRewards;
    SpriteRef coinsIcon;
    Ref<Label> waysLabel; // that the won land has opened
    LocalizedText waysText;
    std::vector<Ref<Object>> gainViews; // a lesson learned again has nothing to show there
    Ref<Label> lostLabel;               // how he came home
    LocalizedText forNothingText, lostAgainText, lostForNothingText;

    RunResult result;
};
