// Buys one of the things that the arena's shop always has. Its ribbon says whether there is gold enough.
#pragma once

#include "arena/arena_shop.h"
#include "engine/object.h"

class Button;
class Image;
class Label;

class ArenaPriceButton : public Component {
public:
    REFLECTED_TYPE(ArenaPriceButton)

    Event<ArenaPriceButton*> OnPressed;

    ArenaGoods goods = ArenaGoods::Offers;
    EnergyType energyType = EnergyType::None;
    Ref<Button> button;

    void UpdateState(const ArenaShop& shop);

protected:
    void Awake() override;

private:
    Ref<Label> costLabel;
    Ref<Label> gainLabel; // how much of it; none where that is one
    Ref<Image> icon;      // of an energy: as the hero's class draws it
    Color canPurchaseColor, canNotPurchaseColor;
};
