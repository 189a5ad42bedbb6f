// An energy slot of an item card: the colour that it asks for and how full it is.
#pragma once

#include "core/common_types.h"
#include "engine/object.h"

class Energy;
class Image;
struct Sprite;

// How a slot looks for one colour.
struct ItemEnergyView {
    EnergyType type = EnergyType::None;
    Color color;
    std::string sprite, FilledSprite; // of the empty slot and of the filled one

    REFLECTED(ItemEnergyView)
};

// Its pictures are optional: battles without a screen fill slots all the same.
class ItemEnergy : public Component {
public:
    REFLECTED_TYPE(ItemEnergy)

    Event<EnergyType, float> OnCharge; // an energy has landed: its colour and the fill that it brought
    Event<Energy*> OnChargedConfirmed; // an energy was accepted, and may still be on its way

    float futurePercent = 0;  // the fill once the flight under way has landed
    float percent = 0;        // from 0 to 1
    float projectPercent = 0; // with the energy that hovers over the card
    EnergyType type = EnergyType::None;
    bool pulse = false; // the player holds an energy that may go here

    float totalPercent() const { return percent; }
    float ProjectFillAmount() const { return projectPercent; }

    void Setup(EnergyType newType, float newPercent, const std::string& ownerClass);
    void AddEnergy(Energy* energy, bool animated, float fillPercent);
    void ProjectEnergyLogic(Energy* energy, float fillPercent);
    void ClearProyection();
    void Empty();
    void PulseState(bool on);
    void StopPulse();
    void StopEnergyAnimation();
    void SetEnergyAndPercentage(EnergyType newType, float percentage); // for displays of a fixed fill

    Ref<Image> border, image, proyectEnergy; // the rim, the fill and its preview
    std::vector<ItemEnergyView> EnergyView;

private:
    float Gain(const Energy& energy, float fillPercent) const;
    Task<> EnergyAnimation(Ref<Energy> energy, float fillPercent);
    void Land(Energy* energy, float amount);
    void Show();

    TaskHandle energyAnimRoutine;
};
