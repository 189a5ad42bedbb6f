// One of the energies that a level-up offers.
#pragma once

#include "engine/definition.h"
#include "engine/object.h"

class CanvasGroup;
class EnergyScriptable;
class Image;
class ItemData;
class Toggle;
class ToggleGroup;

class LevelUpEnergy : public Component {
public:
    REFLECTED_TYPE(LevelUpEnergy)

    Event<LevelUpEnergy*> OnEnergySelectedHandler;
    Event<> OnTapEnergy; // whenever it is switched on or off; nobody listens yet

    Ref<::CanvasGroup> canvasGroup;
    Shared<::EnergyScriptable> EnergyScriptable;

    // lockState: it can be seen, but not chosen.
    void Setup(Shared<::EnergyScriptable> energyReference, ToggleGroup& selectionGroup, bool lockState);
    void ShowUses(const ItemData& cards); // those of them that it fits

private:
    void OnToggled(bool on);

    Ref<Toggle> toggle;
    Ref<Image> image;
    Ref<Object> lockedView, uses;
    TemplateRef useTemplate;
    bool isLock = false;
};
