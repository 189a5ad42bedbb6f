/*
 * Keeps the run's record in step with the dialog that is open on a tile. Setup writes down what is
 * needed to open it again and saves, and EndOption takes that out once the player has decided. The
 * backpack's signal locks and hides the dialog in between.
 */
#include "map/option_popup.h"

#include "battle/combatants/ally_scriptable.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/flow/encounter_data.h"
#include "core/current_run.h"
#include "engine/motion/animator.h"
#include "events/map_event_asset.h"
#include "items/map_inventory.h"
#include "map/map.h"
#include "map/map_utils.h"

REFLECTION_TYPE(OptionPopup, BasePopUp, popupType, inventoryOpen)

std::string OptionPopup::TemplateName() const { return GetObject().name; }

void OptionPopup::Start() {
    if (auto* inventory = MapInventory::Instance()) inventory->OnInventoryOpen.Add(this, &OptionPopup::OnInventoryOpen);
}

void OptionPopup::Setup(MapTile& tile) {
    mapTile = &tile;
    auto& game = Game();
    // Without a run there is nothing to save, but the dialog still knows its tile.
    if (!game.CurrentPlayerState()) return;
    LastPopupOpened resume{.type = popupType, .popupName = TemplateName()};
    if (mapEvent) resume.eventID = mapEvent->eventData.eventID;
    if (data) {
        auto& enemies = data->EnemyBrainInstance;
        // The same text as in a tile's memento, so MapUtils::ReadEnemies can read it back.
        resume.enemyName = MapUtils::SavedEnemies({enemies.begin(), enemies.end()});
        if (data->ForcedAllyDefinition) resume.allyID = data->ForcedAllyDefinition->id;
    }
    Record().lastPopupOpened = std::move(resume);
    game.SavePlayerState();
}

void OptionPopup::EndOption(bool clear) {
    auto& game = Game();
    if (auto& record = game.CurrentPlayerState()) {
        auto& resume = record->lastPopupOpened; // another dialog may have taken this one's place already
        if (resume && resume->popupName == TemplateName()) resume.reset();
    }
    if (game.playerState) game.playerState->SavedEventData.clear();
    if (auto* map = Map::Instance(); map && clear) map->ClearCurrentTile();
    // Raised last, so that listeners find the record and the tile already cleared.
    OnOptionEnded.Raise(this);
}

void OptionPopup::Close() {
    if (auto* inventory = MapInventory::Instance())
        inventory->OnInventoryOpen.Remove(this, &OptionPopup::OnInventoryOpen);
    BasePopUp::Close();
}

void OptionPopup::SetInteractablesActive(bool active) {
    // Remembered apart from the backpack: a dialog that comes to the front under an open backpack
    // stays locked, and OnInventoryOpen can restore the right state when it closes.
    isInFront = active;
    BasePopUp::SetInteractablesActive(active && !inventoryOpen);
}

void OptionPopup::OnInventoryOpen(bool didOpen) {
    inventoryOpen = didOpen;
    SetInteractablesActive(isInFront);
    ActiveAnimation(!didOpen);
}

void OptionPopup::ActiveAnimation(bool show) {
    if (anim) anim->SetTrigger(show ? "show" : "hide");
}
