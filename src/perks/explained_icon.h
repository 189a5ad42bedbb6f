// A small icon whose description opens in a bubble while it is pressed.
#pragma once

#include "engine/ui/pointer.h"

class Image;
class Label;
class Modifier;
class Perk;

class ExplainedIcon : public Component, public Pressable {
public:
    REFLECTED(ExplainedIcon)

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

protected:
    void Awake() override;
    virtual std::string Description() const = 0;

    Ref<Image> icon;
    Ref<Object> descriptionInfoView;
    Ref<Label> descriptionInfoText;

private:
    void ShowDescription();
    void HideDescription();
};

class TowerPerkIcon : public ExplainedIcon {
public:
    REFLECTED_TYPE(TowerPerkIcon)

    void Setup(std::shared_ptr<const Perk> perk);

protected:
    std::string Description() const override;

private:
    std::shared_ptr<const Perk> CachedPerk;
};

class ModifierIcon : public ExplainedIcon {
public:
    REFLECTED_TYPE(ModifierIcon)
    static constexpr const char* Template = "Perks/ModifierIcon";

    void Setup(std::shared_ptr<const Modifier> newModifier, bool topPosition); // of the bubble, else at the left

protected:
    std::string Description() const override;

private:
    Ref<Object> topPosition, leftPosition;
    std::shared_ptr<const Modifier> modifier;
};
