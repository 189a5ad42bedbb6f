// Asks before an item is sold or made better in the arena.
#pragma once

#include "events/confirm_discard_popup.h"

class CharacterStats;
class ItemScriptable;

class ConfirmArenaPopup : public ConfirmDiscardPopup {
public:
    REFLECTED_TYPE(ConfirmArenaPopup)

    void SetupCoins(const std::string& costString);
    void SetupUpgrade(const ItemScriptable& upgrade, std::shared_ptr<const CharacterStats> characterStats);
    void DisableConfirmButton(); // the price is too high

private:
    Ref<Label> goldCoinLabel;
    Ref<Object> upgradeContainer; // none in the dialog of a sale
    Color redColor;
};
