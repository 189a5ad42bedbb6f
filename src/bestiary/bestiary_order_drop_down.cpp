/*
 * Lets the player pick the order of a list from a menu that folds out. Each item remembers its own
 * direction, and the menu remembers which item is current. A click on an item updates both, raises
 * OnValueChange with the resulting order and folds the menu up.
 */
#include "bestiary/bestiary_order_drop_down.h"

#include "engine/motion/tween.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(BestiaryOrderDropDownItem, Component, order, button, sprites, label, ascending, descending)
REFLECTION_TYPE(BestiaryOrderDropDown, Component, DropDownButton, chosenLabel, DropDownOptions, allButtons)

void BestiaryOrderDropDownItem::Awake() { LocalizedLabel::Show(*label, order); }

void BestiaryOrderDropDownItem::Active(bool isOn) {
    // Not a plain setter: each further call with true flips the direction, and false resets it, so
    // an item that is newly chosen starts ascending.
    ascendingOrder = isOn && !ascendingOrder;
    for (size_t i = 0; i < sprites.size(); i++) sprites[i]->SetActive(isOn && i == (ascendingOrder ? 0 : 1));
}

void BestiaryOrderDropDown::Awake() {
    for (auto& item : allButtons) {
        item->Active(false);
        item->button->OnClick.Add(this, [this, item] { OnSelectDropDownItem(*item); });
    }
    DropDownButton->OnClick.Add(this, [this] { Turn(!isOn); });
    // The first item is the default, so allButtons must not be empty. No event is raised for it; a
    // listener has to ask Chosen() for the initial order.
    currentButtonActivated = allButtons.front();
    currentButtonActivated->Active(true);
    LocalizedLabel::Show(*chosenLabel, currentButtonActivated->order);
    DropDownOptions->GetTransform().SetLocalScale(0);
}

void BestiaryOrderDropDown::OnSelectDropDownItem(BestiaryOrderDropDownItem& item) {
    // The current item is not switched off first, as that would reset its direction and a second
    // click could never turn it round.
    if (currentButtonActivated != &item) currentButtonActivated->Active(false);
    item.Active(true);
    currentButtonActivated = &item;
    LocalizedLabel::Show(*chosenLabel, item.order);
    OnValueChange.Raise(item.Chosen());
    Turn(false);
}

void BestiaryOrderDropDown::Turn(bool on) {
    isOn = on;
    DropDownOptions->interactable = DropDownOptions->blocksRaycasts = isOn;
    // A fold still under way would otherwise go on pulling the scale towards its old goal.
    Tween::KillAll(DropDownOptions);
    Tween::Scale(DropDownOptions, isOn ? 1 : 0, 0.2f).Ease(Ease::InOutBack);
}
