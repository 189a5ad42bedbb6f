// The perk that a hero starts with: its name, and what it does while a finger rests on it.
#pragma once

#include "engine/motion/tween.h"
#include "engine/ui/pointer.h"

class CanvasGroup;
class Image;
class Label;
class Perk;

class ShrineStartingPerkInfo : public Component, public Pressable {
public:
    REFLECTED_TYPE(ShrineStartingPerkInfo)

    void Setup(const Perk& perk);
    void Show() { Fade(1); }
    void Hide() { Fade(0); }

    void OnPointerDown(PointerEvent&) override { Show(); }
    void OnPointerUp(PointerEvent&) override { Hide(); }

private:
    void Fade(float alpha);

    Ref<::CanvasGroup> canvasGroup; // of the box with the description
    Ref<Label> startingPerkTitleLabel, startingPerkDescriptionLabel;
    Ref<Image> perkIcon;
    Tween fadeTween;
};
