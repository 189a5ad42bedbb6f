// The hero has reached a new level: what the level itself brings, then a choice of one energy, then of one perk.
#pragma once

#include "app/base_pop_up.h"
#include "battle/flow/victory_dialogs.h"
#include "engine/text/texts.h"

class Button;
class EnergyCountView;
class Image;
class Label;
class LevelUpEnergy;
class LocalizeSmartText;
class PerkView;
class ToggleGroup;

// It saves nothing itself: whoever opens it does, when the events of ILevelUpDialog tell so.
class LevelUpPopupV2 : public BasePopUp, public ILevelUpDialog {
public:
    REFLECTED_TYPE(LevelUpPopupV2)

    void Setup(PlayerState& state, const HeroRecord& data, const std::vector<Shared<Perk>>& allPosiblePerks) override;
    void SetPerksInteractable(bool interactable);
    void OnConfirmedLevelUpButtonTappedHandler(); // needs what is to be chosen
    void Close() override;

private:
    using Perks = std::vector<Shared<Perk>>;
    enum Page { None = -1, Stats, Energies, PerkChoice };

    // ---- the offer
    int Level() const;
    size_t PerkCount() const;
    Perks EligiblePerks() const;
    Perks LevelUpPerkOptions(Perks candidates, size_t takeCount) const;
    Perks RestoredPerkOptions() const;
    std::vector<EnergyType> LevelUpEnergyOptions() const;
    void OfferEnergies();
    void RerollPerks();

    // ---- what is shown
    void ShowStats();
    void ShowHero();
    void ShowPerkOptions();
    void SelectLevelUpEnergies();
    void AnimateArrival();
    void GoToPage(Page page);
    void ShowGroup(const Ref<::CanvasGroup>& shown);
    void ShowButtons();
    void OnButtonsShown();
    void RefreshButtons();

    void ContinueButtonCallback();
    void BackButtonCallback();
    void OnPerkSelected(PerkView* view);
    void OnEnergySelected(LevelUpEnergy* option);
    bool IsChoiceMade() const; // on this page

    Ref<PlayerState> state;
    HeroRecord stateData;
    Perks AllPosiblePerks, perkOptions, perksOnLevelUp;
    Perks AllShownPerkOptions; // for crash reports
    std::vector<EnergyType> energyOptions;
    std::vector<Ref<PerkView>> perkViews;
    std::vector<Ref<LevelUpEnergy>> allLevelUpEnergyInstances;
    Ref<PerkView> selectedPerk;
    Ref<LevelUpEnergy> selectedEnergy;
    Page currentPage = None;
    bool buttonAnimation = false; // they fade in, and can't be used yet
    bool HasTheUserRerolledPerks = false;

    Ref<LocalizeSmartText> levelLabel;
    Ref<Label> hpLabel, extraHpLabel, extraEnergyLabel, energyDrawLabel;
    Ref<Image> hpFillBar, extraHpImage, extraEnergyImage; // the pictures of the perks that bring them
    Ref<::CanvasGroup> LevelUpStatsCanvasGroup, LevelUpEnergiesCanvasGroup, LevelUpPerksCanvasGroup,
        NoMorePerksCanvasGroup, buttonsContainerCanvasGroup;
    Ref<Button> continueButton, backButton, rerollButton;
    LocalizedText continueText, takeText; // of the continue button
    Ref<ToggleGroup> levelUpEnergySelectionToggleGroup, levelUpPerkSelectionToggleGroup;
    TemplateRef levelUpEnergyPrefab, perkPrefab, towerPerkIconPrefab;
    Ref<EnergyCountView> energyCount;
    Ref<Object> levelEnergyPickUpContainer, perkParent, currentPerksContainer;
    Ref<Object> noCurrentPerks; // says so
    Ref<Object> heroPlace;      // below a few perks
};
