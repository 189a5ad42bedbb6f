/*
 * Leads the player through a level-up page by page: the gifts of the level, the energies, the
 * perks. The base dialog prepares the offer and calls Arrive, which fills the first page and
 * enters GoToPage. From there each change of page runs through ShowGroup, the row animation and
 * ShowButtons, with currentPage as the state they share. The buttons stay locked while they fade
 * in; afterwards RefreshButtons opens Continue as soon as the page's choice is made. On the last
 * page Continue hands over to the base dialog's confirmation.
 */
#include "perks/dialogs/level_up_popup_v2.h"

#include "app/audio_system.h"
#include "app/hint.h"
#include "app/localize_smart_text.h"
#include "core/account.h"
#include "core/player_state.h"
#include "cosmetics/character_skin_variation.h"
#include "engine/input.h"
#include "engine/motion/tween.h"
#include "engine/numbers.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "perks/dialogs/level_up_energy.h"
#include "perks/explained_icon.h"
#include "perks/powerups/perk.h"
#include "perks/powerups/perk_view.h"
#include "perks/powerups/power_up.h"

REFLECTION_TYPE(LevelUpPopupV2, LevelUpDialog, levelLabel, extraHpLabel, extraEnergyLabel, energyDrawLabel,
                extraHpImage, extraEnergyImage, LevelUpStatsCanvasGroup, LevelUpEnergiesCanvasGroup,
                LevelUpPerksCanvasGroup, NoMorePerksCanvasGroup, buttonsContainerCanvasGroup, continueButton,
                backButton, continueText, takeText, towerPerkIconPrefab, currentPerksContainer, noCurrentPerks,
                heroPlace)

