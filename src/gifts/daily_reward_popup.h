// The seven daily gifts, each on its raft. Today's is collected here, or the dialog says how long it takes until the
// next one.
#pragma once

#include "app/base_pop_up.h"

class Button;
class GiftView;
class Label;
class LocalizeSmartText;
struct DailyReward;
struct GiftableItemDefinition;

class DailyRewardSlotUI : public Component {
public:
    REFLECTED_TYPE(DailyRewardSlotUI)

    void Bind(const DailyReward& reward, int day, int today); // counted from 0
    void CallToday();                                         // it can be collected now
    void SetClaimedState();

private:
    Ref<GiftView> reward;
    Ref<CanvasGroup> picture;
    Ref<Object> claimedGO, highlight, todayTxt;
    Ref<Label> amountText, ribbonTitleTxt, day7DescriptionTxt; // the last two only where something is told
    Ref<LocalizeSmartText> dayTxt;
};

class DailyRewardPopup : public BasePopUp {
public:
    REFLECTED_TYPE(DailyRewardPopup)

protected:
    void Start() override;

private:
    Task<> CheckPopupState();
    Task<> Collect();
    static void PlayResourceParticles(const GiftableItemDefinition& gift, const RectTransform& origin);

    std::vector<Ref<DailyRewardSlotUI>> dailyRewards; // by day
    Ref<Button> collectButton, closeButton;
    Ref<Object> normalView, normalMessage, errorMessage, noConnectionView, loadingImage, timeContainer;
    Ref<LocalizeSmartText> timeTxt;
};
