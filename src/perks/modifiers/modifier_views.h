// Curses as the player sees them: in a row, as a card to choose, in the tally of a run.
#pragma once

#include "engine/object.h"

class Image;
class Label;
class Modifier;
class Toggle;
class ToggleGroup;

// The row of icons beside the hero on the map.
class ModifiersUI : public Component {
public:
    REFLECTED_TYPE(ModifiersUI)

    void Setup(const std::vector<std::shared_ptr<const Modifier>>& modifiers);
    void Clear();

private:
    Ref<Object> modifierParent;
};

class ModifierView : public Component {
public:
    REFLECTED_TYPE(ModifierView)

    Event<ModifierView*> OnModifierSelected;
    std::shared_ptr<const ::Modifier> Modifier;

    // Without a group it is only to be read. upgraded: it takes the place of a weaker one.
    void Setup(std::shared_ptr<const ::Modifier> modifier, ToggleGroup* toggleGroup, bool upgraded);

protected:
    void Awake() override;

private:
    void UpdateLocalizations();
    void OnSelected(bool selected);

    Ref<Label> titleLabel, descriptionLabel;
    Ref<Image> icon;
    Ref<Object> upgradeModView;
    Ref<Toggle> toggle;
};

class TallyScreenModifierView : public Component {
public:
    REFLECTED_TYPE(TallyScreenModifierView)

    void Setup(std::shared_ptr<const Modifier> modifier, float goldReward, bool win); // a lost run earns half

private:
    Ref<Label> goldLabel;
    Ref<Object> modifierParent;
};
