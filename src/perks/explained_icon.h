// A small icon that tells what it stands for when it is touched.
#pragma once

#include "engine/definition.h"
#include "engine/ui/pointer.h"

class Image;
class Modifier;
class Perk;

class ExplainedIcon : public Component, public Pressable {
public:
    REFLECTED(ExplainedIcon)

    void OnPointerDown(PointerEvent& event) override;

protected:
    // Asked anew at each touch, so nothing has to be refreshed when the text changes. An empty
    // text means no hint.
    virtual std::string Description() const = 0;

    // Both Setup methods write through this without a check, so it must be bound before they run.
    Ref<Image> icon;
};

class TowerPerkIcon : public ExplainedIcon {
public:
    REFLECTED_TYPE(TowerPerkIcon)

    void Setup(Shared<Perk> perk);

protected:
    std::string Description() const override;

private:
    // Null until Setup.
    Shared<Perk> CachedPerk;
};

class ModifierIcon : public ExplainedIcon {
public:
    REFLECTED_TYPE(ModifierIcon)
    static constexpr const char* Template = "Perks/ModifierIcon";

    void Setup(Shared<Modifier> newModifier);

protected:
    std::string Description() const override;

private:
    Shared<Modifier> modifier;
};
