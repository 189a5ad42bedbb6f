// What a chest holds: the hero takes one card, and may ask once for others. A greedy hero takes them all.
#pragma once

#include "events/item_offer_popup.h"

// The run remembers the choice until it is made.
class PickRewardPopup : public ItemOfferPopup {
public:
    REFLECTED_TYPE(PickRewardPopup)

    void Setup(std::vector<std::shared_ptr<ItemScriptable>> rewardItems, const std::string& rewardListType,
               bool reroll);
    void Setup(const std::vector<int>& rewardIDs, const std::string& rewardListType); // after a restart
    using OptionPopup::Setup;
    void Close() override;

protected:
    void Start() override;
    void OnKept(const Offer& offer) override { Done(offer); }
    void OnSwallowed(const Offer& offer) override { Done(offer); }

private:
    void Done(const Offer& offer);
    void Forget(); // there is nothing more to choose
    void OnRerollRewardHandle();
    void CloseCallback();

    Ref<Button> rerollButton, closeButton;
    bool closesItself = false; // the player wanted no more
};
