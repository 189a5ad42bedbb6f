// A pet in a list of pets: its picture and name, or a shadow and "???".
#pragma once

#include "engine/definition.h"
#include "engine/object.h"

class Button;
class Image;
class Label;
class PetScriptable;

class PetGridItem : public Component {
public:
    REFLECTED_TYPE(PetGridItem)

    Shared<PetScriptable> PetDefinition;

    // A tap tells about the pet, here or in the way of the place that shows it.
    void Setup(Shared<PetScriptable> petDefinition, std::function<void(const PetScriptable&)> onTap = TellAbout);
    void RefreshView();

private:
    static void TellAbout(const PetScriptable& pet);

    Ref<Image> petRender;
    Ref<Label> petNameLabel;
    Ref<Object> lockedView;
    Ref<Button> infoButton;
};
