// The icon that tells what a combatant's elements are weak and strong against.
#pragma once

#include "battle/view/battle_icon.h"
#include "core/common_types.h"
#include "engine/draw/texture.h"

class Character;

class ElementalWeaknessResistanceIcon : public BattleIcon {
public:
    REFLECTED_TYPE(ElementalWeaknessResistanceIcon)

    Event<bool, const std::string&, const Sprite*> OnInfo; // to show or hide this text and picture

    void Setup(Character& owner);
    static void ShowElement(Image& image, Element element); // its outlined sign; none hides the image

protected:
    void Explain(bool show) override;
    std::string Explanation() const override;

private:
    const Sprite* picture = nullptr;
    Ref<Character> character;
};
