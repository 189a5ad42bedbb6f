// The perk that a hero starts with: its name, and what it does for who touches it.
#pragma once

#include "engine/text/texts.h"
#include "engine/ui/pointer.h"

class Image;
class Label;
class Perk;

class ShrineStartingPerkInfo : public Component, public Pressable {
public:
    REFLECTED_TYPE(ShrineStartingPerkInfo)

    void Setup(const Perk& perk);
    void OnPointerDown(PointerEvent&) override;

private:
    Ref<Label> startingPerkTitleLabel;
    Ref<Image> perkIcon;
    LocalizedText description;
};
