// What there is to know about a champion: cards, energies, perks and curses.
#pragma once

#include "core/player_state_data.h"
#include "engine/object.h"

class EnergyCountView;
class InventoryTabs;
class PlayerState;

class ChampionView : public Component {
public:
    REFLECTED_TYPE(ChampionView)

    void Show(const PlayerStateData& champion);
    const std::shared_ptr<PlayerState>& State() const { return state; }

private:
    Ref<InventoryTabs> items;
    Ref<EnergyCountView> energies;
    Ref<Object> perksContainer, modifiersContainer;
    Ref<Object> curses;                 // their whole row
    std::shared_ptr<PlayerState> state; // a copy to be looked at
};
