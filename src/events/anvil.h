// Where the hero puts a card to see what a better one would be like.
#pragma once

#include "engine/definition.h"
#include "engine/text/texts.h"
#include "items/card_place.h"

class InventoryTabs;
class ItemScriptable;
class Label;

class Anvil : public CardPlace {
public:
    REFLECTED_TYPE(Anvil)

    Event<> OnChanged; // another card lies there, or none

    void Show(class PlayerState& run);
    Shared<ItemScriptable> Better() const; // what the card can become; none: nothing
    LocalizedText WhyNot() const;          // there is nothing to improve; else none
    // Gives the hero the better card for the one that lies here. The caller saves.
    Shared<ItemScriptable> Upgrade();

    bool Takes(const Item& card) const override;
    void Drop(Item& card) override { Select(&card); }

private:
    void OnGrabItem(Item* item);
    void OnDropItem(Item* item);
    void Select(Item* item);
    void Clear() { Select(nullptr); } // also with each change of the run: the card may have gone

    Ref<InventoryTabs> own; // the hero's cards
    Ref<Object> itemPlaceHolder;
    Ref<Label> PlaceItemLabel;
    LocalizedText localizedGrabAnItem, localizedPlaceToUpgrade, localizedNoUpgrade;
    Ref<Item> selectedItem, itemUpgrade;
    Ref<PlayerState> playerState;
};
