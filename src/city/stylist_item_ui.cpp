/*
 * Draws one skin as a tile and passes clicks on to the wardrobe it sits in. Tiles are filled again
 * for other skins, so Setup switches each part on or off explicitly. It must run before a click,
 * and the skin has to outlive its use here, as only a pointer is kept.
 */
#include "city/stylist_item_ui.h"

#include "app/hint.h"
#include "city/stylist_ui.h"
#include "cosmetics/skin_icon.h"
#include "cosmetics/skin_item.h"
#include "cosmetics/style_selector.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "events/chest_popup.h"

REFLECTION_TYPE(StylistItemUI, Component, image, button, selectedBorder, lockedState, notificationIcon, raritiesViews,
                styleSelectorContainer, styleSelectorTemplate)

void StylistItemUI::Awake() { button->OnClick.Add(this, &StylistItemUI::OnClickedHandler); }

void StylistItemUI::Setup(const SkinItem& newSkinItem, bool isWorn, int styleSelected) {
    skinItem = &newSkinItem;
    GetObject().name = skinItem->itemID;
    bool isOwned = skinItem->IsOwned(), hasStyles = isWorn && !skinItem->styles.empty();
    LockWith(*button, isOwned ? LocalizedText() : skinItem->howToGet.With({skinItem->Name()}));
    selectedBorder->SetActive(isWorn);
    lockedState->SetActive(!isOwned);
    notificationIcon->SetActive(StylistUI::IsNew(*skinItem));
    for (size_t i = 0; i < raritiesViews.size(); i++) {
        // Counts from zero: a rarity of value 2 lights views 0, 1 and 2, all in the colour of that
        // rarity.
        raritiesViews[i]->GetObject().SetActive(i <= size_t(skinItem->rarity));
        raritiesViews[i]->color = ChestPopup::GetColorByRarity(skinItem->rarity);
    }
    // With styles, the picture starts at 40 percent of the height and leaves the room below to the
    // selectors.
    image->GetObject().GetRect()->SetAnchors({0, hasStyles ? 0.4f : 0}, {1, 1});
    image->Show(*skinItem, isWorn ? styleSelected : 0);
    image->SetDark(!isOwned);
    styleSelectorContainer->SetActive(hasStyles);
    if (hasStyles) ShowStyles(styleSelected);
}

void StylistItemUI::ShowStyles(int styleSelected) {
    // One selector more than there are styles, because style 0 is the skin as it comes: two styles
    // need three. Selectors are kept for reuse and the surplus is hidden.
    while (styleSelectorInstances.size() <= skinItem->styles.size()) {
        auto* selector = styleSelectorTemplate.Instantiate<StyleSelector>(styleSelectorContainer.Get());
        // Reads skinItem at the time of the click, so a single subscription stays right when the
        // tile gets another skin.
        selector->OnSelect.Add(this, [this](int style) { Wardrobe().ChooseStyle(*skinItem, style); });
        styleSelectorInstances.push_back(selector);
    }
    for (size_t i = 0; i < styleSelectorInstances.size(); i++) {
        auto& selector = *styleSelectorInstances[i];
        selector.GetObject().SetActive(i <= skinItem->styles.size());
        selector.Setup(*skinItem, int(i), int(i) == styleSelected);
    }
}

void StylistItemUI::OnClickedHandler() { Wardrobe().Choose(*skinItem); }

// Looked up on each call; the tile has to sit somewhere below a StylistUI, as the result is not
// checked.
StylistUI& StylistItemUI::Wardrobe() const { return *GetObject().GetInParents<StylistUI>(); }
