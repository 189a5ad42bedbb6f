/*
 * Offers perks and energies after a level up, and gives the hero what was chosen. Setup restores a
 * saved offer or draws one, then shows it; rerolls replace perkOptions or energyOptions and
 * rebuild their cards. Picks are only kept in selectedPerk and selectedEnergy until confirming
 * adds them to the run. Draws start at a fixed place in the level's random stream, and the flags
 * in state that steer them must be set beforehand.
 */
#include "perks/dialogs/level_up_dialog.h"

#include "app/audio_system.h"
#include "app/popups_overlays_handler.h"
#include "battle/energy/energy_manager.h"
#include "battle/view/energy_count_view.h"
#include "classes/class_scriptable.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "core/quest_events.h"
#include "core/random_extensions.h"
#include "core/seed_manager.h"
#include "core/weighted_list.h"
#include "engine/numbers.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/toggle.h"
#include "perks/dialogs/level_up_energy.h"
#include "perks/powerups/perk.h"
#include "perks/powerups/perk_view.h"
#include "perks/weighting/perk_offer.h"
#include "services/crash_report_context.h"

REFLECTION(LevelUpDialog, BasePopUp, hpLabel, hpFillBar, rerollButton, levelUpEnergySelectionToggleGroup,
           levelUpPerkSelectionToggleGroup, levelUpEnergyPrefab, perkPrefab, energyCount, levelEnergyPickUpContainer,
           perkParent)

// ---- The offer

void LevelUpDialog::Setup(PlayerState& run, const HeroRecord& data, const Perks& allPosiblePerks) {
    // Set first: Level(), EligiblePerks() and the draws below read these members.
    state = &run;
    stateData = data;
    AllPosiblePerks = allPosiblePerks;
    auto definition = run.currentClassData();
    // The list begins with level 2: with five entries, level 2 takes index 0, level 6 index 4, and
    // higher levels keep the last.
    if (auto& levels = definition->StatsPerLevel; !levels.empty())
        perksOnLevelUp = levels[size_t(std::clamp(Level() - 2, 0, int(levels.size()) - 1))].perksToAdd;

    perkOptions = run.PendingLevelUpPerkOptions.empty() ? LevelUpPerkOptions(EligiblePerks(), PerkCount())
                                                        : RestoredPerkOptions();
    OfferEnergies();
    OnLevelPopupOptionPopulated.Raise(perkOptions, energyOptions);
    AllShownPerkOptions = EligiblePerks();
    CrashReportContext::TrackActionLevelUp(perkOptions);

    auto& stats = run.baseStats;
    hpLabel->text =
        run.HasUnknownModifier() ? "?\?/?\?" : NumberText(stats.CurrentHP) + "/" + NumberText(stats.MaxHP());
    hpFillBar->fillAmount = stats.CurrentHP / stats.MaxHP();
    ShowPerkOptions();
    SelectLevelUpEnergies();
    energyCount->Setup(data->currentStats.EnergyDeckStored, run.playerClass);
    rerollButton->OnClick.Add(this, &LevelUpDialog::RerollPerks);
    if (auto* overlays = PopupsOverlaysHandler::Instance()) overlays->ShowUserBackpackOverlay(run);
    LiveScene::Tell(OnPlayerLevelUp());
    AudioSystem::TriggerEvent("OnLevelUp");
    Arrive();
}

// Of several that are still to be chosen for, the lowest comes first: each has gifts and chances of its own.
int LevelUpDialog::Level() const {
    // At level 7 with 3 choices pending this is 5, then 6 and 7 as the count falls; a count of 0
    // or 1 gives the present level.
    return state->baseStats.Level - std::max(state->PendingLevelUpSelectionCount - 1, 0);
}

LevelUpDialog::Perks LevelUpDialog::EligiblePerks() const {
    auto perks = PerkOffer::NotOwned(*state, AllPosiblePerks);
    std::erase_if(perks, [&](auto& perk) { return state->baseStats.Level < perk->MinimunLevel; });
    return perks;
}

LevelUpDialog::Perks LevelUpDialog::LevelUpPerkOptions(Perks candidates, size_t takeCount) const {
    // The flag picks the place in the stream: a reroll draws elsewhere than the first offer.
    auto random = Chance(state->HasReRolledPerksOnLevelUp ? OtherPerks : FirstPerks);
    return PerkOffer::Draw(*state, std::move(candidates), takeCount, random);
}

