/*
 * Shows the run's gold, or the game state's when there is no run, and refreshes it on each
 * OnStateModificatedEvent. Start also shows it once itself, without waiting for an event.
 */
#include "map/gold_label_ui.h"

#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "core/player_state.h"
#include "engine/numbers.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(GoldLabelUI, Component, goldLabel)

void GoldLabelUI::Start() {
    if (auto* bus = Game().GameEventSystem())
        bus->AddEventListener<OnStateModificatedEvent>(this, &GoldLabelUI::UpdateView);
    UpdateView();
}

void GoldLabelUI::UpdateView() {
    auto& game = Game();
    if (game.playerState) goldLabel->text = NumberText(game.playerState->Gold);
    else if (game.CurrentGameState()) goldLabel->text = NumberText(game.CurrentGameState()->Gold);
}
// Shows a number of the caller's choice, until the next refresh puts the actual gold back.
void GoldLabelUI::UpdateView(int value) { goldLabel->text = NumberText(value); }
