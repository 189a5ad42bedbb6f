// A new item that the hero has no room for. The player makes room, or the slime swallows an item.
#pragma once

#include "app/base_pop_up.h"
#include "core/item_records.h"
#include "core/reward_dialogs.h"

class AbsorbSlot;
class Button;
class InventoryTabs;
class Item;
class Label;

// The saved run holds the card until it has found its place, so that a restart can offer it again.
class NoSpacePopup : public BasePopUp, public INoSpaceDialog {
public:
    REFLECTED_TYPE(NoSpacePopup)

    void SetupItem(const WholeCard& card, PlayerState& state) override;

private:
    void TellWhetherItFits();
    void OnRewardItemMoved(Item* item);
    void OnItemGrab(Item* item);
    void OnItemDrop(Item* item);

    void CloseButtonCallback();
    Task<> ForceAbsorb();

    Ref<InventoryTabs> own; // the hero's cards
    Ref<Object> itemPlaceHolder;
    Ref<AbsorbSlot> absorbSlot;
    Ref<Button> closeButton;
    Ref<Label> title, hint;
    Ref<Item> rewardItem;
    WholeCard waiting;
    Ref<PlayerState> playerState;
};
