/*
 * Builds one selector per style, then redraws all of them through UpdateView after every choice or
 * purchase. currentInstanceSelected is the shared state: it picks the preview, the price and what
 * the buy button pays for. A missing style can be looked at freely, but OnStyleChanged is raised
 * only for one that is owned or has just been paid for.
 */
#include "cosmetics/styles_purchase_popup.h"

#include "app/audio_system.h"
#include "app/hint.h"
#include "app/price_text.h"
#include "core/account.h"
#include "core/purse.h"
#include "core/resources_manager.h"
#include "cosmetics/gacha_skin_preview.h"
#include "cosmetics/skin_item.h"
#include "cosmetics/style_selector.h"
#include "cosmetics/stylist_rotation_input.h"
#include "engine/draw/particle_system.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(StylesPurchasePopup, BasePopUp, skinNameLabel, costLabel, purchaseButton, stylesContainer,
                stylePurchaseButtonTemplate, gachaSkinPreview, rotationInput, PurchaseParticle)

void StylesPurchasePopup::Setup(const SkinItem& skinItem, int styleIndex) {
    skin = &skinItem;
    LocalizedLabel::Show(*skinNameLabel, skin->Name());
    // Runs up to and including size(), because style 0 has no entry in styles: three entries make
    // four buttons, and each button's position is its style.
    for (int style = 0; style <= int(skin->styles.size()); style++) {
        auto* selector = stylePurchaseButtonTemplate.Instantiate<StyleSelector>(stylesContainer.Get());
        selector->OnSelect.Add(this, &StylesPurchasePopup::ButtonOnOnStyleSelected);
        stylePurchaseButtonsInstances.push_back(selector);
    }
    purchaseButton->OnClick.Add(this, &StylesPurchasePopup::OnPurchaseSkinStyle);
    // A stored index past the end falls back to the last style: with two entries, 5 becomes 2.
    currentInstanceSelected = std::min(styleIndex, int(skin->styles.size()));
    UpdateView();
}

void StylesPurchasePopup::ButtonOnOnStyleSelected(int style) {
    currentInstanceSelected = style;
    if (skin->IsStyleOwned(style)) OnStyleChanged.Raise(*skin, style);
    UpdateView();
}

Price StylesPurchasePopup::PriceOfStyle() const {
    // Entry 0 belongs to style 1, hence the subtraction. Style 0 must not get here: 0 - 1 wraps
    // round as size_t and at() throws. UpdateView and OnPurchaseSkinStyle both test ownership
    // first.
    auto& style = skin->styles.at(size_t(currentInstanceSelected) - 1);
    return {float(style.goldPrice), {{ResourcesManager::Instance()->gachaCoinDefinition, float(style.gachaPrice)}}};
}

void StylesPurchasePopup::OnPurchaseSkinStyle() {
    // Ownership is tested before Pay, so a second click on a bought style costs nothing.
    if (skin->IsStyleOwned(currentInstanceSelected) || !Purse::OfAccount().Pay(PriceOfStyle())) return;
    Account().unlockedSkinDictonary[skin->itemID].styleIndexUnlocks.push_back(currentInstanceSelected);
    OnStyleChanged.Raise(*skin, currentInstanceSelected);
    AudioSystem::TriggerEvent("OnArmoryUpgrade");
    UpdateView();
    stylePurchaseButtonsInstances[size_t(currentInstanceSelected)]->PurchaseAnimation();
    // Has to follow UpdateView, whose Setup of the rotation sets both angles back to 0 and would
    // cancel the turn.
    rotationInput->TurnRound();
    PurchaseParticle->Play();
}

void StylesPurchasePopup::UpdateView() {
    for (size_t i = 0; i < stylePurchaseButtonsInstances.size(); i++)
        stylePurchaseButtonsInstances[i]->Setup(*skin, int(i), int(i) == currentInstanceSelected);
    gachaSkinPreview->Setup(*skin, currentInstanceSelected);
    rotationInput->Setup(*gachaSkinPreview->Slime());

    bool isOwned = skin->IsStyleOwned(currentInstanceSelected);
    purchaseButton->GetObject().SetActive(!isOwned);
    costLabel->GetObject().SetActive(!isOwned);
    if (isOwned) return;
    auto price = PriceOfStyle();
    auto purse = Purse::OfAccount();
    costLabel->text = HaveAndNeed(price, purse);
    LockWith(*purchaseButton, WhatIsShort(price, purse));
}
