// Asks about one item card, and shows it.
#pragma once

#include "app/question_popup.h"
#include "items/card_place.h"

class ItemView;
class Label;

class ItemQuestionPopup : public QuestionPopup, public IItemDialog {
public:
    REFLECTED_TYPE(ItemQuestionPopup)

    void Setup(Item* newItem) override;
    void ShowGold(const std::string& text);

protected:
    Ref<Item> item; // none when it has gone meanwhile
    Ref<ItemView> itemContainer;
    Ref<Label> goldLabel; // of a question about gold

    virtual LocalizedText Destination() const { return {}; } // of a card that the hero is to get
};

// Of a shop, for its price.
class ConfirmBuyPopup : public ItemQuestionPopup {
public:
    REFLECTED_TYPE(ConfirmBuyPopup)

    void Setup(Item* newItem) override;

protected:
    LocalizedText Destination() const override;
    void Answered(bool yes) override;
};

// Whether the hero takes what is offered.
class ConfirmPickItemPopup : public ItemQuestionPopup {
public:
    REFLECTED_TYPE(ConfirmPickItemPopup)

protected:
    LocalizedText Destination() const override;
    void Answered(bool yes) override;
};
