#include "perks/dialogs/level_up_popup_v2.h"

#include "app/audio_system.h"
#include "app/localize_smart_text.h"
#include "app/popups_overlays_handler.h"
#include "battle/energy/energy_manager.h"
#include "battle/view/energy_count_view.h"
#include "classes/class_scriptable.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "core/quest_events.h"
#include "core/random_extensions.h"
#include "core/seed_manager.h"
#include "core/weighted_list.h"
#include "cosmetics/character_skin_variation.h"
#include "engine/motion/tween.h"
#include "engine/numbers.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/toggle.h"
#include "perks/dialogs/level_up_energy.h"
#include "perks/explained_icon.h"
#include "perks/powerups/perk.h"
#include "perks/powerups/perk_view.h"
#include "perks/powerups/power_up.h"
#include "perks/weighting/perk_offer.h"
#include "services/crash_report_context.h"

REFLECTION_TYPE(LevelUpPopupV2, BasePopUp, levelLabel, hpLabel, extraHpLabel, extraEnergyLabel, energyDrawLabel,
                hpFillBar, extraHpImage, extraEnergyImage, LevelUpStatsCanvasGroup, LevelUpEnergiesCanvasGroup,
                LevelUpPerksCanvasGroup, NoMorePerksCanvasGroup, buttonsContainerCanvasGroup, continueButton,
                backButton, rerollButton, continueText, takeText, levelUpEnergySelectionToggleGroup,
                levelUpPerkSelectionToggleGroup, levelUpEnergyPrefab, perkPrefab, towerPerkIconPrefab, energyCount,
                levelEnergyPickUpContainer, perkParent, currentPerksContainer, noCurrentPerks, heroPlace)

namespace {

void TriggerLater(Component* owner, std::string sound, float delay) {
    Tween::Wait(owner, delay).OnComplete(owner, [sound = std::move(sound)] { AudioSystem::TriggerEvent(sound); });
}

// Comes in large, and floats from then on.
void AnimateItem(Component& item, float delay) {
    constexpr float height = 25;
    Tween::Fade(item, 1, 0.3f).From(0).Delay(delay);
    Tween::Scale(item, 1, 0.2f).From(3).Ease(Ease::OutBack).Delay(delay);
    Tween::MoveLocal(item, {0, height}, 5).Relative().Ease(Ease::InOutSine).Loops(Endless, Loop::YoYo);
}

// One after the other, from their places in the layout.
template <class T> void AnimateRow(const Ref<Object>& row, const std::vector<Ref<T>>& items, std::string_view sound) {
    auto& layout = *row->Get<LayoutGroup>();
    layout.SetEnabled(false);
    layout.SetEnabled(true); // they may have floated away from there
    LayoutGroup::Rebuild(*row);
    float delay = 0;
    for (auto& item : items) {
        delay += 0.2f;
        Tween::KillAll(item);
        AnimateItem(*item, delay);
    }
    if (!items.empty()) TriggerLater(items[0].Get(), std::string(sound), 0.1f); // one for the whole row
}

// What the class's perks of this level add up to, and the picture of the first that has any of it.
void ShowBonus(const std::vector<Shared<Perk>>& perks, int StatPowerUp::* field, Label& label, Image& image) {
    int sum = 0;
    for (auto& perk : perks)
        for (auto& powerUp : perk->allPowerUps)
            if (auto* stats = dynamic_cast<const StatPowerUp*>(powerUp.get()); stats && stats->*field > 0) {
                if (sum == 0) image.sprite = perk->Icon, image.color = perk->IconColor;
                sum += stats->*field;
            }
    label.text = "+" + NumberText(sum);
    for (Component* part : {static_cast<Component*>(&label), static_cast<Component*>(&image)}) {
        part->GetObject().SetActive(sum > 0);
        if (sum > 0) AnimateItem(*part, 0.4f);
    }
}

} // namespace

// ---- The offer

