// A new item that the hero has no room for. The player makes room, or the slime swallows an item.
#pragma once

#include "app/base_pop_up.h"
#include "core/reward_dialogs.h"

class AbsorbSlot;
class Button;
class InventoryTabs;
class Item;

// The saved run names the item until it has found its place, so that a restart can offer it again.
class NoSpacePopup : public BasePopUp, public INoSpaceDialog {
public:
    REFLECTED_TYPE(NoSpacePopup)

    void SetupItem(std::shared_ptr<ItemScriptable> item, PlayerState& state) override;

private:
    void OnRewardItemMoved(Item* item);
    void OnItemGrab(Item* item);
    void OnItemDrop(Item* item);

    void CloseButtonCallback();
    Task<> ForceAbsorb();

    Ref<InventoryTabs> own; // the hero's cards
    Ref<Object> itemPlaceHolder;
    Ref<AbsorbSlot> absorbSlot;
    Ref<Button> closeButton;
    Ref<Item> rewardItem;
};