namespace {

void TriggerLater(Component* owner, std::string sound, float delay) {
    Tween::Wait(owner, delay).OnComplete(owner, [sound = std::move(sound)] { AudioSystem::TriggerEvent(sound); });
}

// Comes in large, and floats from then on.
void AnimateItem(Component& item, float delay) {
    // The float is relative and endless: 25 units up in 5 seconds, then back again. Started twice
    // on one item it would run twice, so an item that is shown again needs its old tweens killed
    // first.
    constexpr float height = 25;
    Tween::Fade(item, 1, 0.3f).From(0).Delay(delay);
    Tween::Scale(item, 1, 0.2f).From(3).Ease(Ease::OutBack).Delay(delay);
    Tween::MoveLocal(item, {0, height}, 5).Relative().Ease(Ease::InOutSine).Loops(Endless, Loop::YoYo);
}

// One after the other, from their places in the layout.
template <class T> void AnimateRow(const Ref<Object>& row, const std::vector<Ref<T>>& items, std::string_view sound) {
    auto& layout = row->Need<LayoutGroup>();
    layout.SetEnabled(false);
    layout.SetEnabled(true); // they may have floated away from there
    // The layout must have put the items back before the new tweens start, since the float counts
    // from where an item lies.
    LayoutGroup::Rebuild(*row);
    float delay = 0;
    for (auto& item : items) {
        // Raised before use, so three items come in at 0.2, 0.4 and 0.6 seconds, shortly after the
        // sound at 0.1.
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
                // The sum is still 0 only at the first value that counts, and this keeps later
                // perks from replacing the picture.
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

void LevelUpPopupV2::Arrive() {
    ShowStats();
    continueButton->OnClick.Add(this, &LevelUpPopupV2::ContinueButtonCallback);
    backButton->OnClick.Add(this, &LevelUpPopupV2::BackButtonCallback);
    AnimateArrival();
    GoToPage(Stats);
}

size_t LevelUpPopupV2::PerkCount() const {
    // The condition takes in both sides of the "or": rules that are the same for everybody give
    // three perks whatever the account has, otherwise the upgrade decides between three and two.
    return state->Rules().sameForEverybody || Account().TownHallUpgrades.isPerkUpgrade() ? 3 : 2;
}

// Where too few are left, those that were shown may come again.
LevelUpPopupV2::Perks LevelUpPopupV2::RerollCandidates() const {
    auto candidates = LevelUpDialog::RerollCandidates();
    // Fills up only to the number on offer. With three perks to show and one unseen candidate, two
    // of the shown ones join it; with three unseen, none does.
    for (auto& perk : perkOptions)
        if (candidates.size() < PerkCount()) candidates.push_back(perk);
    return candidates;
}

void LevelUpPopupV2::OfferChanged() {
    // The player is already on the perk page, and GoToPage returns early for the current one.
    // Forgetting the page makes it animate the new perks and set up the buttons again.
    currentPage = None;
    GoToPage(PerkChoice);
}

// ---- What is shown

void LevelUpPopupV2::ShowStats() {
    auto& stats = state->baseStats;
    levelLabel->Setup(Level());
    energyDrawLabel->text = NumberText(stats.EnergyDraw());
    ShowBonus(perksOnLevelUp, &StatPowerUp::ExtraFlatHP, *extraHpLabel, *extraHpImage);
    ShowBonus(perksOnLevelUp, &StatPowerUp::ExtraEnergies, *extraEnergyLabel, *extraEnergyImage);
    for (auto& perk : stats.allCurrentPerks) {
        // Hidden perks get no icon and don't count: a hero with nothing but hidden ones keeps the
        // note for having none.
        if (perk->Hidden) continue;
        noCurrentPerks->SetActive(false);
        towerPerkIconPrefab.Instantiate<TowerPerkIcon>(currentPerksContainer.Get())->Setup(perk);
    }
    CharacterSkinVariation::CreateHero(state->playerClass, state->PlayerDeravSkinSelection, heroPlace.Get(), "win");
}

// The dialog itself comes with its animator.
void LevelUpPopupV2::AnimateArrival() {
    // The label lands at 1.8 seconds, after a delay of 1 and a fall of 0.8, and the shake starts
    // at that moment.
    TriggerLater(this, "OnLevelLabelShown", 0.8f);
    Tween::Scale(levelLabel, 1, 0.8f).From(4).Ease(Ease::OutBounce).Delay(1);
    Tween::Fade(levelLabel, 1, 0.5f).From(0).Delay(1);
    Tween::ShakeRotation(levelLabel, {1, 1, 1}, 1).Delay(1.8f);
}

void LevelUpPopupV2::GoToPage(Page page) {
    // Replaced before the comparison below, so that a level without gifts opens on the energies,
    // and a step back from there changes nothing.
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
        // Groups that fade out lose their input at once, so a tap can't reach a page that is
        // leaving.
        group->interactable = group->blocksRaycasts = group == shown;
        Tween::KillAll(group);
        // The old page is gone after 0.15 seconds and the new one starts at 0.2, so the two don't
        // overlap.
        if (group == shown) Tween::Fade(group, 1, 0.3f).From(0).Delay(0.2f);
        else Tween::Fade(group, 0, 0.15f);
    }
}

void LevelUpPopupV2::ShowButtons() {
    bool choosesPerk = currentPage == PerkChoice && !perkViews.empty();
    backButton->GetObject().SetActive(currentPage != Stats);
    // A reroll is offered once, and only while a full set lies there; a short one means that the
    // eligible perks have run out.
    rerollButton->GetObject().SetActive(choosesPerk && !state->HasReRolledPerksOnLevelUp &&
                                        perkOptions.size() >= PerkCount());
    LocalizedLabel::Show(*continueButton->GetObject().GetInChildren<Label>(true),
                         choosesPerk ? takeText : continueText);
    // Set before RefreshButtons, which reads it to keep the buttons locked during the wait of 1
    // second and the fade of 0.1.
    buttonAnimation = true;
    RefreshButtons();
    Tween::KillAll(buttonsContainerCanvasGroup);
    Tween::Fade(buttonsContainerCanvasGroup, 1, 0.1f)
        .From(0)
        .Delay(1)
        .OnComplete(this, &LevelUpPopupV2::OnButtonsShown);
}

// Whoever has touched the page by then needn't wait for them.
void LevelUpPopupV2::Update() {
    auto touch = Input::FirstTouch();
    // Completing the tween early leads to OnButtonsShown, as its natural end does. The flag limits
    // this to the time of the fade.
    if (buttonAnimation && touch && touch->phase == Touch::Phase::Began)
        Tween::CompleteAll(buttonsContainerCanvasGroup);
}

void LevelUpPopupV2::OnButtonsShown() {
    buttonAnimation = false;
    RefreshButtons();
}

void LevelUpPopupV2::RefreshButtons() {
    backButton->SetInteractable(!buttonAnimation);
    rerollButton->SetInteractable(!buttonAnimation);
    LockWith(*continueButton, IsChoiceMade() ? LocalizedText() : LocalizedText{"Popups", "why_choose"});
    // Comes after LockWith, so that the fade has the last word even when the choice is already
    // made.
    if (buttonAnimation) continueButton->SetInteractable(false);
}

// A level's gifts are given once: nobody shall lose one by a hasty tap.
bool LevelUpPopupV2::IsChoiceMade() const {
    if (currentPage == Energies) return bool(selectedEnergy);
    // An empty perk page counts as done, or a hero with no perks left could never finish the
    // level.
    return currentPage == Stats || selectedPerk || perkViews.empty();
}

// ---- What the player does

void LevelUpPopupV2::ContinueButtonCallback() {
    if (currentPage == PerkChoice) return OnConfirmedLevelUpButtonTappedHandler();
    // Relies on the order of the enum: Stats is 0, Energies 1, PerkChoice 2. The last page has
    // returned above, so the sum stays in range.
    GoToPage(Page(currentPage + 1));
}

// The button is hidden on Stats, so this doesn't step down to None.
void LevelUpPopupV2::BackButtonCallback() { GoToPage(Page(currentPage - 1)); }
