// All pets, and none: who comes along is chosen here.
#pragma once

#include "city/tile_dialog.h"
#include "engine/definition.h"

class Button;
class Image;
class Label;
class PetScriptable;

class PetSelectionGridItem : public Component {
public:
    REFLECTED_TYPE(PetSelectionGridItem)

    Event<Shared<PetScriptable>> OnSelected;

    void Setup(Shared<PetScriptable> pet); // none: nobody comes along
    void UpdateView();

private:
    Ref<Image> petIcon;
    Ref<Label> nameLabel;
    Ref<Button> selectButton;
    Ref<Object> chosen, news; // unlocked, and never taken along yet
    Shared<PetScriptable> pet;
};

class PetSelectionGrid : public TileDialog {
public:
    REFLECTED_TYPE(PetSelectionGrid)

    Event<Shared<PetScriptable>> OnPetSelected;

    void UpdateView() override;

protected:
    void Awake() override;

private:
    void AddItem(Shared<PetScriptable> pet);
    void OnPetChange(Shared<PetScriptable> pet);

    std::vector<Ref<PetSelectionGridItem>> selectionItems;
};
