// One colour of energy and how it looks.
#pragma once

#include "core/common_types.h"
#include "engine/draw/material.h"
#include "engine/text/texts.h"

class EnergyScriptable : public Definition {
public:
    REFLECTED_TYPE(EnergyScriptable)

    ::EnergyType EnergyType = ::EnergyType::None;
    LocalizedText EnergyName;        // unused: an energy shows its colour and shape
    Shared<Material> EnergyMaterial; // colours the token, its burst and the icons of counts
    bool HasBorder = false;          // unused: the border is part of the picture
    SpriteRef Background;
    SpriteRef ItemSlot, ItemSlotFilled; // on item cards
};

// The looks that a class has in place of the default ones.
class EnergyClassOverride : public Definition {
public:
    REFLECTED_TYPE(EnergyClassOverride)

    PlayerClass playerClass = PlayerClass::NONE;
    std::vector<Shared<EnergyScriptable>> energies;
};
