// The colours of one accessory, tried on by a plain slime. Those that are still missing are sold here.
#pragma once

#include "app/base_pop_up.h"

class Button;
class GachaSkinPreview;
class Label;
class ParticleSystem;
class SkinItem;
class StyleSelector;
class StylistRotationInput;
struct Price;

class StylesPurchasePopup : public BasePopUp {
public:
    REFLECTED_TYPE(StylesPurchasePopup)

    // One that the player may wear was chosen, or bought. Who hears it saves.
    Event<const SkinItem&, int> OnStyleChanged;

    void Setup(const SkinItem& skinItem, int styleIndex); // an accessory that the player owns

private:
    void ButtonOnOnStyleSelected(int style);
    void OnPurchaseSkinStyle();
    void UpdateView();
    Price PriceOfStyle() const;

    Ref<Label> skinNameLabel, costLabel;
    Ref<Button> purchaseButton;
    Ref<Object> stylesContainer;
    TemplateRef stylePurchaseButtonTemplate;
    Ref<GachaSkinPreview> gachaSkinPreview;
    Ref<StylistRotationInput> rotationInput;
    Ref<ParticleSystem> PurchaseParticle;
    std::vector<Ref<StyleSelector>> stylePurchaseButtonsInstances; // by their style

    const SkinItem* skin = nullptr;
    int currentInstanceSelected = 0; // the style on show
};
