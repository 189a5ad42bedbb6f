// Dialogs about curses that the hero has: one may go, one has gone, one has grown.
#pragma once

#include "app/base_pop_up.h"
#include "engine/definition.h"
#include "engine/templates.h"

class Button;
class Label;
class Modifier;
class ModifierView;
class ToggleGroup;

// The player chooses one to lose, and is paid for it. Whoever opened it does both when it has closed.
class RemoveModifierPopup : public BasePopUp {
public:
    REFLECTED_TYPE(RemoveModifierPopup)

    Shared<Modifier> currentModifierSelected; // none: the player keeps them all

    void Setup();
    void SkipClose();

    static float GoldFor(const Modifier& curse); // half of what it brings at the end of a climb

protected:
    void Awake() override;

private:
    void OnModifierSelected(ModifierView* view);

    TemplateRef modViewPrefab;
    Ref<RectTransform> panel;
    Ref<Object> modifierContainer;
    Ref<ToggleGroup> modifierToggleGroup;
    Ref<Button> continueButton, skipButton;
    Ref<Label> coinLabel;
};

class ModifierRemovedPopup : public BasePopUp {
public:
    REFLECTED_TYPE(ModifierRemovedPopup)

    void Setup(Shared<Modifier> modifier);

private:
    TemplateRef modifierViewPrefab;
    Ref<Object> modifierContainer;
};

class ModifierUpgradePopup : public BasePopUp {
public:
    REFLECTED_TYPE(ModifierUpgradePopup)

    void Setup(Shared<Modifier> modifier); // as it is now

private:
    TemplateRef modifierViewPrefab;
    Ref<Object> beforeModifierContainer, afterModifierContainer;
};
