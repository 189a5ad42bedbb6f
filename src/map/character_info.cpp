/*
 * Fills the hero's page from a player state that it holds on to. Setup replaces the perk cards,
 * then hands over to UpdateView, which fills in stats, figure, class name and energies from the
 * same state. Once there is a state, UpdateView leaves the cards alone, so a change of perks needs
 * Setup.
 */
#include "map/character_info.h"

#include "battle/view/energy_count_view.h"
#include "classes/class_scriptable.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "cosmetics/player_view_loader.h"
#include "engine/numbers.h"
#include "engine/text/localized_label.h"
#include "engine/ui/label.h"
#include "map/map_player_stats_ui.h"
#include "map/player_map_character_view.h"
#include "perks/powerups/perk.h"
#include "perks/powerups/perk_view.h"

REFLECTION_TYPE(CharacterInfo, BasePopUp, perkTemplate, perksParents, noPerks, classLabel, characterStats, figure,
                energyCount)

void CharacterInfo::Setup() { Setup(Game().playerState); }

void CharacterInfo::Setup(std::shared_ptr<const PlayerState> hero) {
    ClearAllPerks();
    state = std::move(hero);
    // Without a hero the old cards are gone, while the rest of the page stays as it was.
    if (!state) return;
    for (auto& perk : state->baseStats.allCurrentPerks) {
        if (perk->Hidden) continue;
        auto* card = perkTemplate.Instantiate<PerkView>(perksParents.Get());
        card->Setup(perk);
        allPerks.push_back(card);
    }
    // Counts cards, not perks: a hero whose perks are all hidden gets this too.
    noPerks->SetActive(allPerks.empty());
    if (auto* view = noPerks->GetInChildren<PlayerViewLoader>())
        view->LoadView(state->playerClass, state->PlayerDeravSkinSelection);
    UpdateView();
}

void CharacterInfo::ClearAllPerks() {
    for (auto& card : allPerks) card->GetObject().Destroy();
    allPerks.clear();
}

void CharacterInfo::UpdateView() {
    // Before any Setup, the run's hero is taken. Setup comes back here with the state set, so this
    // goes around only once.
    if (!state && Game().playerState) return Setup();
    if (!state) return;
    characterStats->Setup(*state);
    figure->LoadView(state->playerClass, state->PlayerDeravSkinSelection);
    if (auto heroClass = state->currentClassData()) LocalizedLabel::Show(*classLabel, heroClass->localizedClassName);
    energyCount->Setup(state->baseStats.EnergyDeckStored, state->playerClass);
}
