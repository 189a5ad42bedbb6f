/*
 * Finds an energy's look by searching the list of the given class first and the default list
 * second, so a class needs to list only the colours that differ.
 */
#include "battle/energy/energy_manager.h"

REFLECTION_TYPE(EnergyScriptable, Definition, EnergyType, EnergyName, EnergyMaterial, HasBorder, Background, ItemSlot,
                ItemSlotFilled)
REFLECTION_TYPE(EnergyClassOverride, Definition, playerClass, energies)
REFLECTION_TYPE(EnergyManager, Definition, defaultEnergies, energyClassOverrides)

const EnergyManager& EnergyManager::Instance() {
    static Shared<EnergyManager> found; // read again from its file, it stays the same object
    // The search runs while nothing has been found. After that the same object is handed out.
    if (!found) found = Definitions::Find<EnergyManager>("Energies/EnergyManager");
    if (!found) throw std::runtime_error("no definition Energies/EnergyManager");
    return *found;
}

const std::vector<Shared<EnergyScriptable>>&
EnergyManager::GetCurrentEnergiesScriptables(std::string_view className) const {
    // The first entry with a matching class name decides, even if its list is empty.
    for (auto& look : energyClassOverrides)
        if (!className.empty() && NameOf(look->playerClass) == className) return look->energies;
    return defaultEnergies;
}

Shared<EnergyScriptable> EnergyManager::FindEnergy(EnergyType type, std::string_view className) const {
    // A class without an entry gets the default list in both places. A missing colour then costs a
    // second search, with the same result.
    for (auto* energies : {&GetCurrentEnergiesScriptables(className), &defaultEnergies})
        for (auto& energy : *energies)
            if (energy->EnergyType == type) return energy;
    return nullptr;
}

Shared<EnergyScriptable> EnergyManager::GetEnergy(EnergyType type, std::string_view className) const {
    if (auto energy = FindEnergy(type, className)) return energy;
    throw std::runtime_error("no energy " + std::string(NameOf(type)));
}
