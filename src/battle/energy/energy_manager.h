// Finds the definition of a colour, for a class or in general. There is one, "Energies/EnergyManager".
#pragma once

#include "battle/energy/energy_scriptable.h"

class EnergyManager : public Definition {
public:
    REFLECTED_TYPE(EnergyManager)

    std::vector<Shared<EnergyScriptable>> defaultEnergies;
    std::vector<Shared<EnergyClassOverride>> energyClassOverrides;

    static const EnergyManager& Instance(); // throws when its file is missing

    // className: name of the PlayerClass. The default for "" and for classes without looks of their own.
    Shared<EnergyScriptable> GetEnergy(EnergyType type, std::string_view className) const;  // throws when there is none
    Shared<EnergyScriptable> FindEnergy(EnergyType type, std::string_view className) const; // or none
    const std::vector<Shared<EnergyScriptable>>& GetCurrentEnergiesScriptables(std::string_view className) const;
};
