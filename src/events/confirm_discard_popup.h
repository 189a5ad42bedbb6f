// Asks before an item is thrown away.
#pragma once

#include "app/base_pop_up.h"
#include "engine/text/texts.h"
#include "items/inventory_management.h"

class Button;
class Item;
class ItemView;
class Label;

class ConfirmDiscardPopup : public BasePopUp, public IItemDialog {
public:
    REFLECTED_TYPE(ConfirmDiscardPopup)

    Event<Item*, bool> OnConfirmDiscard; // the card, which is gone after this frame if it was confirmed

    void Setup(Item* item) override;

protected:
    Ref<Button> confirm, cancel;

private:
    void Answer(bool confirmed);

    Ref<Item> itemToDiscard;
    Ref<Label> descriptionLabel;
    LocalizedText question;      // {0}: the item
    Ref<ItemView> itemContainer; // shows the card
};
