// The pet that the hero has along, in a corner of the run map.
#pragma once

#include "engine/definition.h"
#include "engine/object.h"

class Button;
class Image;
class PetScriptable;

class MapPetUI : public Component {
public:
    REFLECTED_TYPE(MapPetUI)

    // Who fights beside the hero, or none: a dead one stays in its box.
    static Shared<PetScriptable> PetAlong();

    void RefreshPetView();

protected:
    void Start() override;

private:
    void OnPetTappedHandler();

    Ref<Object> petUIContainer;
    Ref<Image> playerPetUIView;
    Ref<Button> petInfoButton;
};
