// A card with a name, a picture and a sentence: one of several to choose from, or only to be read.
#pragma once

#include "engine/draw/texture.h"
#include "engine/ui/pointer.h"

class Image;
class Label;
class Toggle;
class ToggleGroup;

class ChoiceCard : public Component, public Clickable {
public:
    REFLECTED(ChoiceCard)

    void OnPointerClick(PointerEvent& event) override; // explains the statuses that its sentence names

protected:
    void Awake() override;
    void Show(const SpriteRef& picture, Color color, ToggleGroup* toggleGroup); // none: only to be read

    virtual std::string Title() const = 0;
    virtual std::string Description() const = 0;
    virtual void Chosen() = 0;

    Ref<Toggle> toggle;

private:
    void UpdateLocalizations();
    void OnSelected(bool selected);

    Ref<Label> titleLabel, descriptionLabel;
    Ref<Image> icon;
    std::string numberColor = "PaperNumber"; // in the description
    bool shown = false;
};
