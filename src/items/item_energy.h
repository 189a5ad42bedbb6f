// An energy slot of an item card: the colour that it asks for and how full it is.
#pragma once

#include "core/common_types.h"
#include "engine/motion/tween.h"

class Energy;
class Image;

// Its pictures are optional: battles without a screen fill slots all the same.
class ItemEnergy : public Component {
public:
    REFLECTED_TYPE(ItemEnergy)

    Event<EnergyType, float> OnCharge; // an energy has landed: its colour and the fill that it brought
    Event<Energy*> OnChargedConfirmed; // one was accepted, and may still be on its way

    EnergyType type = EnergyType::None;
    float percent = 0;        // from 0 to 1, with the energies that are on their way
    float projectPercent = 0; // with the energy that hovers over the card; 0 without one

    void Setup(EnergyType newType, float newPercent, const std::string& ownerClass);
    bool Fits(EnergyType colour) const; // else it fills half of the slot, whatever it brings
    void AddEnergy(Energy* energy, bool animated, float fillPercent);
    void ProjectEnergyLogic(const Energy& energy, float fillPercent);
    void ClearProyection();
    void Empty();
    void PulseState(bool on); // while the player holds an energy that may go here
    void StopPulse();
    void Flash(); // this one is missing
    void StopEnergyAnimation();

private:
    float Gain(const Energy& energy, float fillPercent) const;
    Task<> EnergyAnimation(Ref<Energy> energy, float fillPercent);
    void ShowFill(float amount);
    void ShowPreview();
    void ApplyPulse();

    Ref<Image> border, image, proyectEnergy; // the empty slot, its fill, and the preview of that
    bool pulse = false;
    TaskHandle energyAnimRoutine;
    Tween flight;
};
