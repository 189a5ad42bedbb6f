// Where a class skill takes energies: players drop them there, and whoever plays by itself lets them fly
// there. It needs no pictures.
#pragma once

#include "engine/object.h"
#include "items/i_energy_projectable.h"

class SkillEnergyInput : public Component, public IEnergyProjectable {
public:
    REFLECTED(SkillEnergyInput)

    // The one in the bar of the fighter's skill, or one that is made where there is none.
    template <class T> static T& Of(Character& host) {
        auto& place = PlaceFor(host);
        auto* input = place.GetInChildren<T>(true);
        return input ? *input : place.Add<T>();
    }

    virtual void Setup(Character& host) { energyHost = &host; }

    Character* EnergyHost() const override { return energyHost.Get(); }
    bool CanBeFilled() const override { return true; }
    bool AddEnergy(Energy* energy, bool forcedAnimation) override;
    void EnablePulse(bool enable); // while an energy is held that may be dropped here
    void Grow();                   // ... and while it hovers here

protected:
    virtual bool HasRoom() const = 0;
    virtual void Tell(Energy& energy) = 0; // what was consumed; the token still stands
    virtual void AfterConsumed(bool /*flown*/) {}
    virtual void OnTakenBack() {} // an energy on its way here was lost to something else

    Ref<Character> energyHost;

private:
    static Object& PlaceFor(Character& host);
    Task<> EnergyAnimation(Ref<Energy> energy);
    void Consume(Energy& energy, bool flown);
};
