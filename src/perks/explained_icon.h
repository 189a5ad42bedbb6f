// A small icon that tells what it stands for when it is touched.
#pragma once

#include "engine/ui/pointer.h"

class Image;
class Modifier;
class Perk;

class ExplainedIcon : public Component, public Pressable {
public:
    REFLECTED(ExplainedIcon)

    void OnPointerDown(PointerEvent& event) override;

protected:
    virtual std::string Description() const = 0;

    Ref<Image> icon;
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

    void Setup(std::shared_ptr<const Modifier> newModifier);

protected:
    std::string Description() const override;

private:
    std::shared_ptr<const Modifier> modifier;
};
