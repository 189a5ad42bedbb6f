// A perk as a card: one of several to choose from, or only to be read.
#pragma once

#include "engine/definition.h"
#include "perks/choice_card.h"

class CanvasGroup;
class Perk;

class PerkView : public ChoiceCard {
public:
    REFLECTED_TYPE(PerkView)

    Event<PerkView*> OnPerkSelectedHandler;

    Ref<::CanvasGroup> canvasGroup;
    Shared<::Perk> Perk;

    void Setup(Shared<::Perk> perk, ToggleGroup* toggleGroup = nullptr); // none: only to be read
    void SetInteractable(bool interactable);

protected:
    std::string Title() const override;
    std::string Description() const override;
    void Chosen() override { OnPerkSelectedHandler.Raise(this); }
};
