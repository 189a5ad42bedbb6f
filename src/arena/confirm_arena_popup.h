// Asks before a card is made better in the arena, and shows what it becomes.
#pragma once

#include "events/item_question_popup.h"

class CharacterStats;
class ItemScriptable;

class ConfirmArenaPopup : public ItemQuestionPopup {
public:
    REFLECTED_TYPE(ConfirmArenaPopup)

    void SetupUpgrade(const ItemScriptable& upgrade, std::shared_ptr<const CharacterStats> characterStats);
    void DisableConfirmButton(const LocalizedText& reason); // the price is too high

private:
    Ref<Object> upgradeContainer;
    Color redColor;
};
