// The enemies that agreed to come along after a battle, as cards. Who isn't taken is swallowed by the slime.
#pragma once

#include "core/item_records.h"
#include "events/item_offer_popup.h"

class Button;

class NecronomiconCapturedSoulsPopup : public ItemOfferPopup {
public:
    REFLECTED_TYPE(NecronomiconCapturedSoulsPopup)

    void Setup(std::vector<NecronomiconCapturedSoulData>& chosenSoulsData);
    using OptionPopup::Setup;
    void Close() override;

protected:
    void OnKept(const WholeCard& offer) override;
    void OnSwallowed(const WholeCard& offer) override;

private:
    NecronomiconCapturedSoulData TakeFromPending(const WholeCard& offer); // and saves
    void CloseCallback();

    std::vector<NecronomiconCapturedSoulData>* ChosenSoulsData = nullptr; // the opener's
    Ref<Button> closeButton;
    bool isDone = false; // the player wants no more
};
