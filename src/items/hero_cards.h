// The hero's cards, in two grids: what fights and what is carried along. All that shows them derives from this.
#pragma once

#include "engine/object.h"

class BackpackInventory;
class Item;
class ItemData;
class PlayerState;

// What the player rearranges is the run's at once; what changes there otherwise is shown with the next save.
class HeroCards : public Component {
public:
    REFLECTED_TYPE(HeroCards)

    Event<Item*> OnGrabItem, OnDropItem, OnItemPreviewOpened; // of any of the cards
    Event<Item*> OnItemMoved;                                 // into a grid. The run is saved after the listeners

    Ref<BackpackInventory> mainInventory, backpackInventory;

    void ShowItems(PlayerState& playerState);
    void RefreshInventory();          // from the run
    void SaveInventory();             // into the run
    void SetItemsGrabbeable(bool on); // and all that will be shown later

    std::vector<BackpackInventory*> Grids() const { return {mainInventory.Get(), backpackInventory.Get()}; }
    bool Holds(const Item& item) const;

protected:
    void Awake() override;                           // an override calls this one first
    void OnEnable() override { RefreshInventory(); } // while it was hidden it heard of nothing
    void WriteBack();

private:
    void Show(BackpackInventory& grid, const ItemData& content);
    void Listen(Item& card);
    void OnCardAdded(Item* card);
    void OnCardRemoved(Item*) { WriteBack(); }

    Ref<PlayerState> state;
    bool grabbeable = true;   // off where the cards are only to be read
    bool needsShrine = false; // energies strengthen the cards only once the town has the better shrine
};
