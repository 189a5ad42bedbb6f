// The hero's cards, in two grids: what fights and what is carried along. All that shows them derives from this.
#pragma once

#include "engine/object.h"

class BackpackInventory;
class Item;
class PlayerState;

// Its grids share the hero's own content, so any number of them can be open, and none ever differs from the hero.
class HeroCards : public Component {
public:
    REFLECTED_TYPE(HeroCards)

    Event<Item*> OnGrabItem, OnDropItem; // of any of the cards
    Event<Item*> OnItemPreviewOpened;    // the same; nobody listens yet
    Event<Item*> OnItemMoved;            // into a grid. The run is saved after the listeners

    Ref<BackpackInventory> mainInventory, backpackInventory;

    void ShowItems(PlayerState& playerState);
    void RefreshInventory(); // the numbers on the cards; with each save by itself
    void SaveInventory();
    void SetItemsGrabbeable(bool on); // and all that will be shown later

    std::vector<BackpackInventory*> Grids() const { return {&*mainInventory, &*backpackInventory}; }
    bool Holds(const Item& item) const;

protected:
    void Awake() override; // an override calls this one first
    void OnEnable() override { RefreshInventory(); }

private:
    void Listen(Item* card);
    void OnCardAdded(Item* card);

    Ref<PlayerState> state;
    bool grabbeable = true; // off where the cards are only to be read
};
