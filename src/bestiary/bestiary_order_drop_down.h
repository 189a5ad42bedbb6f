// In which order a long list stands. The chosen way turns round when it is chosen again.
#pragma once

#include "engine/object.h"
#include "engine/text/texts.h"

class Button;
class CanvasGroup;
class Label;

// REFLECT_ENUM repeats these names, so a new or renamed value has to be changed in both places.
enum class OrderType { RarityDesending = 0, RarityAsending = 1, NameDesending = 2, NameAsending = 3 };
REFLECT_ENUM(OrderType, RarityDesending, RarityAsending, NameDesending, NameAsending)

class BestiaryOrderDropDownItem : public Component {
public:
    REFLECTED_TYPE(BestiaryOrderDropDownItem)

    LocalizedText order; // its name
    Ref<Button> button;

    void Active(bool isOn);
    // Has meaning for the current item only: one that is switched off answers with its descending
    // order.
    OrderType Chosen() const { return ascendingOrder ? ascending : descending; }

protected:
    void Awake() override;

private:
    // The first is shown while ascending, the second while descending, and neither when the item
    // is off.
    std::vector<Ref<Object>> sprites; // arrows up and down
    Ref<Label> label;
    // The pair that this item switches between; by default it sorts by rarity.
    OrderType ascending = OrderType::RarityAsending, descending = OrderType::RarityDesending;
    bool ascendingOrder = false;
};

class BestiaryOrderDropDown : public Component {
public:
    REFLECTED_TYPE(BestiaryOrderDropDown)

    Event<OrderType> OnValueChange;

    // Needs Awake to have run, which sets the current item.
    OrderType Chosen() const { return currentButtonActivated->Chosen(); }
    void TurnOffDropdown() { Turn(false); }

protected:
    void Awake() override;

private:
    void OnSelectDropDownItem(BestiaryOrderDropDownItem& item);
    void Turn(bool on);

    Ref<Button> DropDownButton;
    Ref<Label> chosenLabel;
    Ref<CanvasGroup> DropDownOptions;
    std::vector<Ref<BestiaryOrderDropDownItem>> allButtons;
    // Exactly one item is current from Awake on; choosing another replaces it, and nothing clears
    // it.
    Ref<BestiaryOrderDropDownItem> currentButtonActivated;
    bool isOn = false;
};
