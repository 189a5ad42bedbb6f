/*
 * Feeds an energy to a class skill, either at once or after a flight of half a second. Both ways
 * end in Consume, which notifies the derived class through Tell and AfterConsumed. Room is checked
 * when the energy is offered and again when it lands, because the battle goes on during the
 * flight.
 */
#include "classes/skill_energy_input.h"

#include "battle/combatants/character.h"
#include "battle/energy/energy.h"
#include "battle/energy/hand.h"
#include "battle/view/character_ui_view.h"
#include "battle/view/status_ui.h"
#include "classes/battle_skill_ui.h"
#include "engine/motion/tween.h"
#include "engine/random.h"

REFLECTION(SkillEnergyInput, Component)

Object& SkillEnergyInput::PlaceFor(Character& host) {
    if (host.battleSkillUI) return host.battleSkillUI->GetObject();
    constexpr const char* name = "SkillInput";
    bool hasPanel = host.UIView && host.UIView->statusUI;
    auto& parent = hasPanel ? host.UIView->statusUI->GetObject() : host.GetObject();
    // The placeholder is looked up by name before one is made, so repeated calls share one place
    // and Of finds the input it added earlier.
    auto* place = parent.Find(name);
    return place ? *place : *Object::Create(name, &parent);
}

bool SkillEnergyInput::AddEnergy(Energy* energy, bool forcedAnimation) {
    if (!energy || !HasRoom()) return false;
    if (forcedAnimation) {
        // Set before the flight starts: on landing, a cleared flag means that the energy was taken
        // back meanwhile.
        energy->IsBeenUse = true;
        StartTask(EnergyAnimation(energy));
    } else {
        Consume(*energy, false);
    }
    return true;
}

void SkillEnergyInput::Consume(Energy& energy, bool flown) {
    energy.HandleEnergyExplosion();
    // Tell comes before UseEnergy because its receivers still read the energy.
    Tell(energy);
    energy.UseEnergy();
    AfterConsumed(flown);
}

Task<> SkillEnergyInput::EnergyAnimation(Ref<Energy> energy) {
    constexpr float duration = 0.5f;
    if (energyHost->hand->handParent) {
        vec3 bend = energy->BendTowards(GetTransform().Position(), Chance::Range(0, 2) ? 1 : -1);
        Tween::Fly(energy, this, bend, bend, duration).Ease(Ease::Linear);
        Tween::Scale(energy, 0.4f, duration).From(1.1f).Ease(Ease::Linear);
    }
    // The wait doesn't depend on the tweens, so an energy without a hand to fly from takes just as
    // long.
    co_await Seconds(duration);
    // Back in its pool, or in a hand again: the turn or the fight has ended meanwhile.
    if (!energy || !energy->IsBeenUse || !energy->Host) {
        OnTakenBack();
    } else if (!HasRoom()) {
        // Something else filled the input during the flight. The flag is cleared and the scale
        // restored, as the flight had shrunk the energy to 0.4.
        energy->IsBeenUse = false;
        energy->GetTransform().SetLocalScale(1);
        energy->ReturnCardToHand();
        OnTakenBack();
    } else {
        Consume(*energy, true);
    }
}

void SkillEnergyInput::EnablePulse(bool enable) {
    // Pulse and growth animate the same scale, so the earlier one must end before the next begins.
    Tween::CompleteAll(this);
    if (enable) Tween::Scale(this, 1.1f, 0.3f).From(1).Ease(Ease::Linear).Loops(Endless, Loop::YoYo);
    else Tween::Scale(this, 1, 0.2f);
}

void SkillEnergyInput::Grow() {
    Tween::CompleteAll(this);
    Tween::Scale(this, 1.2f, 0.2f);
}
