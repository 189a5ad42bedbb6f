// A round button for one colour of an accessory. A padlock says that it is still to be bought.
#pragma once

#include "engine/object.h"

class Button;
class Image;
class SkinItem;

class StyleSelector : public Component {
public:
    REFLECTED_TYPE(StyleSelector)

    Event<int> OnSelect; // its style

    void Setup(const SkinItem& skin, int style, bool isSelected);
    void PurchaseAnimation();

protected:
    void Awake() override;

private:
    Ref<Image> colorPreview;
    Ref<Object> lockedImage, selectedBorder;
    Ref<Object> ownedMark; // or none
    Ref<Button> button;
    int index = 0;
};
