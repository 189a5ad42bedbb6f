/*
 * Shows a settled RunResult at the end of a run; it pays nothing itself. Setup keeps a copy, fills
 * the parts common to all runs, then switches between the normal, climb and daily views. A climb
 * with curses ends in a coroutine that counts the coins up while the curses appear one by one, and
 * other runs get their coins at once. ShowWays has to come before ShowClimb, since both may write
 * to the same label about a lost run.
 */
#include "run/tally_screen_popup.h"

#include "app/localize_smart_text.h"
#include "app/popup_manager.h"
#include "city/resource_cost_item.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "classes/class_scriptable.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "core/resources_manager.h"
#include "cosmetics/character_skin_variation.h"
#include "engine/date.h"
#include "engine/input.h"
#include "engine/motion/tween.h"
#include "engine/numbers.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "modes/daily_run_manager.h"
#include "modes/daily_run_reward.h"
#include "perks/modifiers/modifier_views.h"
#include "zones/zone_definition.h"

REFLECTION_TYPE(TallyScreenPopup, BasePopUp, continueButton, resourceCostItemTemplate, rewardsContainer,
                resourcesContainerLayout, goldContainerLayout, classLabel, zoneLabel, coinsLabel, titleLabel,
                levelLabel, congratsTitle, defeatTitle, defeatView, winView, deravPosition, restPosition, normalView,
                towerView, noModsView, modRewardsContainer, modViewTemplate, timesView, newRecordContainer,
                bestTimeLabel, timeLabel, bestTimeLocalizedString, runTimeLocalizedString, dailyRunView,
                dailyRunRewardsContainer, dailyRunRewardTemplate, dailyRunLabel, dailyRunWonInfo, dailyRunLostInfo,
                dailyRunNoRewards, coinsIcon, waysLabel, waysText, gainViews, lostLabel, forNothingText, lostAgainText,
                lostForNothingText)

// On a line of its own, below what it is added to.
static std::string BonusText(float amount) {
    // Zero gives an empty text, so callers can append the result without asking first.
    return amount > 0 ? "\n<color=Bonus>+" + NumberText(amount) + "</color>" : "";
}

void TallyScreenPopup::Setup(const PlayerState& state, const RunResult& runResult) {
    // The copy is needed beyond this call: the animation of the curses goes on reading it over
    // many frames.
    result = runResult;
    LocalizedLabel::Show(*titleLabel, result.won ? congratsTitle : defeatTitle);
    winView->SetActive(result.won);
    defeatView->SetActive(!result.won);
    CharacterSkinVariation::CreateHero(state.playerClass, state.PlayerDeravSkinSelection,
                                       (result.won ? deravPosition : restPosition).Get(),
                                       result.won ? "win" : "stunned");

    if (auto heroClass = state.currentClassData()) LocalizedLabel::Show(*classLabel, heroClass->localizedClassName);
    levelLabel->Setup(state.baseStats.Level);
    if (auto zone = Game().CurrentZoneDefinition()) LocalizedLabel::Show(*zoneLabel, zone->zoneTitle);
    ShowResources();
    ShowWays();
    continueButton->OnClick.Add(this, &TallyScreenPopup::Close);

    auto kind = state.Rules().kind;
    bool isClimb = kind == RunKind::Tower, isDaily = kind == RunKind::Daily;
    normalView->SetActive(!isClimb && !isDaily);
    towerView->SetActive(isClimb);
    dailyRunView->SetActive(isDaily);
    ShowTimes(isDaily || kind == RunKind::Custom);
    if (isDaily) ShowDailyRewards();
    if (isClimb) ShowClimb();
    else ShowCoins();
}

void TallyScreenPopup::ShowCoins() { coinsLabel->text = NumberText(result.coins) + BonusText(result.extraCoins); }

void TallyScreenPopup::ShowResources() {
    auto& gathered = result.gathered;
    for (auto& each : gathered) {
        auto* row = resourceCostItemTemplate.Instantiate<ResourceCostItem>(rewardsContainer.Get());
        row->Setup(*each.resource, each.amount);
        row->AppendText(BonusText(each.extra));
    }
    resourcesContainerLayout->GetObject().SetActive(!gathered.empty());
    // The two shares add up to 1: from two kinds of resources on, their side takes 0.6 and the
    // gold 0.4; otherwise both take half.
    float share = gathered.size() > 1 ? 0.6f : 0.5f;
    resourcesContainerLayout->flexibleSize.x = share;
    goldContainerLayout->flexibleSize.x = 1 - share;
}

void TallyScreenPopup::ShowWays() {
    for (auto& view : gainViews) view->SetActive(!result.paysNothing);
    // When nothing is paid, the label for the opened ways gives the reason instead, and the early
    // return keeps the list of ways from replacing it.
    if (result.paysNothing) {
        LocalizedLabel::Show(*lostLabel, lostForNothingText);
        return LocalizedLabel::Show(*waysLabel, result.wasLostBefore ? lostAgainText : forNothingText);
    }
    if (result.coins <= 0) LocalizedLabel::Show(*lostLabel, lostForNothingText);
    std::string names;
    // The comma goes before each name but the first, so two ways read as "A, B".
    for (auto& way : result.ways) names += (names.empty() ? "" : ", ") + way->Title.Text();
    waysLabel->GetObject().SetActive(!names.empty());
    LocalizedLabel::Show(*waysLabel, waysText.With({names}));
}

// ---- A climb: every curse that was carried is worth something