void LevelUpPopupV2::Setup(PlayerState& run, const HeroRecord& data, const Perks& allPosiblePerks) {
    state = &run;
    stateData = data;
    AllPosiblePerks = allPosiblePerks;
    auto definition = run.currentClassData();
    if (auto& levels = definition->StatsPerLevel; !levels.empty())
        perksOnLevelUp = levels[size_t(std::clamp(Level() - 2, 0, int(levels.size()) - 1))].perksToAdd;

    perkOptions = run.PendingLevelUpPerkOptions.empty() ? LevelUpPerkOptions(EligiblePerks(), PerkCount())
                                                        : RestoredPerkOptions();
    OfferEnergies();
    OnLevelPopupOptionPopulated.Raise(perkOptions, energyOptions);
    AllShownPerkOptions = EligiblePerks();
    CrashReportContext::TrackActionLevelUp(perkOptions);

    ShowStats();
    ShowPerkOptions();
    SelectLevelUpEnergies();
    energyCount->Setup(data->currentStats.EnergyDeckStored, run.playerClass);
    continueButton->OnClick.Add(this, &LevelUpPopupV2::ContinueButtonCallback);
    backButton->OnClick.Add(this, &LevelUpPopupV2::BackButtonCallback);
    rerollButton->OnClick.Add(this, &LevelUpPopupV2::RerollPerks);
    if (auto* overlays = PopupsOverlaysHandler::Instance()) overlays->ShowUserBackpackOverlay(run);
    LiveScene::Tell(OnPlayerLevelUp());
    AudioSystem::TriggerEvent("OnLevelUp");
    AnimateArrival();
    GoToPage(Stats);
}

// Of several that are still to be chosen for, the lowest comes first: each has gifts and chances of its own.
int LevelUpPopupV2::Level() const {
    return state->baseStats.Level - std::max(state->PendingLevelUpSelectionCount - 1, 0);
}

size_t LevelUpPopupV2::PerkCount() const { return Game().CurrentGameState()->TownHallUpgrades.isPerkUpgrade() ? 3 : 2; }

LevelUpPopupV2::Perks LevelUpPopupV2::EligiblePerks() const {
    auto perks = PerkOffer::NotOwned(*state, AllPosiblePerks);
    std::erase_if(perks, [&](auto& perk) { return state->baseStats.Level < perk->MinimunLevel; });
    return perks;
}

// Each level has chances of its own: what happened at others changes nothing about its offer.
LevelUpPopupV2::Perks LevelUpPopupV2::LevelUpPerkOptions(Perks candidates, size_t takeCount) const {
    auto& levels = SeedManager::Instance()->LevelUpSeededSystem; // none in the arena
    auto& random = levels ? levels->GetRandomForLevel(Level()) : SeedManager::RunStream();
    return PerkOffer::Draw(*state, std::move(candidates), takeCount, random);
}

LevelUpPopupV2::Perks LevelUpPopupV2::RestoredPerkOptions() const {
    auto eligible = EligiblePerks();
    Perks restored;
    for (int id : state->PendingLevelUpPerkOptions) {
        auto perk = std::find_if(eligible.begin(), eligible.end(), [&](auto& each) { return each->ID == id; });
        if (perk != eligible.end()) restored.push_back(*perk);
    }
    // Those that can't be offered any more are replaced.
    auto others = eligible;
    std::erase_if(others, [&](auto& perk) { return PerkOffer::Holds(restored, perk->ID); });
    for (auto& perk : LevelUpPerkOptions(others, state->PendingLevelUpPerkOptions.size() - restored.size()))
        restored.push_back(perk);
    return restored;
}

// What was offered stays, or closing the game would be a way to better energies.
void LevelUpPopupV2::OfferEnergies() {
    energyOptions.clear();
    for (int type : state->PendingLevelUpEnergyOptions) energyOptions.push_back(EnergyType(type));
    if (!energyOptions.empty()) return;
    LevelUpEnergyOptions(); // seeds count on these draws
    state->HasRerolledEnergiesOnLevelUp = true;
    energyOptions = LevelUpEnergyOptions();
}

// A colour comes twice only after all the others.
std::vector<EnergyType> LevelUpPopupV2::LevelUpEnergyOptions() const {
    auto all = state->currentClassData()->LevelUpEnergyWeights;
    std::erase_if(all, [](auto& entry) { return entry.weight <= 0; });
    auto left = all;
    std::vector<EnergyType> options;
    for (int count = state->HasRerolledEnergiesOnLevelUp ? 3 : 2; count > 0; count--) {
        if (left.empty()) left = all;
        std::vector<float> weights;
        for (auto& entry : left) weights.push_back(entry.weight);
        auto drawn = left.begin() + GetRandomRouletteWheelSelection(weights, &SeedManager::RunStream());
        options.push_back(drawn->energyType);
        left.erase(drawn);
    }
    std::sort(options.begin(), options.end());
    return options;
}

