// Curses as the player sees them: in a row, as a card to choose, in the tally of a run.
#pragma once

#include "engine/definition.h"
#include "perks/choice_card.h"

class Modifier;

// The row of icons beside the hero on the map.
class ModifiersUI : public Component {
public:
    REFLECTED_TYPE(ModifiersUI)

    void Setup(const std::vector<Shared<Modifier>>& modifiers);
    void Clear();

private:
    Ref<Object> modifierParent;
};

class ModifierView : public ChoiceCard {
public:
    REFLECTED_TYPE(ModifierView)

    Event<ModifierView*> OnModifierSelected;
    Shared<::Modifier> Modifier;

    // Without a group it is only to be read. upgraded: it takes the place of a weaker one.
    void Setup(Shared<::Modifier> modifier, ToggleGroup* toggleGroup, bool upgraded);

protected:
    std::string Title() const override;
    std::string Description() const override;
    void Chosen() override { OnModifierSelected.Raise(this); }

private:
    Ref<Object> upgradeModView;
    Ref<Object> pips; // as many as its rarity
};

class TallyScreenModifierView : public Component {
public:
    REFLECTED_TYPE(TallyScreenModifierView)

    void Setup(Shared<Modifier> modifier, float goldReward, bool win); // what was paid for it

private:
    Ref<Label> goldLabel;
    Ref<Object> modifierParent;
};
