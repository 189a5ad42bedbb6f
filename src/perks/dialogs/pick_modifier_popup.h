// The hero has to take one of two curses along, and may ask once for two others. Where none is left it costs life.
#pragma once

#include "app/base_pop_up.h"
#include "engine/definition.h"
#include "engine/templates.h"

class Button;
class Label;
class Modifier;
class ModifierView;
class PlayerState;
class ToggleGroup;

// What it offers stands in the run's record until a curse is taken: whoever opens it again hands that in.
class PickModifierPopup : public BasePopUp {
public:
    REFLECTED_TYPE(PickModifierPopup)

    // Ids. The second list, by default all curses, is only kept beside the offer.
    void Setup(std::vector<int> selectedModsToPickUp, std::vector<int> allRandomModifiersList = {});
    void Close() override;

protected:
    void Awake() override;

private:
    void OnModifierSelected(ModifierView* view);
    void Reroll();
    void TakeCurse();
    void TakeDamage();

    std::vector<Ref<ModifierView>> modInstantateViews;
    Shared<Modifier> currentModifierSelected;

    TemplateRef modViewPrefab;
    Ref<Object> modViewParent, normalView, noMoreCursesView;
    Ref<ToggleGroup> modifierToggleGroup;
    Ref<Button> continueButton, rerollButton, damageButton;
    Ref<Label> damageLabel;
    int DamageToTake = 0;
};
