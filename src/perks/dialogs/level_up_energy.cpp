/*
 * Shows one energy of a level-up as a toggle in a shared group, and the cards it would help to pay
 * for. Setup comes first, since ShowUses reads the energy it stores. A tap then passes through
 * OnToggled to whoever listens for the choice.
 */
#include "perks/dialogs/level_up_energy.h"

#include "battle/energy/energy_scriptable.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/toggle.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"

REFLECTION_TYPE(LevelUpEnergy, Component, canvasGroup, toggle, image, lockedView, uses, useTemplate)

void LevelUpEnergy::Setup(Shared<::EnergyScriptable> energyReference, ToggleGroup& selectionGroup, bool lockState) {
    EnergyScriptable = std::move(energyReference);
    isLock = lockState;
    image->sprite = EnergyScriptable->Background;
    if (isLock) image->values.Set("_ColorAlpha", 0.5f);
    lockedView->SetActive(isLock);
    toggle->SetInteractable(!isLock);
    toggle->SetGroup(&selectionGroup);
    toggle->OnChanged.Add(this, &LevelUpEnergy::OnToggled);
}

// A white energy fits every slot, and a white slot takes every energy.
void LevelUpEnergy::ShowUses(const ItemData& cards) {
    auto type = EnergyScriptable->EnergyType;
    auto fits = [&](EnergyType slot) {
        return slot == type || slot == EnergyType::WhiteEnergy || type == EnergyType::WhiteEnergy;
    };
    for (auto& card : cards.itemData) {
        // A card with an empty cost gets no icon, as none_of holds for an empty list.
        if (std::ranges::none_of(*card.itemInfo->cost, fits)) continue;
        auto& icon = *useTemplate.Instantiate<Image>(uses.Get());
        icon.sprite = card.itemInfo->sprite;
        icon.color = card.itemInfo->spriteTint;
    }
    // Between one and three columns: no children still give 1, two give 2, five give 3 and wrap.
    uses->Need<GridLayout>().count = std::clamp(uses->ChildCount(), 1, 3);
}

void LevelUpEnergy::OnToggled(bool on) {
    // A locked energy never reports a choice, even if its toggle is switched by code.
    if (on && !isLock) {
        toggle->Group()->allowAllOff = false; // from now on something is chosen
        OnEnergySelectedHandler.Raise(this);
    }
    OnTapEnergy.Raise();
}
