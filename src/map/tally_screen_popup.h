// The end of a run: how it went, who played it, and what comes home. A share on top of that is paid here.
#pragma once

#include "app/base_pop_up.h"
#include "core/run_dialogs.h"
#include "engine/text/texts.h"

class Button;
class Label;
class LayoutElement;
class LocalizeSmartText;
class ResourceCostItem;
class ResourceDefinition;

class TallyScreenPopup : public BasePopUp, public ITallyDialog {
public:
    REFLECTED_TYPE(TallyScreenPopup)

    void Setup(const PlayerState& state, float coinsReward, bool win) override;
    float CoinsRewarded() const override { return coinsRewarded; }

private:
    void ShowHero(const PlayerState& state);
    void ShowResources();
    void GiveExtraRewards();
    void SetupCustomRun(const PlayerState& state, bool hasWon); // keeps the shortest run of its seed

    Ref<Button> continueButton;
    TemplateRef resourceCostItemTemplate;
    Ref<Object> rewardsContainer, resourcesSplitter;
    Ref<LayoutElement> resourcesContainerLayout, goldContainerLayout;
    Ref<Label> classLabel, zoneLabel, coinsLabel, titleLabel;
    Ref<LocalizeSmartText> levelLabel;
    LocalizedText congratsTitle, defeatTitle;
    Ref<Object> defeatView, winView;
    Ref<Object> deravPosition; // of the hero's figure
    Ref<Object> normalView, customRunView, customRunNewRecordContainer;
    Ref<Label> customBestTimeLabel, customTimeLabel;
    LocalizedText bestTimeLocalizedString, runTimeLocalizedString;
    float extraRewardPercentage = 0.25f;

    float coinsRewarded = 0;
    std::vector<std::pair<std::shared_ptr<const ResourceDefinition>, Ref<ResourceCostItem>>> resourcesCollected;
};
