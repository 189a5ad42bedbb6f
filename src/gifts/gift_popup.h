// Reveals gifts one after the other: coins, resources, a new class, a pet, something to wear. All of it is owned by
// then.
#pragma once

#include <deque>

#include "app/base_pop_up.h"
#include "gifts/giftable_item_definition.h"

class Button;
class GachaPrice;
class Image;
class Label;
class PlayerViewLoader;

class GiftPopup : public BasePopUp {
public:
    REFLECTED_TYPE(GiftPopup)

    using Gifts = std::vector<GiftableItemDefinition>;
    void Setup(const Gifts& definitions);
    static GiftPopup* Show(const Gifts& definitions); // none where there is no place for dialogs

    // What flies to its counter comes out of the present that is seen, if there is one.
    static const RectTransform& SourceOr(const RectTransform& otherwise);

private:
    void NextGift();
    bool ShowReward(const GiftableItemDefinition& gift); // false when there is nothing to be seen of it

    std::deque<GiftableItemDefinition> rewards;
    Ref<Object> present; // all that isn't worn
    Ref<GachaPrice> gachaPrice;
    Ref<Button> nextButton;
    Ref<Image> giftIcon, petIcon;
    Ref<PlayerViewLoader> hero;
    Ref<Label> giftAmountLabel, nameLabel, title;
    Ref<Object> parcel; // a new class comes on its own feet
};
