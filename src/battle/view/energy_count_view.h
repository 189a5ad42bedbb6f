// How many energies of each colour a deck holds, in a row. Colours without any aren't shown; where
// shares are, only white is left out.
#pragma once

#include "core/common_types.h"
#include "engine/object.h"

class Image;
class Label;

class EnergyCountView : public Component {
public:
    REFLECTED_TYPE(EnergyCountView)

    void Setup(const std::vector<EnergyType>& energies, const std::string& className); // name of the PlayerClass
    // extraEnergy: one that may come; counted with them, and marked. None for no such one.
    void UpdateView(const std::vector<EnergyType>& energies, EnergyType extraEnergy);

private:
    // Each label lies two below the object that comes and goes with its colour.
    Ref<Label> redCountLabel, greenCountLabel, blueCountLabel, whiteCountLabel;
    Ref<Image> redImg, greenImg, blueImg, whiteImg;
    std::vector<Ref<Label>> shares; // of the deck, in the order of the colours above; or none
    Color normalColor, addedColor;
    std::string className;
};
