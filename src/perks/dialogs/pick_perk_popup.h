// An event gives a perk: the player takes one of two, and may ask once for two others.
#pragma once

#include "app/base_pop_up.h"
#include "engine/templates.h"
#include "perks/weighting/perk_offer.h"

class Button;
class PerkView;
class ToggleGroup;

// What it offers stands in the run's record until a perk is taken: opened again, it offers the same.
class PickPerkPopup : public BasePopUp {
public:
    REFLECTED_TYPE(PickPerkPopup)

    void Open() override;
    void Close() override;

protected:
    void Start() override;

private:
    static PerkOffer::Perks RestoredPerks();
    static PerkOffer::Perks OtherPerks(); // that could be offered in place of those on show
    static PerkOffer::Perks DrawOthers(size_t count);
    void PopulatePerkViews(const PerkOffer::Perks& perks); // and saves what they show
    void OnPerkSelected(PerkView* view);
    void RerollPerks();
    void TakePerk();

    std::vector<Ref<PerkView>> AllPerkViews;
    Ref<PerkView> SelectedPerk;

    TemplateRef perkViewPrefab;
    Ref<Object> perkSelectionContainer;
    Ref<ToggleGroup> toggleGroup;
    Ref<Button> continueButton, rerollButton;
    Ref<Object> alreadyReRolledView;
};
