// The hero has reached a new level: what the level itself brings, then a choice of one energy, then of one perk.
#pragma once

#include "engine/text/texts.h"
#include "perks/dialogs/level_up_dialog.h"

class LocalizeSmartText;

class LevelUpPopupV2 : public LevelUpDialog {
public:
    REFLECTED_TYPE(LevelUpPopupV2)

protected:
    void Update() override;

private:
    enum Page { None = -1, Stats, Energies, PerkChoice };

    size_t PerkCount() const override;
    Perks RerollCandidates() const override;
    void Arrive() override;
    void OfferChanged() override;
    void ChoiceChanged() override { RefreshButtons(); }

    void ShowStats();
    void AnimateArrival();
    void GoToPage(Page page);
    void ShowGroup(const Ref<::CanvasGroup>& shown);
    void ShowButtons();
    void OnButtonsShown();
    void RefreshButtons();
    void ContinueButtonCallback();
    void BackButtonCallback();
    bool IsChoiceMade() const; // on this page

    Page currentPage = None;
    bool buttonAnimation = false; // they fade in, and can't be used yet

    Ref<LocalizeSmartText> levelLabel;
    Ref<Label> extraHpLabel, extraEnergyLabel, energyDrawLabel;
    Ref<Image> extraHpImage, extraEnergyImage; // the pictures of the perks that bring them
    Ref<::CanvasGroup> LevelUpStatsCanvasGroup, LevelUpEnergiesCanvasGroup, LevelUpPerksCanvasGroup,
        NoMorePerksCanvasGroup, buttonsContainerCanvasGroup;
    Ref<Button> continueButton, backButton;
    LocalizedText continueText, takeText; // of the continue button
    TemplateRef towerPerkIconPrefab;
    Ref<Object> currentPerksContainer;
    Ref<Object> noCurrentPerks; // says so
    Ref<Object> heroPlace;      // beside the perks
};
