// A tile of the wardrobe: one skin, and below the accessory that is worn its colours.
#pragma once

#include "engine/object.h"

class Button;
class Image;
class SkinIcon;
class SkinItem;
class StyleSelector;
class StylistUI;

class StylistItemUI : public Component {
public:
    REFLECTED_TYPE(StylistItemUI)

    void Setup(const SkinItem& newSkinItem, bool isWorn, int styleSelected);

protected:
    void Awake() override;

private:
    void OnClickedHandler();
    void ShowStyles(int styleSelected);
    StylistUI& Wardrobe() const;

    Ref<SkinIcon> image;
    Ref<Button> button;
    Ref<Object> selectedBorder, lockedState, notificationIcon;
    std::vector<Ref<Image>> raritiesViews; // as many as the rarity is worth
    Ref<Object> styleSelectorContainer;
    TemplateRef styleSelectorTemplate;
    std::vector<Ref<StyleSelector>> styleSelectorInstances; // by their style
    const SkinItem* skinItem = nullptr;
};
