// Asks about one item card, and shows it.
#pragma once

#include "app/question_popup.h"
#include "items/inventory_management.h"

class ItemView;
class Label;

class ItemQuestionPopup : public QuestionPopup, public IItemDialog {
public:
    REFLECTED(ItemQuestionPopup)

    void Setup(Item* newItem) override;

protected:
    Ref<Item> item; // none when it has gone meanwhile

private:
    Ref<ItemView> itemContainer;
};

// Of a shop, for its price.
class ConfirmBuyPopup : public ItemQuestionPopup {
public:
    REFLECTED_TYPE(ConfirmBuyPopup)

    void Setup(Item* newItem) override;

protected:
    void Answered(bool yes) override;

private:
    Ref<Label> goldLabel;
};

// Whether the hero takes what is offered.
class ConfirmPickItemPopup : public ItemQuestionPopup {
public:
    REFLECTED_TYPE(ConfirmPickItemPopup)

protected:
    void Answered(bool yes) override;
};

// Whoever asks pays for it.
class ConfirmSellItemPopup : public ItemQuestionPopup {
public:
    REFLECTED_TYPE(ConfirmSellItemPopup)

    void Setup(Item* newItem, int gold);

private:
    Ref<Label> goldLabel;
};
