/*
 * Presents the reward of a battle and animates it from the values before the gain to those after
 * it. Setup fills the views from a kept copy of the data; once the popup has opened,
 * OnTransitionIn sends out particles, and their arrival moves the gold counter and the experience
 * bar. When the experience suffices for a level-up, the continue button stays locked until
 * UpdateViewExp is called with the new values. Close cancels the flights.
 */
#include "run/victory_popup.h"

#include "app/audio_system.h"
#include "app/localize_smart_text.h"
#include "battle/combatants/player.h"
#include "battle/view/battle_character_view.h"
#include "core/current_run.h"
#include "cosmetics/character_skin_variation.h"
#include "engine/numbers.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "items/item.h"
#include "items/item_scriptable.h"
#include "items/item_view.h"
#include "run/progress_bar.h"
#include "services/crash_report_context.h"

REFLECTION_TYPE(VictoryPopup, BasePopUp, itemContainer, itemName, noItemContainer, goldLabel, expLabel,
                maxCoinsVFXCount, levelLabel, expBar, continueButton, deravPosition, coinsEffect, expEffect,
                coinImageTransform, currentCoinsImageTransform, expImageTransform, expBarTransform, currentGoldLabel,
                particleArc)

void VictoryPopup::Setup(Player& player, const VictoryPopupData& data) {
    // Has to come first: the Show methods read this copy, and so do the particle callbacks long
    // after Setup has returned.
    victoryPopupData = data;
    expBar->OnComplete.Add(this, [this] { OnExperienceBarFull.Raise(); });
    ShowItemView();
    ShowExpView();
    ShowGoldView();
    ShowHero(*player.playerState);
    if (player.View) player.View->StopCelebrating(); // he would jump out above this
    continueButton->OnClick.Add(this, &VictoryPopup::Close);
    OnOpened.Add(this, &VictoryPopup::OnTransitionIn);
    CrashReportContext::TrackActionEncounterEnded(data.rewardItem ? data.rewardItem->Name : "No Reward");
}

void VictoryPopup::ShowItemView() {
    auto& item = victoryPopupData.rewardItem;
    noItemContainer->SetActive(!item);
    itemContainer->SetActive(item != nullptr);
    if (!item) return;
    LocalizedLabel::Show(*itemName, {"Items", item->Name});
    // The card is made from a clone, apart from the reward item itself.
    auto* card = Item::MakeAlone(item->Clone(), StatsOf(Hero()), itemContainer.Get(), false);
    card->GetView()->HideName(); // its name stands above, also where a wide card leaves room
    float room = itemContainer->GetRect()->Size().y - card->Size().y * card->GetTransform().LocalScale().y;
    auto* name = itemName->GetObject().GetRect();
    // Moves the name by half the height the card leaves free: a container of 300 with a card of
    // 200 at scale 1.2 leaves 60, so y drops by 30. The shift starts from the current position, so
    // a second call would add to it.
    name->SetAnchoredPosition(name->AnchoredPosition() - vec2(0, room / 2));
}

void VictoryPopup::ShowExpView() {
    auto& data = victoryPopupData;
    expLabel->text = "+" + NumberText(data.earnedExp);
    levelLabel->Setup(data.prevLevel);
    expBar->Setup(float(data.currentExp), float(data.totalExpToLevelUp));
    // A level-up keeps the dialog open until its choice is made.
    continueButton->SetInteractable(data.currentExp + data.earnedExp < data.totalExpToLevelUp);
}

void VictoryPopup::ShowGoldView() {
    auto& data = victoryPopupData;
    // One coin flies for each whole piece of gold up to the limit: with a limit of 20, 7 gold
    // sends 7 coins and 50 gold sends 20.
    particlesToSpawn = int(std::min(data.earnedGold, float(maxCoinsVFXCount)));
    goldLabel->text = NumberText(data.earnedGold);
    if (data.extraEarnedGold > 0) goldLabel->text += "<color=Bonus>+" + NumberText(data.extraEarnedGold) + "</color>";
    // The counter starts at the old gold, and each arriving coin continues from the number shown
    // at that moment.
    shownGold = data.prevGold;
    currentGoldLabel->text = NumberText(data.prevGold);
}

void VictoryPopup::ShowHero(const PlayerState& state) {
    auto* place = victoryPopupData.rewardItem ? deravPosition.Get() : noItemContainer.Get();
    if (place) CharacterSkinVariation::CreateHero(state.playerClass, state.PlayerDeravSkinSelection, place, "win");
}

void VictoryPopup::OnTransitionIn(BasePopUp*) {
    auto* flights = Game().particleUIManager.Get();
    if (!flights) return;
    // Both handlers hear of each arrival, so each has to check the target before it reacts.
    flights->ParticleReached.Add(this, &VictoryPopup::OnCoinReached);
    flights->ParticleReached.Add(this, &VictoryPopup::OnExpReached);
    constexpr float arcHeight = 100;
    if (particlesToSpawn > 0)
        flights->PlayParticle(coinsEffect, *coinImageTransform->GetRect(), *currentCoinsImageTransform->GetRect(),
                              particleArc, arcHeight, particlesToSpawn, &coinsParticlesStopToken);
    if (int count = std::min(victoryPopupData.earnedExp, ParticleUIManager::MAX_PARTICLES); count > 0)
        flights->PlayParticle(expEffect, *expImageTransform->GetRect(), *expBarTransform->GetRect(), particleArc,
                              arcHeight, count, &expParticlesStopToken);
}

void VictoryPopup::OnCoinReached(RectTransform* target) {
    if (target != currentCoinsImageTransform->GetRect()) return;
    // Coins can arrive faster than the 0.1 seconds of a tween. Without this, two tweens would
    // write different numbers to the same label.
    tweenGold.Kill();
    reachedParticles++;
    // Worked out from the total each time instead of adding up rounded steps, so no error piles
    // up: with 50 gold and 20 coins, the fourth arrival shows 10 gained and the last one all 50.
    int gained = Round(double(TotalGoldEarned()) * reachedParticles / particlesToSpawn);
    tweenGold = Tween::Value(this, shownGold, victoryPopupData.prevGold + float(gained), 0.1f, [this](float gold) {
        shownGold = gold;
        currentGoldLabel->text = NumberText(Round(gold));
    });
    AudioSystem::TriggerEvent("OnCoinReached");
}

void VictoryPopup::OnExpReached(RectTransform* target) {
    // The first particle brings the whole experience and the later ones are ignored. The target is
    // checked first, so an arriving coin does not set the flag.
    if (target != expBarTransform->GetRect() || std::exchange(experienceArrived, true)) return;
    expBar->Add(float(victoryPopupData.earnedExp));
    AudioSystem::TriggerEvent("OnProgressLevel");
}

void VictoryPopup::UpdateViewExp(int newExp, int newTotalExp, int newLevel) {
    expBar->Setup(float(newExp), float(newTotalExp));
    levelLabel->Setup(newLevel);
    // Lifts the lock that ShowExpView has set for a level-up.
    continueButton->SetInteractable(true);
}

void VictoryPopup::Close() {
    coinsParticlesStopToken.CancelParticle();
    expParticlesStopToken.CancelParticle();
    BasePopUp::Close();
    // Keeps the button from being pressed again once closing has begun.
    continueButton->SetInteractable(false);
}
