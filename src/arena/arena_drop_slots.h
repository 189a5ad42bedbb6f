// Where the player's own cards are dropped in the arena's shop: to be sold, or to be made better. While one
// is held, they tell what it would bring or cost.
#pragma once

#include "engine/object.h"

class Image;
class ItemScriptable;
class Label;
enum class Rarity;

class ArenaTrash : public Component {
public:
    REFLECTED_TYPE(ArenaTrash)

    void UpdateValue(Rarity rarity);
    void ResetValue();

private:
    Ref<Label> valueLabel;
};

class ArenaItemUpgrade : public Component {
public:
    REFLECTED_TYPE(ArenaItemUpgrade)

    void UpdateValue(const ItemScriptable& itemInfo);
    void ResetValue();

private:
    Ref<Label> valueLabel;
    Ref<Image> ribbonImg;
    Color canPurchaseColor, canNotPurchaseColor;
};
