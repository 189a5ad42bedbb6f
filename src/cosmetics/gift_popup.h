// Reveals gifts one after the other: coins, resources, a new class, a pet.
#pragma once

#include <deque>

#include "app/base_pop_up.h"
#include "cosmetics/giftable_item_definition.h"

class Button;
class Image;
class Label;
class PlayerViewLoader;

class GiftPopup : public BasePopUp {
public:
    REFLECTED_TYPE(GiftPopup)

    using Gifts = std::vector<std::shared_ptr<const GiftableItemDefinition>>;
    void Setup(const Gifts& definitions);
    static void Show(const Gifts& definitions); // where there is a place for dialogs

private:
    void NextGift();
    bool ShowReward(const GiftableItemDefinition& gift); // false when there is nothing to be seen of it

    std::deque<std::shared_ptr<const GiftableItemDefinition>> rewards;
    Ref<Button> nextButton;
    Ref<Image> giftIcon, petIcon;
    Ref<PlayerViewLoader> hero;
    Ref<Label> giftAmountLabel, nameLabel;
};