// Each level has chances of its own, and each of its offers a place there: whatever happened before, and however often
// the player has left, it is the same.
SeededRandom LevelUpDialog::Chance(Offer offer) const {
    constexpr int numbersOfAnOffer = 10;
    auto& levels = SeedManager::Instance()->LevelUpSeededSystem;
    auto random = levels ? levels->GetRandomForLevel(Level()) : SeedManager::RunStream();
    // Skips ten numbers for each offer before this one: an offer of value 2 starts at the 21st. A
    // draw that takes more than ten runs on into the next offer's numbers.
    for (int others = int(offer) * numbersOfAnOffer; others > 0; others--) random.Next();
    return random;
}

LevelUpDialog::Perks LevelUpDialog::RestoredPerkOptions() const {
    auto eligible = EligiblePerks();
    Perks restored;
    // Keeps the saved order. An ID that is owned by now is not in eligible and drops out.
    for (int id : state->PendingLevelUpPerkOptions) {
        auto perk = std::find_if(eligible.begin(), eligible.end(), [&](auto& each) { return each->ID == id; });
        if (perk != eligible.end()) restored.push_back(*perk);
    }
    // Those that can't be offered any more are replaced.
    auto others = eligible;
    // Taken out, so that a replacement can't repeat a restored perk.
    std::erase_if(others, [&](auto& perk) { return PerkOffer::Holds(restored, perk->ID); });
    // Each ID restored at most one perk, so the difference can't fall below zero: of three saved
    // and two found, one is drawn.
    for (auto& perk : LevelUpPerkOptions(others, state->PendingLevelUpPerkOptions.size() - restored.size()))
        restored.push_back(perk);
    return restored;
}

// What was offered stays, or closing the game would be a way to better energies.
void LevelUpDialog::OfferEnergies() {
    energyOptions.clear();
    for (int type : state->PendingLevelUpEnergyOptions) energyOptions.push_back(EnergyType(type));
    if (!energyOptions.empty()) return;
    // Set before the draw: with it LevelUpEnergyOptions gives three energies, without it two.
    state->HasRerolledEnergiesOnLevelUp = true;
    energyOptions = LevelUpEnergyOptions(FirstEnergies);
}

// A colour comes twice only after all the others.
std::vector<EnergyType> LevelUpDialog::LevelUpEnergyOptions(Offer offer) const {
    auto random = Chance(offer);
    auto all = state->currentClassData()->LevelUpEnergyWeights;
    // The draw below relies on some entry with a weight above zero remaining.
    std::erase_if(all, [](auto& entry) { return entry.weight <= 0; });
    auto left = all;
    std::vector<EnergyType> options;
    for (int count = state->HasRerolledEnergiesOnLevelUp ? 3 : 2; count > 0; count--) {
        // With two colours and three draws, both come once, then the list is refilled and one
        // repeats.
        if (left.empty()) left = all;
        std::vector<float> weights;
        for (auto& entry : left) weights.push_back(entry.weight);
        // weights is built anew from left each time, so the index drawn fits both.
        auto drawn = left.begin() + GetRandomRouletteWheelSelection(weights, &random);
        options.push_back(drawn->energyType);
        left.erase(drawn);
    }
    // Sorted by type, so the order doesn't tell which was drawn first.
    std::sort(options.begin(), options.end());
    return options;
}

void LevelUpDialog::RedrawEnergies() {
    for (auto& option : allLevelUpEnergyInstances) option->GetObject().Destroy();
    allLevelUpEnergyInstances.clear();
    // Would otherwise point to a destroyed option.
    selectedEnergy = nullptr;
    // A new offer starts with nothing chosen.
    levelUpEnergySelectionToggleGroup->allowAllOff = true;
    energyOptions = LevelUpEnergyOptions(OtherEnergies);
    SelectLevelUpEnergies();
    OnLevelPopupOptionPopulated.Raise(perkOptions, energyOptions);
    ChoiceChanged();
}

