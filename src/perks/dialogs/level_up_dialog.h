// What a new level offers: one of a few perks, one of a few energies. Dialogs derive from it and say how that is shown.
#pragma once

#include "app/base_pop_up.h"
#include "core/player_state_data.h"

class Button;
class EnergyCountView;
class Image;
class Label;
class LevelUpEnergy;
class Perk;
class PerkView;
class PlayerState;
class SeededRandom;
class ToggleGroup;

// It saves nothing itself: whoever opens it does, when its events tell so.
class LevelUpDialog : public BasePopUp {
public:
    REFLECTED(LevelUpDialog)

    Event<const std::vector<Shared<Perk>>&, const std::vector<EnergyType>&> OnLevelPopupOptionPopulated;
    Event<> OnLevelUpConfirmed, OnEnergiesUpdated, OnPerksUpdated;

    void Setup(PlayerState& state, const HeroRecord& data, const std::vector<Shared<Perk>>& allPosiblePerks);
    void SetPerksInteractable(bool interactable);
    void OnConfirmedLevelUpButtonTappedHandler(); // needs what is to be chosen
    void Close() override;

protected:
    using Perks = std::vector<Shared<Perk>>;

    virtual size_t PerkCount() const = 0;
    virtual Perks RerollCandidates() const; // the eligible ones that aren't shown
    virtual void Arrive() = 0;              // all is there: show it
    virtual void OfferChanged() = 0;        // other perks lie there
    virtual void ChoiceChanged() = 0;       // a perk or an energy was chosen

    int Level() const;
    void RerollPerks();
    void RedrawEnergies();

    Ref<PlayerState> state;
    HeroRecord stateData;
    Perks perkOptions, perksOnLevelUp; // those that come with the level, whatever is chosen
    std::vector<Ref<PerkView>> perkViews;
    std::vector<Ref<LevelUpEnergy>> allLevelUpEnergyInstances;
    Ref<PerkView> selectedPerk;
    Ref<LevelUpEnergy> selectedEnergy;

    Ref<Button> rerollButton;
    Ref<Object> levelEnergyPickUpContainer, perkParent;

private:
    Perks EligiblePerks() const;
    Perks LevelUpPerkOptions(Perks candidates, size_t takeCount) const;
    Perks RestoredPerkOptions() const;
    enum Offer { FirstPerks, OtherPerks, FirstEnergies, OtherEnergies };
    SeededRandom Chance(Offer offer) const;
    std::vector<EnergyType> LevelUpEnergyOptions(Offer offer) const;
    void OfferEnergies();
    void ShowPerkOptions();
    void SelectLevelUpEnergies();
    void OnPerkSelected(PerkView* view);
    void OnEnergySelected(LevelUpEnergy* option);

    Perks AllPosiblePerks;
    Perks AllShownPerkOptions; // for crash reports
    std::vector<EnergyType> energyOptions;
    bool HasTheUserRerolledPerks = false;

    Ref<Label> hpLabel;
    Ref<Image> hpFillBar;
    Ref<ToggleGroup> levelUpEnergySelectionToggleGroup, levelUpPerkSelectionToggleGroup;
    TemplateRef levelUpEnergyPrefab, perkPrefab;
    Ref<EnergyCountView> energyCount;
};
