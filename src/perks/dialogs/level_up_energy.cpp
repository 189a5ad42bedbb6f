#include "perks/dialogs/level_up_energy.h"

#include "battle/energy/energy_scriptable.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/toggle.h"

REFLECTION_TYPE(LevelUpEnergy, Component, canvasGroup, toggle, image, lockedView)

void LevelUpEnergy::Setup(std::shared_ptr<const ::EnergyScriptable> energyReference, ToggleGroup& selectionGroup,
                          bool lockState) {
    EnergyScriptable = std::move(energyReference);
    isLock = lockState;
    image->sprite = EnergyScriptable->Background;
    if (isLock) image->values.Set("_ColorAlpha", 0.5f);
    lockedView->SetActive(isLock);
    toggle->SetInteractable(!isLock);
    toggle->SetGroup(&selectionGroup);
    toggle->OnChanged.Add(this, &LevelUpEnergy::OnToggled);
}

void LevelUpEnergy::OnToggled(bool on) {
    if (on && !isLock) {
        toggle->Group()->allowAllOff = false; // from now on something is chosen
        OnEnergySelectedHandler.Raise(this);
    }
    OnTapEnergy.Raise();
}
