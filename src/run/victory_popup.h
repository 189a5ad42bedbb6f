// What a won battle has brought: an item, experience that fills the bar, gold that flies to its counter.
#pragma once

#include "app/base_pop_up.h"
#include "app/particle_ui_manager.h"
#include "battle/flow/victory_popup_data.h"
#include "engine/motion/tween.h"

class Button;
class Label;
class LocalizeSmartText;
class Player;
class PlayerState;
class ProgressBar;

class VictoryPopup : public BasePopUp {
public:
    REFLECTED_TYPE(VictoryPopup)

    Event<> OnExperienceBarFull;

    void Setup(Player& player, const VictoryPopupData& data);
    void UpdateViewExp(int newExp, int newTotalExp, int newLevel); // after the level-up
    void Close() override;

private:
    void ShowItemView();
    void ShowExpView();
    void ShowGoldView();
    void ShowHero(const PlayerState& state);
    void OnTransitionIn(BasePopUp* popup);
    void OnCoinReached(RectTransform* target);
    void OnExpReached(RectTransform* target);
    float TotalGoldEarned() const { return victoryPopupData.earnedGold + victoryPopupData.extraEarnedGold; }

    Ref<Object> itemContainer, noItemContainer;
    Ref<Label> itemName, goldLabel, expLabel;
    int maxCoinsVFXCount = 20;
    Ref<LocalizeSmartText> levelLabel;
    Ref<ProgressBar> expBar;
    Ref<Button> continueButton;
    Ref<Object> deravPosition; // of the hero's figure

    TemplateRef coinsEffect, expEffect;
    Ref<Object> coinImageTransform, currentCoinsImageTransform; // from the coins won to the hero's own
    Ref<Object> expImageTransform, expBarTransform;
    Ref<Label> currentGoldLabel;
    AnimationCurve particleArc{Ease::InOutSine};
    ParticleUICancellationToken coinsParticlesStopToken, expParticlesStopToken;

    VictoryPopupData victoryPopupData;
    float shownGold = 0;
    Tween tweenGold;
    int particlesToSpawn = 0, reachedParticles = 0;
    bool experienceArrived = false;
};
