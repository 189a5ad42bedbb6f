// On the panel of the Basin: the pet that comes along. It travels as an item of the hero.
#pragma once

#include "core/game_events.h"
#include "engine/definition.h"
#include "engine/object.h"

class Button;
class Image;
class Label;
class PetScriptable;
class PetSelectionGrid;

class PetShrineUI : public Component {
public:
    REFLECTED_TYPE(PetShrineUI)

    Event<const std::string&> OnPetChange; // the id, or none

    // Of the hero on show, or of the one on the run; none when nobody is with him, or nobody who can fight.
    std::string CurrentPet() const;

protected:
    void Start() override;

private:
    void RefreshFeatureView();
    void Choose(Shared<PetScriptable> pet);
    void SetupPet(const PetScriptable* pet); // none: nobody

    Ref<Button> petChangeButton;
    Ref<Image> petIcon;
    Ref<Label> petLabel;
    Ref<PetSelectionGrid> petSelectionGrid;
};

// Beside the Basin: shows that pet.
class PetShrine : public Component {
public:
    REFLECTED_TYPE(PetShrine)

protected:
    void Awake() override;

private:
    void OnShrineFeatureInitialized(const OnShrineFeatureInitializedEvent& event);
    void ChangePet(const std::string& petId);

    TemplateRef figure;
    Ref<Object> shown;
};
