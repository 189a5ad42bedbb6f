/*
 * Fills the end-of-run popup from the player state and pays the bonus on top of the rewards. Setup
 * drives it all: it shows the result and the resources, adds the custom run's times if there are
 * any, and pays the bonus last. The rows collected by ShowResources are what GiveExtraRewards
 * later walks, so that order has to stay.
 */
#include "map/tally_screen_popup.h"

#include "app/localize_smart_text.h"
#include "city/resource_cost_item.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "core/player_state.h"
#include "core/resources_manager.h"
#include "cosmetics/character_skin_variation.h"
#include "engine/date.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/numbers.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "map/zone_definition.h"

REFLECTION_TYPE(TallyScreenPopup, BasePopUp, continueButton, resourceCostItemTemplate, rewardsContainer,
                resourcesSplitter, resourcesContainerLayout, goldContainerLayout, classLabel, zoneLabel, coinsLabel,
                titleLabel, levelLabel, congratsTitle, defeatTitle, defeatView, winView, deravPosition, normalView,
                customRunView, customRunNewRecordContainer, customBestTimeLabel, customTimeLabel,
                bestTimeLocalizedString, runTimeLocalizedString, extraRewardPercentage)

static std::string BonusText(int amount) { return "<color=#57B55B>+" + NumberText(amount) + "</color>"; }

// Expects one call per popup, because rows and the click listener are added, not replaced.
void TallyScreenPopup::Setup(const PlayerState& state, float coinsReward, bool win) {
    // Stays without the bonus, so CoinsRewarded() reports the plain reward even after
    // GiveExtraRewards.
    coinsRewarded = coinsReward;
    LocalizedLabel::Show(*titleLabel, win ? congratsTitle : defeatTitle);
    winView->SetActive(win);
    defeatView->SetActive(!win);
    if (win) ShowHero(state);

    LocalizedLabel::Show(
        *classLabel, LocalizationManager::GetLocalizedString(state.playerClass + "_name", LocalizationTable::Classes));
    levelLabel->Setup(state.baseStats.Level);
    if (auto zone = GameManager::Instance()->CurrentZoneDefinition()) LocalizedLabel::Show(*zoneLabel, zone->zoneTitle);
    // Must be set before GiveExtraRewards, which appends the bonus to this text.
    coinsLabel->text = NumberText(coinsRewarded);
    ShowResources();
    normalView->SetActive(!state.IsCustomRun);
    customRunView->SetActive(state.IsCustomRun);
    if (state.IsCustomRun) SetupCustomRun(state, win);
    // Champions get no bonus, neither in coins nor in resources.
    if (!state.isChampion) GiveExtraRewards();
    continueButton->OnClick.Add(this, &TallyScreenPopup::Close);
}

void TallyScreenPopup::ShowHero(const PlayerState& state) {
    auto* hero =
        CharacterSkinVariation::CreateHero(state.playerClass, state.PlayerDeravSkinSelection, deravPosition.Get());
    // CreateHero may yield nothing and a figure may have no Animator; either way the dance is
    // skipped.
    if (auto* dancer = hero ? hero->GetInChildren<Animator>(true) : nullptr) dancer->SetTrigger("win");
}

void TallyScreenPopup::ShowResources() {
    for (auto& [name, resource] : GameManager::Instance()->resourcesManager->ResourcesMap) {
        float amount = resource->PlayerStateAmount();
        // What is skipped here gets no bonus either, since only collected resources are paid on.
        if (!resource->showInTally || amount <= 0) continue;
        auto* row = resourceCostItemTemplate.Instantiate(rewardsContainer.Get())->Get<ResourceCostItem>();
        row->Setup(*resource, amount);
        resourcesCollected.emplace_back(resource, row);
    }
    resourcesContainerLayout->GetObject().SetActive(!resourcesCollected.empty());
    resourcesSplitter->SetActive(!resourcesCollected.empty());
    // Two or more resources take 0.6 of the width and leave 0.4 to the gold; otherwise both get
    // half.
    float share = resourcesCollected.size() > 1 ? 0.6f : 0.5f;
    resourcesContainerLayout->flexibleSize.x = share;
    goldContainerLayout->flexibleSize.x = 1 - share;
}

// Adds only the extra share to the account, not the base amounts.
void TallyScreenPopup::GiveExtraRewards() {
    auto& account = *GameManager::Instance()->CurrentGameState();
    // Rounds up, so small amounts still earn something: at 0.25, 10 gives 2.5 and pays 3, and 1
    // pays 1.
    auto extra = [this](float amount) { return int(std::ceil(amount * extraRewardPercentage)); };
    if (int coins = extra(coinsRewarded); coins > 0) {
        account.Gold += float(coins);
        coinsLabel->text += BonusText(coins);
    }
    for (auto& [resource, row] : resourcesCollected) {
        int amount = extra(resource->PlayerStateAmount());
        account.resources.Add(*resource, float(amount));
        row->AppendText(BonusText(amount));
    }
}

void TallyScreenPopup::SetupCustomRun(const PlayerState& state, bool hasWon) {
    auto& game = *GameManager::Instance();
    auto& records = game.CurrentGameState()->CustomRunStates.CompletedRunsStatesBySeed;
    auto show = [](Label& label, const LocalizedText& text, TimeSpan time) {
        LocalizedLabel::Show(label, text.With({TimeSpanText(time, "hh:mm:ss")}));
    };
    auto time = ParseTimeSpan(state.TotalRunTime);
    auto* record = records.Find(state.GameSeed);
    // Without an earlier run the best time is the largest possible, so any real time counts as
    // faster.
    auto best = record && record->RunData ? ParseTimeSpan(record->RunData->TotalRunTime) : TimeSpan::max();
    // A new record needs an earlier entry to beat, a shorter time and a win. With 00:30:00 on
    // record, a win in 00:25:00 qualifies, while the first win on a seed does not.
    bool faster = time < best, newRecord = record && faster && hasWon;

    customTimeLabel->GetObject().SetActive(hasWon);
    show(*customTimeLabel, runTimeLocalizedString, time);
    customBestTimeLabel->GetObject().SetActive(record);
    // On a new record both labels show the time just reached, as the old best no longer holds.
    show(*customBestTimeLabel, bestTimeLocalizedString, newRecord ? time : best);
    customRunNewRecordContainer->SetActive(newRecord);
    if (newRecord) Tween::Scale(customRunNewRecordContainer, 1.1f, 1).Loops(Endless, Loop::YoYo);
    if (faster) records[state.GameSeed].RunData = game.CurrentPlayerState();
}
