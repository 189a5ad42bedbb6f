/*
 * Fills a champion's panel from a player state: items, energies, unhidden perks and modifiers.
 * Show can be called again for another champion, since the icon containers are emptied before they
 * are filled.
 */
#include "modes/champion_view.h"

#include "battle/view/energy_count_view.h"
#include "core/player_state.h"
#include "items/inventory.h"
#include "items/inventory_tabs.h"
#include "perks/explained_icon.h"
#include "perks/powerups/perk.h"

REFLECTION_TYPE(ChampionView, Component, items, energies, perksContainer, modifiersContainer, curses)

void ChampionView::Show(const PlayerStateData& champion) {
    // The items, perks and curses below are read from this copy, which the view holds on to for
    // State.
    state = PlayerState::CopyOf(champion);
    items->ShowItems(*state);
    for (auto* grid : items->Grids()) grid->SetItemsEnergyType(champion.Class);
    energies->Setup(state->baseStats.EnergyDeckStored, champion.Class);

    perksContainer->DestroyChildren();
    for (auto& perk : state->baseStats.allCurrentPerks)
        if (!perk->Hidden) Object::Instantiate<TowerPerkIcon>("Perks/TowerPerkIcon", perksContainer.Get())->Setup(perk);
    modifiersContainer->DestroyChildren();
    curses->SetActive(!state->AllModifiers.empty());
    for (auto& curse : state->AllModifiers)
        Object::Instantiate<ModifierIcon>(ModifierIcon::Template, modifiersContainer.Get())->Setup(curse);
}
