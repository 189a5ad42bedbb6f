// Interface of whatever an Energy can be dropped on: an Item, a SkillEnergyInput.
#pragma once

class Character;
class Energy;

class IEnergyProjectable {
public:
    virtual ~IEnergyProjectable() = default;

    virtual Character* EnergyHost() const = 0; // whose energies may be dropped here
    virtual bool CanBeFilled() const = 0;
    virtual void ClearEnergies() = 0;               // ends the preview
    virtual void ProjectEnergy(Energy* energy) = 0; // shows what a hovering one would fill
    // False when it is refused. Taken, it is the target's: it plays the burst and calls UseEnergy.
    virtual bool AddEnergy(Energy* energy, bool animated) = 0;
};
