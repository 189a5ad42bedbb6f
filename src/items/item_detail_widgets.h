// Small parts that views of items are made of.
#pragma once

#include "engine/draw/texture.h"
#include "engine/object.h"

class CanvasGroup;
class Image;
class ItemScriptable;
class Label;

// One use of a consumable, as a pip.
class ConsumableQuantity : public Component {
public:
    REFLECTED_TYPE(ConsumableQuantity)

    void Setup(bool active);

private:
    Color activeColor, inactiveColor;
    Ref<Image> image;
};

// Icons that tell at a glance what an item does: each of them once, in the order of its actions.
class ItemEffectsView : public Component {
public:
    REFLECTED_TYPE(ItemEffectsView)

    void UpdateView(const ItemScriptable& item);

private:
    SpriteRef pierceShieldIcon, shieldIcon, healIcon;
    TemplateRef iconTemplate;
};

// Explains a word of an item's description: an icon, a title and a sentence.
class CustomInfo : public Component {
public:
    REFLECTED_TYPE(CustomInfo)

    void Setup(const std::string& newTitle, const std::string& newDescription, const SpriteRef& picture);

private:
    Ref<Image> icon;
    Ref<Label> title, description;
};

// How the hero's energies strengthen one line of an item's description.
struct EfficencyFormulaData {
    float StatusMultiplier = 0;
    int StatusAmount = 1; // of a status that is added once more
    int TotalRedEnergy = 0, TotalGreenEnergy = 0, TotalBlueEnergy = 0, TotalWhiteEnergy = 0; // in the deck
    int RedEfficiency = 0, GreenEfficiency = 0, BlueEfficiency = 0, WhiteEfficiency = 0;     // points that they add
    float CostRedEfficiency = 0, CostGreenEfficiency = 0, CostBlueEfficiency = 0, CostWhiteEfficiency = 0;

    bool Explains() const {
        return CostRedEfficiency > 0 || CostGreenEfficiency > 0 || CostBlueEfficiency > 0 || CostWhiteEfficiency > 0;
    }
};

// The same as a sum that players can follow, a row for each colour that counts.
class EfficencyInfo : public Component {
public:
    REFLECTED_TYPE(EfficencyInfo)

    void Setup(const EfficencyFormulaData& data);
    void Active(bool active); // stays a while after the touch; not without a row

private:
    Ref<Label> totalRedEnergies, totalGreenEnergies, totalBlueEnergies, totalWhiteEnergies, totalEnergiesLabel;
    Ref<Label> redMultiplierLabel, greenMultiplierLabel, blueMultiplierLabel, whiteMultiplierLabel;
    Ref<Label> redEfficiencyEnergiesLabel, greenEfficiencyEnergiesLabel, blueEfficiencyEnergiesLabel,
        whiteEfficiencyEnergiesLabel;
    std::vector<Ref<Label>> allStatusEfficency;
    Ref<CanvasGroup> group;
    bool canBeActive = false;
};