void TallyScreenPopup::ShowClimb() {
    // Replaces what ShowWays may have written there for a run without coins.
    if (!result.won) LocalizedLabel::Show(*lostLabel, {"Popups", "tally_lost_climb"});
    auto& curses = result.curses;
    noModsView->SetActive(curses.empty());
    modRewardsContainer->SetActive(!curses.empty());
    // Without curses there is nothing to count up, so the coins appear as for other runs.
    if (curses.empty()) return ShowCoins();
    constexpr size_t fitBelowPicture = 8;
    // Eight rows still fit; from the ninth on, the parent of winView is hidden to make room,
    // whether the climb was won or lost.
    if (curses.size() > fitBelowPicture) winView->Parent()->SetActive(false);
    StartTask(ModifiersRewardAnimation());
}

// Time to watch. A touch ends it, and the player has seen enough.
static Task<> Watch(float seconds, bool& seenEnough) {
    double end = Clock::time + double(seconds);
    co_await Until([&] {
        auto isOver = [](auto& touch) { return touch.phase == Touch::Phase::Ended; };
        if (std::ranges::any_of(Input::Touches(), isOver)) seenEnough = true;
        return seenEnough || Clock::time >= end;
    });
}

Task<> TallyScreenPopup::ModifiersRewardAnimation() {
    constexpr float timeOfACurse = 0.6f;
    float withoutCurses = result.coins;
    // Settle has already added the curses to the coins. Taking them off again gives the number to
    // start from: 130 coins with a curse worth 30 start at 100.
    for (auto& curse : result.curses) withoutCurses -= curse.gold;
    // Blocks the controls while the coins are counted, when a touch is meant to skip the
    // animation.
    CanvasGroup->interactable = false;
    coinsLabel->text = NumberText(withoutCurses);
    bool seenEnough = false;
    // What has been reached is shown in front of this, and lets fingers at it again when it goes.
    auto* popups = PopupManager::Instance();
    co_await Until([&] { return popups->CurrentActivePopup() == this; });
    CanvasGroup->interactable = false;
    co_await Watch(1, seenEnough);
    Tween::Scale(coinsLabel, 1.2f, 0.1f);
    // The count lasts as long as all rows together: three curses take 1.8 seconds.
    auto count = Tween::Value(coinsLabel, withoutCurses, result.coins, float(result.curses.size()) * timeOfACurse,
                              [this](float coins) { coinsLabel->text = NumberText(Round(coins)); })
                     .OnComplete(this, [this] { Tween::Scale(coinsLabel, 1, 0.1f); });
    for (auto& [curse, gold] : result.curses) {
        auto* row = modViewTemplate.Instantiate(modRewardsContainer.Get());
        row->Need<TallyScreenModifierView>().Setup(curse, gold, result.won);
        // Goes on instead of leaving the loop: after a skip the remaining rows still have to be
        // created, only without their entrance and the wait.
        if (seenEnough) continue;
        Tween::Scale(row, 1, 0.3f).From(5).Ease(Ease::OutExpo);
        co_await Watch(timeOfACurse, seenEnough);
    }
    // After a skip the count may still be running, and it would write over the final text that
    // ShowCoins sets next.
    count.Complete();
    ShowCoins();
    CanvasGroup->interactable = true;
}

// ---- Runs by a seed

void TallyScreenPopup::ShowTimes(bool isTimed) {
    // A lost run has no time of its own to show, so the view appears for it only if there is a
    // best time.
    timesView->SetActive(isTimed && (result.won || result.bestTime));
    newRecordContainer->SetActive(result.isRecord);
    if (!isTimed) return;
    auto show = [](Label& label, const LocalizedText& text, TimeSpan time) {
        LocalizedLabel::Show(label, text.With({TimeSpanText(time, "hh:mm:ss")}));
    };
    timeLabel->GetObject().SetActive(result.won);
    show(*timeLabel, runTimeLocalizedString, result.time);
    bestTimeLabel->GetObject().SetActive(result.bestTime.has_value());
    // The fallback only gives the call a valid value: without a best time, the label has just been
    // hidden.
    show(*bestTimeLabel, bestTimeLocalizedString, result.bestTime.value_or(result.time));
    if (result.isRecord) Tween::Scale(newRecordContainer, 1.1f, 1).Loops(Endless, Loop::YoYo);
}

void TallyScreenPopup::ShowDailyRewards() {
    bool pays = !result.wasWonBefore;
    // wasWonBefore speaks of the time before this run, so a first win still shows its rewards, and
    // a lost run shows what a first win would bring.
    LocalizedLabel::Show(*dailyRunLabel, !pays ? dailyRunNoRewards : result.won ? dailyRunWonInfo : dailyRunLostInfo);
    dailyRunRewardsContainer->SetActive(pays);
    if (!pays) return;
    auto show = [&](const SpriteRef& icon, const LocalizedText& name, float quantity) {
        auto* row = dailyRunRewardTemplate.Instantiate(dailyRunRewardsContainer.Get());
        row->Need<DailyRunReward>().Setup(icon, name, quantity, result.won);
    };
    auto& manager = *DailyRunManager::Instance();
    for (auto& [resource, quantity] : manager.completionResourcesRewards)
        show(resource->image, resource->resourceName, quantity);
    // Gold is no entry in the resource list, so it gets a row of its own, and none when the reward
    // is below 1.
    if (manager.completionGoldReward >= 1) show(coinsIcon, {"Popups", "gold"}, float(manager.completionGoldReward));
}
