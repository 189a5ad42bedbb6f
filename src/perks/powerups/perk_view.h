// A perk as a card: one of several to choose from, or only to be read.
#pragma once

#include "engine/object.h"

class CanvasGroup;
class Image;
class Label;
class Perk;
class Toggle;
class ToggleGroup;

class PerkView : public Component {
public:
    REFLECTED_TYPE(PerkView)

    Event<PerkView*> OnPerkSelectedHandler;

    Ref<::CanvasGroup> canvasGroup;
    std::shared_ptr<const ::Perk> Perk;

    void Setup(std::shared_ptr<const ::Perk> perk, ToggleGroup* toggleGroup = nullptr); // none: only to be read
    void SetInteractable(bool interactable);

protected:
    void Awake() override;

private:
    void UpdateLocalizations();
    void OnSelected(bool selected);

    Ref<Label> titleLabel, descriptionLabel;
    Ref<Image> icon;
    Ref<Toggle> toggle;
};
