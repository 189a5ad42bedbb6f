// The end of a run: how it went, who played it, and what comes home. A share on top of that is paid here.
#pragma once

#include "app/base_pop_up.h"
#include "core/run_dialogs.h"
#include "engine/definition.h"
#include "engine/draw/texture.h"
#include "engine/text/texts.h"

class Button;
class Label;
class LayoutElement;
class LocalizeSmartText;
class Modifier;
class ResourceCostItem;
class ResourceDefinition;

class TallyScreenPopup : public BasePopUp, public ITallyDialog {
public:
    REFLECTED_TYPE(TallyScreenPopup)

    void Setup(const PlayerState& state, float coinsReward, bool win) override;
    float CoinsRewarded() const override { return coinsRewarded; }

private:
    void ShowResources();
    void GiveExtraRewards();
    void ShowExtraRewards();
    void SetupTowerRun(const PlayerState& state, bool hasWon);
    Task<> ModifiersRewardAnimation(float coinModifierRewards, bool hasWon);
    void SetupDailyRun(const PlayerState& state, bool hasWon);
    void KeepTime(const PlayerState& state, bool hasWon);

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
    float extraRewardPercentage = 0.25f;

    struct Collected {
        Shared<ResourceDefinition> resource;
        Ref<ResourceCostItem> row;
        float amount, extra = 0;
    };
    float coinsRewarded = 0, extraCoins = 0;
    std::vector<Collected> resourcesCollected;
    std::vector<Shared<Modifier>> curses;
};
