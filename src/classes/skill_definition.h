// The battle skill of a class. It charges a meter from what happens in the battle and fires, or it
// is passive. Each fighter binds a copy of its own for the length of one battle.
#pragma once

#include "engine/definition.h"
#include "engine/object.h"
#include "engine/text/texts.h"

class Character;
class CharacterStats;
class GameEventSystem;
class IEnergyProjectable;
class Item;
class ItemAction;
class PlayerState;
class SkillActivationProgress;

class SkillDefinition : public Definition, public Referable {
public:
    REFLECTED_TYPE(SkillDefinition)

    int targetDamageToActivate = 0; // the charge that it needs
    LocalizedText Name, Description, ProgressDescription;
    TemplateRef battleSkillUI;    // the skill bar of the player's own hero
    TemplateRef battleSkillNPCUI; // of others with a class
    TemplateRef infoSkillUI;      // the meter in the skill's preview
    TemplateRef EffectTemplate;   // shown when it fires, or none

    LocalizedText Explanation() const { return Description.With(Numbers()); } // what it does, to the number

    Ref<Character> SkillHost;

    virtual void PrepareMeter(PlayerState& playerState) const; // before anybody listens to it
    virtual void Bind(Character& character);                   // starts to listen
    virtual void Unbind() {}                                   // stops

    virtual void DamageMultiplier(const ItemAction& /*cloneAction*/, float& /*damage*/) const {} // that the host deals
    virtual IEnergyProjectable* EnergyInput() { return nullptr; } // of a skill that is charged with energies
    virtual void OnDamageTakeMultiplier(Character& /*character*/, float& /*damage*/) {}
    virtual void OnBeforeDie(Character& /*character*/) {} // may save it
    virtual void OnStartTurn() {}
    virtual void OnEndBattleBeforeSaveState(PlayerState& /*playerState*/) {}    // what stays in the meter
    virtual void Execute(Character& character);                                 // fires
    virtual void ApplySkillBonuses(CharacterStats& /*characterStats*/) const {} // of a new hero

protected:
    virtual TextArguments Numbers() const { return {}; } // of its description
    static GameEventSystem& Bus();                       // of the battle
    SkillActivationProgress& Meter() const;
    bool IsHost(const std::string& playerID) const;

    // The battle changes the meter: first it is emptied if asked for, then it is exhausted or not, then it gains.
    void AddProgress(float amount, bool reset = false, bool exhausted = false);
    void ShowEffect(Character& character) const;
    void TellUsed(const std::string& analyticsData = "") const; // unless the host plays by itself
};
