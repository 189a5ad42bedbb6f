// A chest on the way, which the hero may open or leave alone.
#pragma once

#include "core/asset_data_manager.h"
#include "core/common_types.h"
#include "map/option_popup.h"

class Animator;
class Button;
class Image;

class ChestPopup : public OptionPopup {
public:
    REFLECTED_TYPE(ChestPopup)

    static Color GetColorByRarity(Rarity rarity);

    void Close() override;

protected:
    void Start() override;

private:
    void OnOpen(BasePopUp* popup);
    void OpenChest();
    Task<> ShowRewards(std::vector<std::shared_ptr<ItemScriptable>> offers);

    Ref<Button> confirmButton, ignoreButton;
    Ref<Animator> chestAnim;
    std::vector<Ref<Image>> rarityLights; // show what will be inside
    RewardListType rewardType = RewardListType::NormalChest;
};