void LevelUpDialog::RerollPerks() {
    // Taken now, while perkOptions still holds the old offer.
    std::vector<std::string> shownNames;
    for (auto& perk : perkOptions) shownNames.push_back(perk->name);
    Game().persistentEventSystem.Dispatch(
        OnPlayerReRolledEvent{.Context = "Re-rolled Level UP Perks: " + ToSaveText(shownNames)});
    // Must come before the draw, which reads it.
    state->HasReRolledPerksOnLevelUp = true;
    OnPerksUpdated.Raise();
    // Found before perkOptions is replaced, so the perks just shown can't come straight back.
    auto candidates = RerollCandidates();
    // At most as many as before, even if PerkCount() has grown.
    perkOptions = LevelUpPerkOptions(candidates, std::min(perkOptions.size(), PerkCount()));
    HasTheUserRerolledPerks = true;
    OnLevelPopupOptionPopulated.Raise(perkOptions, energyOptions);
    for (auto& perk : candidates)
        if (!PerkOffer::Holds(perkOptions, perk->ID)) AllShownPerkOptions.push_back(perk);

    ShowPerkOptions();
    OfferChanged();
}

LevelUpDialog::Perks LevelUpDialog::RerollCandidates() const {
    auto candidates = EligiblePerks();
    std::erase_if(candidates, [&](auto& perk) { return PerkOffer::Holds(perkOptions, perk->ID); });
    return candidates;
}

// ---- What is shown

void LevelUpDialog::ShowPerkOptions() {
    for (auto& view : perkViews) view->GetObject().Destroy();
    perkViews.clear();
    // The old views are gone, so the choice goes with them.
    selectedPerk = nullptr;
    levelUpPerkSelectionToggleGroup->allowAllOff = true;
    for (auto& perk : perkOptions) {
        auto* view = perkPrefab.Instantiate<PerkView>(perkParent.Get());
        view->Setup(perk, levelUpPerkSelectionToggleGroup.Get());
        view->OnPerkSelectedHandler.Add(this, &LevelUpDialog::OnPerkSelected);
        perkViews.push_back(view);
        // Reported at each showing, rerolled offers included.
        QuestEvents::Instance()->OnPerkAcknowledged.Raise(perk->ID, Calendar::Now());
    }
}

void LevelUpDialog::SelectLevelUpEnergies() {
    for (auto type : energyOptions) {
        auto* option = levelUpEnergyPrefab.Instantiate<LevelUpEnergy>(levelEnergyPickUpContainer.Get());
        option->Setup(EnergyManager::Instance().GetEnergy(type, state->playerClass), *levelUpEnergySelectionToggleGroup,
                      false);
        option->ShowUses(*state->currentInventory);
        option->OnEnergySelectedHandler.Add(this, &LevelUpDialog::OnEnergySelected);
        allLevelUpEnergyInstances.push_back(option);
    }
}

void LevelUpDialog::SetPerksInteractable(bool interactable) {
    for (auto& view : perkViews) view->SetInteractable(interactable);
    rerollButton->SetInteractable(interactable);
}

// ---- The choice

void LevelUpDialog::OnPerkSelected(PerkView* view) {
    selectedPerk = view;
    ChoiceChanged();
    LiveScene::Tell(OnPlayerChoosePerkLevelUpEvent());
}

void LevelUpDialog::OnEnergySelected(LevelUpEnergy* option) {
    selectedEnergy = option;
    // Shows the pick against the stored deck; the deck itself changes only on confirming.
    energyCount->UpdateView(stateData->currentStats.EnergyDeckStored, option->EnergyScriptable->EnergyType);
    ChoiceChanged();
    LiveScene::Tell(OnPlayerChooseEnergyLevelUpEvent());
}

void LevelUpDialog::OnConfirmedLevelUpButtonTappedHandler() {
    // A second tap while closing would add everything twice.
    if (IsClosing()) return;
    // The level's own perks come whatever was picked.
    state->baseStats.AddPerk(perksOnLevelUp);
    // A perk may be missing here, but an energy must have been chosen, as it is read without a
    // test.
    auto perk = selectedPerk ? selectedPerk->Perk : nullptr;
    if (perk) {
        state->baseStats.AddPerk(perk);
        CrashReportContext::TrackActionPerkAdded(perk.get(), "Level Up");
    }
    state->AddEnergyToDeckState(selectedEnergy->EnergyScriptable->EnergyType, true);
    CrashReportContext::TrackActionConfirmLevelUp(perk.get(), HasTheUserRerolledPerks, AllShownPerkOptions);
    // Closed first: listeners of OnLevelUpConfirmed find the run complete and the dialog already
    // told to close.
    Close();
    OnLevelUpConfirmed.Raise();
}

void LevelUpDialog::Close() {
    // Takes away the overlay that Setup showed; as there, the handler may be absent.
    if (auto* overlays = PopupsOverlaysHandler::Instance()) overlays->HideUserBackpackOverlay();
    BasePopUp::Close();
}
