#include "run/tally_screen_popup.h"

#include "app/localize_smart_text.h"
#include "city/resource_cost_item.h"
#include "core/account.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "core/purse.h"
#include "core/resources_manager.h"
#include "cosmetics/character_skin_variation.h"
#include "engine/date.h"
#include "engine/motion/tween.h"
#include "engine/numbers.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "map/zone_definition.h"
#include "modes/daily_run_manager.h"
#include "modes/daily_run_reward.h"
#include "modes/tower_manager.h"
#include "perks/modifiers/modifier_views.h"

REFLECTION_TYPE(TallyScreenPopup, BasePopUp, continueButton, resourceCostItemTemplate, rewardsContainer,
                resourcesContainerLayout, goldContainerLayout, classLabel, zoneLabel, coinsLabel, titleLabel,
                levelLabel, congratsTitle, defeatTitle, defeatView, winView, deravPosition, restPosition, normalView,
                towerView, noModsView, modRewardsContainer, modViewTemplate, timesView, newRecordContainer,
                bestTimeLabel, timeLabel, bestTimeLocalizedString, runTimeLocalizedString, dailyRunView,
                dailyRunRewardsContainer, dailyRunRewardTemplate, dailyRunLabel, dailyRunWonInfo, dailyRunLostInfo,
                dailyRunNoRewards, coinsIcon, extraRewardPercentage)

// On a line of its own, below what it is added to.
static std::string BonusText(float amount) { return "\n<color=Bonus>+" + NumberText(amount) + "</color>"; }

void TallyScreenPopup::Setup(const PlayerState& state, float coinsReward, bool win) {
    coinsRewarded = coinsReward;
    LocalizedLabel::Show(*titleLabel, win ? congratsTitle : defeatTitle);
    winView->SetActive(win);
    defeatView->SetActive(!win);
    CharacterSkinVariation::CreateHero(state.playerClass, state.PlayerDeravSkinSelection,
                                       (win ? deravPosition : restPosition).Get(), win ? "win" : "stunned");

    LocalizedLabel::Show(
        *classLabel, LocalizationManager::GetLocalizedString(state.playerClass + "_name", LocalizationTable::Classes));
    levelLabel->Setup(state.baseStats.Level);
    if (auto zone = Game().CurrentZoneDefinition()) LocalizedLabel::Show(*zoneLabel, zone->zoneTitle);
    coinsLabel->text = NumberText(coinsRewarded);
    ShowResources();
    continueButton->OnClick.Add(this, &TallyScreenPopup::Close);
    normalView->SetActive(!state.isChampion && !state.IsDailyRun);
    towerView->SetActive(state.isChampion);
    timesView->SetActive(false);
    newRecordContainer->SetActive(false);
    if (state.isChampion) return SetupTowerRun(state, win);
    dailyRunView->SetActive(state.IsDailyRun);
    if (state.IsDailyRun) SetupDailyRun(state, win);
    else if (state.IsCustomRun) KeepTime(state, win);
    GiveExtraRewards();
    ShowExtraRewards();
}

void TallyScreenPopup::ShowResources() {
    for (auto& [name, resource] : Game().resourcesManager->ResourcesMap) {
        float amount = resource->PlayerStateAmount();
        if (!resource->showInTally || amount <= 0) continue;
        auto* row = resourceCostItemTemplate.Instantiate(rewardsContainer.Get())->Get<ResourceCostItem>();
        row->Setup(*resource, amount);
        resourcesCollected.push_back({resource, row, amount});
    }
    resourcesContainerLayout->GetObject().SetActive(!resourcesCollected.empty());
    float share = resourcesCollected.size() > 1 ? 0.6f : 0.5f;
    resourcesContainerLayout->flexibleSize.x = share;
    goldContainerLayout->flexibleSize.x = 1 - share;
}

void TallyScreenPopup::GiveExtraRewards() {
    auto& account = Account();
    extraCoins = std::ceil(coinsRewarded * extraRewardPercentage);
    Purse::OfAccount().Earn({.gold = extraCoins});
    for (auto& each : resourcesCollected) {
        each.extra = std::ceil(each.amount * extraRewardPercentage);
        account.resources.Add(*each.resource, each.extra);
    }
}

void TallyScreenPopup::ShowExtraRewards() {
    coinsLabel->text += BonusText(extraCoins);
    for (auto& each : resourcesCollected) each.row->AppendText(BonusText(each.extra));
}

// ---- A climb: every curse that was carried is worth something