void LevelUpPopupV2::RerollPerks() {
    std::vector<std::string> shownNames;
    for (auto& perk : perkOptions) shownNames.push_back(perk->name);
    Game().persistentEventSystem.Dispatch(
        OnPlayerReRolledEvent{.Context = "Re-rolled Level UP Perks: " + ToSaveText(shownNames)});
    state->HasReRolledPerksOnLevelUp = true;
    OnPerksUpdated.Raise();
    auto candidates = EligiblePerks();
    std::erase_if(candidates, [&](auto& perk) { return PerkOffer::Holds(perkOptions, perk->ID); });
    for (auto& perk : perkOptions)
        if (candidates.size() < PerkCount()) candidates.push_back(perk);
    perkOptions = LevelUpPerkOptions(candidates, std::min(perkOptions.size(), PerkCount()));
    HasTheUserRerolledPerks = true;
    OnLevelPopupOptionPopulated.Raise(perkOptions, energyOptions);
    for (auto& perk : candidates)
        if (!PerkOffer::Holds(perkOptions, perk->ID)) AllShownPerkOptions.push_back(perk);

    ShowPerkOptions();
    currentPage = None;
    GoToPage(PerkChoice);
}

void LevelUpPopupV2::OnConfirmedLevelUpButtonTappedHandler() {
    if (IsClosing()) return;
    AudioSystem::TriggerButtonSFX();
    state->baseStats.AddPerk(perksOnLevelUp);
    auto perk = selectedPerk ? selectedPerk->Perk : nullptr;
    if (perk) {
        state->baseStats.AddPerk(perk);
        CrashReportContext::TrackActionPerkAdded(perk.get(), "Level Up");
    }
    state->AddEnergyToDeckState(selectedEnergy->EnergyScriptable->EnergyType, true);
    CrashReportContext::TrackActionConfirmLevelUp(perk.get(), HasTheUserRerolledPerks, AllShownPerkOptions);
    Close();
    OnLevelUpConfirmed.Raise();
}

void LevelUpPopupV2::Close() {
    if (auto* overlays = PopupsOverlaysHandler::Instance()) overlays->HideUserBackpackOverlay();
    BasePopUp::Close();
}

// ---- What is shown

void LevelUpPopupV2::ShowStats() {
    auto& stats = state->baseStats;
    levelLabel->Setup(Level());
    energyDrawLabel->text = NumberText(stats.EnergyDraw());
    hpLabel->text =
        state->HasUnknownModifier() ? "?\?/?\?" : NumberText(stats.CurrentHP) + "/" + NumberText(stats.MaxHP());
    hpFillBar->fillAmount = stats.CurrentHP / stats.MaxHP();
    ShowBonus(perksOnLevelUp, &StatPowerUp::ExtraFlatHP, *extraHpLabel, *extraHpImage);
    ShowBonus(perksOnLevelUp, &StatPowerUp::ExtraEnergies, *extraEnergyLabel, *extraEnergyImage);
    for (auto& perk : stats.allCurrentPerks) {
        if (perk->Hidden) continue;
        noCurrentPerks->SetActive(false);
        towerPerkIconPrefab.Instantiate(currentPerksContainer.Get())->Get<TowerPerkIcon>()->Setup(perk);
    }
    ShowHero();
}

void LevelUpPopupV2::ShowHero() {
    constexpr int iconsInRow = 7; // more rows need the hero's place
    if (currentPerksContainer->ChildCount() > iconsInRow) return;
    CharacterSkinVariation::CreateHero(state->playerClass, state->PlayerDeravSkinSelection, heroPlace.Get(), "win");
}

void LevelUpPopupV2::ShowPerkOptions() {
    for (auto& view : perkViews) view->GetObject().Destroy();
    perkViews.clear();
    selectedPerk = nullptr;
    levelUpPerkSelectionToggleGroup->allowAllOff = true;
    for (auto& perk : perkOptions) {
        auto* view = perkPrefab.Instantiate(perkParent.Get())->Get<PerkView>();
        view->Setup(perk, levelUpPerkSelectionToggleGroup.Get());
        view->OnPerkSelectedHandler.Add(this, &LevelUpPopupV2::OnPerkSelected);
        perkViews.push_back(view);
        QuestEvents::Instance()->OnPerkAcknowledged.Raise(perk->ID, Calendar::Now());
    }
}

void LevelUpPopupV2::SelectLevelUpEnergies() {
    for (auto type : energyOptions) {
        auto* option = levelUpEnergyPrefab.Instantiate(levelEnergyPickUpContainer.Get())->Get<LevelUpEnergy>();
        option->Setup(EnergyManager::Instance().GetEnergy(type, state->playerClass), *levelUpEnergySelectionToggleGroup,
                      false);
        option->OnEnergySelectedHandler.Add(this, &LevelUpPopupV2::OnEnergySelected);
        allLevelUpEnergyInstances.push_back(option);
    }
}

