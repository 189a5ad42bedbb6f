// Where a sorcerer drops the energy that lets the charge out.
#pragma once

#include "classes/skill_energy_input.h"

class Image;

class SorcererSkillUIInput : public SkillEnergyInput {
public:
    REFLECTED_TYPE(SorcererSkillUIInput)

    void ClearEnergies() override;
    void ProjectEnergy(Energy* energy) override;
    void SetPulse(bool on); // remembered while an energy hovers
    void SetColor(Color color);

protected:
    void Awake() override;
    bool HasRoom() const override; // nothing to let out: the energy would be wasted
    void Tell(Energy& energy) override;
    void AfterConsumed(bool) override { ClearEnergies(); }

private:
    void TurnOffEnergyProyection();

    Ref<Object> energyProjection; // the energy that hovers here
    Ref<Image> energySlotImage;
    bool pulse = false;
};