void TallyScreenPopup::SetupTowerRun(const PlayerState& state, bool hasWon) {
    Account().LastTowerStateSelectedIndex = 0;
    curses = state.AllModifiers;
    noModsView->SetActive(curses.empty());
    modRewardsContainer->SetActive(!curses.empty());
    if (curses.empty()) return;
    constexpr size_t fitBelowPicture = 8;
    if (curses.size() > fitBelowPicture) winView->Parent()->SetActive(false);
    float worth = 0;
    for (auto& curse : curses) {
        float gold = TowerManager::Instance()->GetModifierGoldReward(*curse);
        worth += hasWon ? gold : float(Round(gold * 0.5f));
    }
    coinsRewarded += worth;
    GiveExtraRewards(); // now, while the account is about to be saved; it is shown when its turn comes
    StartTask(ModifiersRewardAnimation(worth, hasWon));
}

Task<> TallyScreenPopup::ModifiersRewardAnimation(float coinModifierRewards, bool hasWon) {
    constexpr float timeOfACurse = 0.6f;
    CanvasGroup->interactable = false;
    co_await Seconds(1);
    Tween::Scale(coinsLabel, 1.2f, 0.1f);
    Tween::Value(coinsLabel, coinsRewarded - coinModifierRewards, coinsRewarded, float(curses.size()) * timeOfACurse,
                 [this](float coins) { coinsLabel->text = NumberText(Round(coins)); })
        .OnComplete(this, [this] { Tween::Scale(coinsLabel, 1, 0.1f); });
    for (auto& curse : curses) {
        auto* row = modViewTemplate.Instantiate(modRewardsContainer.Get());
        row->Get<TallyScreenModifierView>()->Setup(curse, TowerManager::Instance()->GetModifierGoldReward(*curse),
                                                   hasWon);
        Tween::Scale(row, 1, 0.3f).From(5).Ease(Ease::OutExpo);
        co_await Seconds(timeOfACurse);
    }
    coinsLabel->text = NumberText(coinsRewarded);
    ShowExtraRewards();
    CanvasGroup->interactable = true;
}

// ---- The run of the day: its first win is worth something

void TallyScreenPopup::SetupDailyRun(const PlayerState& state, bool hasWon) {
    auto& account = Account();
    auto& won = account.DailyRunState.BestTimeWonDailyRunStatesBySeed;
    bool isFirst = !won.Find(state.GameSeed);
    KeepTime(state, hasWon);
    auto& manager = *DailyRunManager::Instance();
    if (hasWon) manager.RegisterDailyTimer(state.GameSeed, ParseTimeSpan(won[state.GameSeed].RunData->TotalRunTime));

    LocalizedLabel::Show(*dailyRunLabel, !isFirst ? dailyRunNoRewards : hasWon ? dailyRunWonInfo : dailyRunLostInfo);
    dailyRunRewardsContainer->SetActive(isFirst);
    if (!isFirst) return;
    auto show = [&](const SpriteRef& icon, float quantity) {
        auto* row = dailyRunRewardTemplate.Instantiate(dailyRunRewardsContainer.Get());
        row->Get<DailyRunReward>()->Setup(icon, quantity, hasWon);
    };
    for (auto& [resource, quantity] : manager.completionResourcesRewards) {
        show(resource->image, quantity);
        if (hasWon) account.resources.Add(*resource, quantity);
    }
    if (manager.completionGoldReward < 1) return;
    show(coinsIcon, float(manager.completionGoldReward));
    if (hasWon) Purse::OfAccount().Earn({.gold = float(manager.completionGoldReward)});
}

// ---- Runs of a seed: the shortest one is kept

void TallyScreenPopup::KeepTime(const PlayerState& state, bool hasWon) {
    auto& game = Game();
    auto& account = *game.CurrentGameState();
    auto& records = state.IsDailyRun ? account.DailyRunState.BestTimeWonDailyRunStatesBySeed
                                     : account.CustomRunStates.CompletedRunsStatesBySeed;
    auto show = [](Label& label, const LocalizedText& text, TimeSpan time) {
        LocalizedLabel::Show(label, text.With({TimeSpanText(time, "hh:mm:ss")}));
    };
    auto time = ParseTimeSpan(state.TotalRunTime);
    auto* record = records.Find(state.GameSeed);
    auto best = record && record->RunData ? ParseTimeSpan(record->RunData->TotalRunTime) : TimeSpan::max();
    bool faster = time < best, newRecord = record && faster && hasWon;

    timesView->SetActive(hasWon || record);
    timeLabel->GetObject().SetActive(hasWon);
    show(*timeLabel, runTimeLocalizedString, time);
    bestTimeLabel->GetObject().SetActive(record);
    show(*bestTimeLabel, bestTimeLocalizedString, newRecord ? time : best);
    newRecordContainer->SetActive(newRecord);
    if (newRecord) Tween::Scale(newRecordContainer, 1.1f, 1).Loops(Endless, Loop::YoYo);
    // Of a custom run a lost one counts as well.
    if (faster && (hasWon || state.IsCustomRun)) records[state.GameSeed].RunData = game.CurrentPlayerState();
}
