// What a chest holds: the hero takes one card, and may ask once for others. A greedy hero takes them all.
#pragma once

#include "engine/text/texts.h"
#include "events/item_offer_popup.h"

class Label;

// The run remembers the choice until it is made.
class PickRewardPopup : public ItemOfferPopup {
public:
    REFLECTED_TYPE(PickRewardPopup)

    void Setup(std::vector<std::shared_ptr<ItemScriptable>> rewardItems, const std::string& rewardListType,
               bool reroll);
    void Setup(const std::vector<int>& rewardIDs, const std::string& rewardListType); // after a restart
    using OptionPopup::Setup;
    void SetInteractablesActive(bool active) override;
    static void Forget(); // there is nothing more to choose

protected:
    void Start() override;
    void OnKept(const WholeCard& offer) override { Done(offer); }
    void OnSwallowed(const WholeCard& offer) override { Done(offer); }

private:
    void Done(const WholeCard& offer);
    void OnRerollRewardHandle();
    void CloseCallback();

    Ref<Button> rerollButton, closeButton;
    Ref<Label> title, hint;
    LocalizedText greedyTitle, greedyHint;
    bool closesItself = false; // the player wanted no more
};
