#include "map/tally_screen_popup.h"

#include "app/localize_smart_text.h"
#include "city/resource_cost_item.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "core/player_state.h"
#include "core/resources_manager.h"
#include "engine/motion/animator.h"
#include "engine/numbers.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "map/zone_definition.h"

REFLECTION_TYPE(TallyScreenPopup, BasePopUp, continueButton, resourceCostItemTemplate, rewardsContainer,
                resourcesSplitter, resourcesContainerLayout, goldContainerLayout, classLabel, zoneLabel, coinsLabel,
                titleLabel, levelLabel, congratsTitle, defeatTitle, defeatView, winView, deravPosition,
                extraRewardPercentage)

static std::string BonusText(int amount) { return "<color=#57B55B>+" + NumberText(amount) + "</color>"; }

void TallyScreenPopup::Setup(const PlayerState& state, float coinsReward, bool win) {
    coinsRewarded = coinsReward;
    LocalizedLabel::Show(*titleLabel, win ? congratsTitle : defeatTitle);
    winView->SetActive(win);
    defeatView->SetActive(!win);
    if (win) ShowHero(state.playerClass);

    LocalizedLabel::Show(
        *classLabel, LocalizationManager::GetLocalizedString(state.playerClass + "_name", LocalizationTable::Classes));
    levelLabel->Setup(state.baseStats.Level);
    if (auto zone = GameManager::Instance()->CurrentZoneDefinition()) LocalizedLabel::Show(*zoneLabel, zone->zoneTitle);
    coinsLabel->text = NumberText(coinsRewarded);
    ShowResources();
    if (!state.isChampion) GiveExtraRewards();
    continueButton->OnClick.Add(this, &TallyScreenPopup::Close);
}

void TallyScreenPopup::ShowHero(const std::string& heroClass) {
    auto* hero = Object::Instantiate("DeravViews/CharactersBattleViews/" + heroClass, deravPosition.Get());
    if (auto* dancer = hero ? hero->GetInChildren<Animator>(true) : nullptr) dancer->SetTrigger("win");
}

void TallyScreenPopup::ShowResources() {
    for (auto& [name, resource] : GameManager::Instance()->resourcesManager->ResourcesMap) {
        float amount = resource->PlayerStateAmount();
        if (!resource->showInTally || amount <= 0) continue;
        auto* row = resourceCostItemTemplate.Instantiate(rewardsContainer.Get())->Get<ResourceCostItem>();
        row->Setup(*resource, amount);
        resourcesCollected.emplace_back(resource, row);
    }
    resourcesContainerLayout->GetObject().SetActive(!resourcesCollected.empty());
    resourcesSplitter->SetActive(!resourcesCollected.empty());
    float share = resourcesCollected.size() > 1 ? 0.6f : 0.5f;
    resourcesContainerLayout->flexibleSize.x = share;
    goldContainerLayout->flexibleSize.x = 1 - share;
}

void TallyScreenPopup::GiveExtraRewards() {
    auto& account = *GameManager::Instance()->CurrentGameState();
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
