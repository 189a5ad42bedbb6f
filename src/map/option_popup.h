// What opens on a tile of the map: enemies, an event, a shop, a campfire, a chest ...
//
// Whoever opens one fills it, then calls Setup with its tile; from there on a game that was ended opens it again.
// The dialog calls EndOption when the player has decided.
#pragma once

#include "app/base_pop_up.h"
#include "core/map_records.h"
#include "engine/random.h"

class EncounterData;
class MapEventAsset;
class MapTile;

class OptionPopup : public BasePopUp {
public:
    REFLECTED_TYPE(OptionPopup)

    Event<OptionPopup*> OnOptionEnded;

    PopupType popupType = PopupType::CUSTOM; // of the template
    SeededRandom Random;                     // all chance of this dialog: on the same tile always the same
    Ref<MapTile> mapTile;
    bool inventoryOpen = false; // the backpack covers it

    std::shared_ptr<MapEventAsset> mapEvent; // of an event's dialog
    std::shared_ptr<EncounterData> data;     // of an encounter's

    void SetupRandomSeed(int seed) { Random = SeededRandom(seed); }
    virtual void SetupMapEvent(std::shared_ptr<MapEventAsset> event) { mapEvent = std::move(event); }
    virtual void SetupEnemy(std::shared_ptr<EncounterData> encounter, bool /*wasTriggeredFromEvent*/) {
        data = std::move(encounter);
    }
    virtual void Setup(MapTile& tile); // after it was filled; saves

    // clear: nothing is left on the tile. The caller saves, or closes the dialog, which does.
    void EndOption(bool clear);
    void Close() override;
    void SetInteractablesActive(bool active) override; // never while the backpack covers it

protected:
    void Start() override;
    virtual void ActiveAnimation(bool show);
    virtual void OnShowEnded() {}
    virtual void OnInventoryOpen(bool didOpen);

private:
    std::string TemplateName() const;

    bool isInFront = false; // of the other dialogs
};
