// A new level on a single page, for who is in a hurry: two perks, three energies, one button. No rule of the game
// opens it; the start option --level-up does.
#include "app/hint.h"
#include "core/player_state.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "perks/dialogs/level_up_dialog.h"
#include "perks/powerups/perk.h"
#include "perks/powerups/power_up.h"
#include "services/game_ads_manager.h"

namespace {

// Perk and energy are chosen side by side here, so one button has to wait for both. The base
// dialog calls Arrive, OfferChanged and ChoiceChanged; each of them ends by working out the lock
// of that button.
class LevelUpPopup : public LevelUpDialog {
    REFLECT_TYPE(LevelUpPopup, LevelUpDialog, confirmLevelUp, extraHpLabel, extraEnergyMessage, levelUpExtraEnergyPerk)
    REFLECT_METHODS(ShowRewardVideoForShowingAllColors)

    size_t PerkCount() const override { return 2; }

    void Arrive() override {
        // Adds up the flat health of the level's own perks: 5 and 3 show as 8. The cast passes
        // over power-ups of other kinds.
        int life = 0;
        for (auto& perk : perksOnLevelUp)
            for (auto& powerUp : perk->allPowerUps)
                if (auto* stats = dynamic_cast<const StatPowerUp*>(powerUp.get())) life += stats->ExtraFlatHP;
        LocalizedLabel::Show(*extraHpLabel, {"Popups", "levelup_hp", {life}});
        extraHpLabel->GetObject().Parent()->SetActive(life > 0);
        // Compares pointers, so it has to be the very perk object that the field refers to.
        bool hasEnergy = std::ranges::count(perksOnLevelUp, levelUpExtraEnergyPerk) > 0;
        extraEnergyMessage->SetActive(hasEnergy);
        // The common parent stays as long as either of the two messages has something to tell.
        extraEnergyMessage->Parent()->SetActive(life > 0 || hasEnergy);

        rerollButton->GetObject().SetActive(!state->HasReRolledPerksOnLevelUp);
        confirmLevelUp->OnClick.Add(this, &LevelUpPopup::OnConfirmedLevelUpButtonTappedHandler);
        ChoiceChanged();
    }
    void OfferChanged() override {
        rerollButton->GetObject().SetActive(false);
        ChoiceChanged();
    }
    void ChoiceChanged() override {
        // An empty text stands for no reason to lock; with just one of the two chosen, the hint
        // asks for both.
        LockWith(*confirmLevelUp,
                 selectedPerk && selectedEnergy ? LocalizedText() : LocalizedText{"Popups", "why_choose_both"});
    }

    void ShowRewardVideoForShowingAllColors() {
        state->HasRerolledEnergiesOnLevelUp = true;
        OnEnergiesUpdated.Raise();
        GameAdsManager::ShowRewardedAd(
            [this](bool seen) {
                // New energies come only once the ad reports that it was seen.
                if (seen) RedrawEnergies();
            },
            "add_color_level_up");
    }

    Ref<Button> confirmLevelUp;
    Ref<Label> extraHpLabel;
    Ref<Object> extraEnergyMessage; // the level also brings one energy more a turn
    Shared<Perk> levelUpExtraEnergyPerk;
};

} // namespace