// The dialog itself comes with its animator.
void LevelUpPopupV2::AnimateArrival() {
    TriggerLater(this, "OnLevelLabelShown", 0.8f);
    Tween::Scale(levelLabel, 1, 0.8f).From(4).Ease(Ease::OutBounce).Delay(1);
    Tween::Fade(levelLabel, 1, 0.5f).From(0).Delay(1);
    Tween::ShakeRotation(levelLabel, {1, 1, 1}, 1).Delay(1.8f);
}

void LevelUpPopupV2::GoToPage(Page page) {
    if (page == Stats && perksOnLevelUp.empty()) page = Energies; // nothing to tell there
    if (page == currentPage) return;
    currentPage = page;
    if (page == Stats) ShowGroup(LevelUpStatsCanvasGroup);
    if (page == Energies) {
        ShowGroup(LevelUpEnergiesCanvasGroup);
        AnimateRow(levelEnergyPickUpContainer, allLevelUpEnergyInstances, "OnLevelUpEnergySound");
    }
    if (page == PerkChoice) {
        ShowGroup(perkViews.empty() ? NoMorePerksCanvasGroup : LevelUpPerksCanvasGroup);
        AnimateRow(perkParent, perkViews, "OnLevelUpPerkSound");
    }
    ShowButtons();
}

void LevelUpPopupV2::ShowGroup(const Ref<::CanvasGroup>& shown) {
    for (auto& group :
         {LevelUpStatsCanvasGroup, LevelUpEnergiesCanvasGroup, LevelUpPerksCanvasGroup, NoMorePerksCanvasGroup}) {
        group->interactable = group->blocksRaycasts = group == shown;
        Tween::KillAll(group);
        if (group == shown) Tween::Fade(group, 1, 0.3f).From(0).Delay(0.2f);
        else Tween::Fade(group, 0, 0.15f);
    }
}

void LevelUpPopupV2::ShowButtons() {
    bool choosesPerk = currentPage == PerkChoice && !perkViews.empty();
    backButton->GetObject().SetActive(currentPage != Stats);
    rerollButton->GetObject().SetActive(choosesPerk && !state->HasReRolledPerksOnLevelUp &&
                                        perkOptions.size() >= PerkCount());
    LocalizedLabel::Show(*continueButton->GetObject().GetInChildren<Label>(true),
                         choosesPerk ? takeText : continueText);
    buttonAnimation = true;
    RefreshButtons();
    Tween::KillAll(buttonsContainerCanvasGroup);
    Tween::Fade(buttonsContainerCanvasGroup, 1, 0.1f)
        .From(0)
        .Delay(1)
        .OnComplete(this, &LevelUpPopupV2::OnButtonsShown);
}

void LevelUpPopupV2::OnButtonsShown() {
    buttonAnimation = false;
    RefreshButtons();
}

void LevelUpPopupV2::RefreshButtons() {
    backButton->SetInteractable(!buttonAnimation);
    rerollButton->SetInteractable(!buttonAnimation);
    continueButton->SetInteractable(!buttonAnimation && IsChoiceMade());
}

// A level's gifts are given once: nobody shall lose one by a hasty tap.
bool LevelUpPopupV2::IsChoiceMade() const {
    if (currentPage == Energies) return bool(selectedEnergy);
    return currentPage == Stats || selectedPerk || perkViews.empty();
}

void LevelUpPopupV2::SetPerksInteractable(bool interactable) {
    for (auto& view : perkViews) view->SetInteractable(interactable);
    rerollButton->SetInteractable(interactable);
}

// ---- What the player does

void LevelUpPopupV2::ContinueButtonCallback() {
    if (currentPage == PerkChoice) return OnConfirmedLevelUpButtonTappedHandler();
    AudioSystem::TriggerButtonSFX();
    GoToPage(Page(currentPage + 1));
}

void LevelUpPopupV2::BackButtonCallback() {
    AudioSystem::TriggerButtonSFX();
    GoToPage(Page(currentPage - 1));
}

void LevelUpPopupV2::OnPerkSelected(PerkView* view) {
    selectedPerk = view;
    AudioSystem::TriggerButtonSFX();
    RefreshButtons();
    LiveScene::Tell(OnPlayerChoosePerkLevelUpEvent());
}

void LevelUpPopupV2::OnEnergySelected(LevelUpEnergy* option) {
    selectedEnergy = option;
    energyCount->UpdateView(stateData->currentStats.EnergyDeckStored, option->EnergyScriptable->EnergyType);
    AudioSystem::TriggerButtonSFX();
    RefreshButtons();
    LiveScene::Tell(OnPlayerChooseEnergyLevelUpEvent());
}
